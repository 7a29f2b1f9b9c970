using System.Numerics;
using Engine;
using Engine.Input;
using Game.Control;
using Game.Control.Cameras;
using Game.Core;
using Game.Weapons;
using Game.Weapons.Guns;

namespace Tests;

/// <summary>Shots, the knife, ammunition and reloads of the local player.</summary>
public sealed class ShootingTests : MatchTest
{
    [Fact]
    public void The_knife_key_toggles_between_knife_and_gun()
    {
        var (me, other) = Duel();
        int gun = me.WeaponManager.CurrentWeaponId;
        void Press() { World.Input.Feed(InputEvent.Down(Key.F)); World.Input.Feed(InputEvent.Up(Key.F)); World.Run(1); }
        Press();
        Assert.Equal(WeaponIds.Knife, me.WeaponManager.CurrentWeaponId);
        Shoot(me, other, () => other.Chest, 2);
        Assert.Equal(100, other.PlayerHealth.HealthPercent);      // out of reach
        other.Mover.Teleport(new(2.2f, 0, 0));
        Shoot(me, other, () => other.Chest, 5);
        Assert.False(other.IsAlive());
        Press();
        Assert.Equal(gun, me.WeaponManager.CurrentWeaponId);
    }

    [Fact]
    public void A_level_stroke_hits_an_opponent_who_ducks_while_running()
    {
        var (me, other) = Duel();
        me.WeaponManager.RequestWeapon(WeaponIds.Knife);
        World.Run(1);
        other.PlayerRotation.LookTowards(Vector3.UnitX);          // away from me
        other.PlayerController.Input = new(Vector2.UnitY, Run: true);
        Shoot(me, other, BesideHead, .5f);
        Assert.True(other.PlayerHealth.HealthPercent < 100);
        Assert.Equal(other, me.Find<AutoFire>()!.Target);         // which also colours the crosshair

        Vector3 BesideHead()
        {
            me.Mover.Teleport(other.Object.Position - new Vector3(2, 0, 0));
            return me.Eye + Vector3.Transform(Vector3.UnitX, Rotations.Yaw(7));
        }
    }

    [Fact]
    public void In_third_person_a_level_stroke_hits_an_opponent_in_front_of_a_wall()
    {
        var (me, other) = Duel();
        CameraManager.Instance!.SetCameraMode(CameraMode.ThirdPerson);
        me.WeaponManager.RequestWeapon(WeaponIds.Knife);
        me.Mover.Teleport(new(0, 0, -6));
        other.Mover.Teleport(new(0, 0, -8));
        World.Run(1);
        Shoot(me, other, () => me.Eye + Vector3.Transform(-Vector3.UnitZ, Rotations.Yaw(-18)), .5f);
        Assert.True(other.PlayerHealth.HealthPercent < 100);
    }

    [Theory]
    [InlineData(CameraMode.FPS), InlineData(CameraMode.ThirdPerson)]
    public void Strokes_hit_the_part_of_an_opponent_under_the_crosshair(CameraMode mode)
    {
        var (me, other) = Duel();
        CameraManager.Instance!.SetCameraMode(mode);
        me.WeaponManager.RequestWeapon(WeaponIds.Knife);
        other.Mover.Teleport(new(2, 0, 0));
        me.PlayerRotation.LookTowards(Vector3.UnitX);
        World.Run(1);
        var camera = mode == CameraMode.ThirdPerson ? me.Aim.CameraOffset with { Z = 0 } : default;
        var (cases, hits) = (0, 0);
        for (float up = -1; up < 1; up += .05f)
            for (float aside = -1; aside < 1; aside += .05f)
            {
                me.PlayerRotation.LookTowards(new(1, up, aside));
                var view = me.PlayerRotation.View;
                var eye = me.Eye + Vector3.Transform(camera, view);
                if (!World.Physics.RayCast(eye, view.Forward(), 2.5f, GameLayers.Bodies, out _, me.Object)) continue;
                cases++;
                var (from, direction) = me.Aim.ShotRay;
                if (World.Physics.RayCast(from, direction, 3, GameLayers.Bodies, out _, me.Object)) hits++;
            }
        Assert.Equal(cases, hits);
        Assert.True(cases > 50);
    }

    [Fact]
    public void Headshots_do_more_damage()
    {
        var (me, other) = Duel();
        other.DamageHandler.HeadshotModifiers.Clear();            // a perk of the bot's character
        float full = other.PlayerHealth.HealthPoints;
        Shoot(me, other, () => other.Chest, .05f);
        float body = full - other.PlayerHealth.HealthPoints;
        Assert.Equal(22, body, 1);
        World.Run(1);
        Shoot(me, other, () => other.Head, .05f);
        Assert.Equal(body * 1.5f, full - body - other.PlayerHealth.HealthPoints, 1);
        Shoot(me, other, () => other.Chest, 3);
        Assert.False(other.IsAlive());
        Assert.Equal((1, 1), (me.Score.Kills, other.Score.Deaths));
        Assert.True(World.RunUntil(other.IsAlive, 9));
    }

    [Fact]
    public void Shots_kick_the_view_up_for_a_moment()
    {
        var (me, other) = Duel();
        Shoot(me, other, () => other.Chest, .05f);
        Assert.True(me.PlayerRotation.Recoil > .3f);
        World.Run(1);
        Assert.Equal(0, me.PlayerRotation.Recoil, .01f);
    }

    [Fact]
    public void Found_guns_are_lost_at_death()
    {
        var (me, _) = Duel();
        const int found = 9;
        me.WeaponManager.PickUpGun(found, -1);
        World.Run(1);
        Assert.True(me.WeaponManager.Loadout.Contains(found));
        me.PlayerHealth.Kill();
        me.Life.Respawn();
        Assert.False(me.WeaponManager.Loadout.Contains(found));
    }

    [Fact]
    public void Arrows_belong_to_the_body_they_hit_until_the_player_respawns()
    {
        var (me, other) = Duel();
        var direction = Vector3.Normalize(me.Chest - other.Eye);
        Assert.True(World.Physics.RayCast(other.Eye, direction, 9, GameLayers.Bodies, out var hit, other.Object));
        Arrow.Shoot(GunLook.Of(45).Projectile!, other.Eye, hit.Point, hit.Object);
        World.Run(.2f);
        var arrow = hit.Object.Children[0];
        Assert.Equal(GameLayers.Player, arrow.Layer);             // which the first-person view hides
        me.PlayerHealth.Kill();
        World.Run(.1f);
        Assert.True(arrow.Active);
        me.Life.Respawn();
        World.Run(.1f);
        Assert.False(arrow.Active);
    }

    [Fact]
    public void Walls_stop_bullets()
    {
        var (me, other) = Duel();
        other.Mover.Teleport(TestArena.BehindWall);
        World.Run(.1f);
        float before = other.PlayerHealth.HealthPoints;
        Shoot(me, other, () => other.Chest, 1);
        Assert.Equal(before, other.PlayerHealth.HealthPoints);
    }

    [Theory]
    [InlineData(.02f)]
    [InlineData(.011f)]
    [InlineData(.047f)]
    public void A_gun_fires_as_fast_at_every_frame_rate(float frame)
    {
        var (me, _) = Duel();
        var weapon = me.WeaponManager.CurrentWeapon!;
        int before = weapon.ClipAmmo;
        for (double end = World.Time + 2.4; World.Time < end;)
        {
            me.WeaponManager.Gun.FireInput = true;
            World.Step(frame);
        }
        Assert.InRange(before - weapon.ClipAmmo, 19, 21);
    }

    [Fact]
    public void Interrupted_reloads_keep_the_ammo_count()
    {
        var (me, _) = Duel();
        var rifle = me.WeaponManager.CurrentWeapon!;
        for (int i = 0; i < 60; i++)
        {
            me.WeaponManager.Gun.FireInput = true;
            World.Step(.02f);
        }
        int all = rifle.ClipAmmo + rifle.ReserveAmmo;
        me.WeaponManager.Gun.Reload();
        World.Run(.5f);
        me.PlayerHealth.Kill();
        World.Run(3);
        Assert.Equal(all, rifle.ClipAmmo + rifle.ReserveAmmo);
        me.Life.Respawn();
        Assert.Equal((rifle.ClipSize, rifle.Parameters.Ammo - rifle.ClipSize), (rifle.ClipAmmo, rifle.ReserveAmmo));
    }

    [Fact]
    public void Reloads_use_the_rounds_that_are_left()
    {
        var weapon = new CarriedWeapon(0, -1);
        weapon.SetAmmo(1, 5);
        weapon.Refill();
        Assert.Equal((6, 0), (weapon.ClipAmmo, weapon.ReserveAmmo));
    }

    [Theory]
    [InlineData(30, 120, 30, 90)]
    [InlineData(30, 20, 20, 0)]
    [InlineData(30, -5, 0, 0)]
    public void Ammo_pickups_fill_the_clip_first(int clip, int supply, int inClip, int reserve)
    {
        var weapon = new CarriedWeapon(0, -1);
        Assert.Equal(clip, weapon.ClipSize);
        weapon.SetRemoteAmmo(Math.Max(0, supply), 0);
        Assert.Equal((inClip, reserve), (weapon.ClipAmmo, weapon.ReserveAmmo));
    }
}
