using System.Numerics;
using Engine;
using Engine.Sound;
using Game.Core;
using Game.Match;
using Game.Player;
using Game.Weapons.Guns;
using Game.Weapons.Scenery;

namespace Game.Weapons;

/// <summary>Flame of a flamethrower. The player's device decides whom it burns; every device draws it.</summary>
public sealed class Flamethrower(PlayerManager player)
{
    /// <summary>Half angle of the cone in degrees, and seconds that the sound continues after the last burst.</summary>
    const float ConeAngle = 13, SoundDuration = .18f;

    readonly List<int> hits = [];
    SoundHandle sound;
    double soundEnd;

    /// <summary>Fires one short burst of flame, and sends it with all its hits.</summary>
    public void Fire(CarriedWeapon weapon)
    {
        var (world, parameters) = (World.Current, weapon.Parameters);
        var (eye, forward) = player.Aim.ShotRay;
        Show(weapon, forward);
        if (world.Physics.RayCast(eye, forward, parameters.Range, GameLayers.Shootable, out var hit, player.Object))
            hit.Object.Find<ExplosiveBarrel>()?.TakeDamage((int)parameters.Damage, player.PlayerId.Id);
        hits.Clear();
        foreach (var other in GameManager.Instance!.Players)
        {
            if (other != player && other.Exists() && other.IsAlive() && player.CanHit(other)
                && Touches(other, eye, forward, parameters.Range))
                hits.Add(new ShotHit(other.PlayerId.Id, 1).Packed);
        }
        player.WeaponManager.Gun.RaycastFire.ShotSync.Send(ShotAim.Of(forward, 0, world.Random), 0, [.. hits]);
    }

    /// <summary>Whether the flame touches a player. At close range, the head and the legs are far from the chest, and also count.</summary>
    static bool Touches(PlayerManager other, Vector3 eye, Vector3 forward, float range)
    {
        const float pointBlank = 1.5f;
        var toChest = other.Chest - eye;
        float distance = toChest.Length(), feet = other.Object.Position.Y,
            aimedAt = eye.Y + forward.Y * HorizontalLength(toChest) / HorizontalLength(forward);
        var toBody = toChest with { Y = Math.Clamp(aimedAt, feet, feet + other.Mover.Height) - eye.Y };
        bool isInCone = distance <= pointBlank
            || Vector3.Dot(toBody, forward) >= toBody.Length() * MathF.Cos(ConeAngle * Rotations.Degree);
        return distance <= range && isInCone && (IsVisible(toChest) || IsVisible(toBody));

        bool IsVisible(Vector3 offset) => !World.Current.Physics.Blocked(eye, eye + offset, GameLayers.Solid);
    }

    static float HorizontalLength(Vector3 offset) => (offset with { Y = 0 }).Length();

    /// <summary>Draws one burst. In front of a wall, it is shorter, or the flame would be hidden inside the wall.</summary>
    internal void Show(CarriedWeapon weapon, Vector3 forward)
    {
        const float length = 7, nearest = .8f, shortest = 1, margin = .4f;
        var (world, eye, muzzle) = (World.Current, player.Eye, player.Aim.Muzzle);
        float ahead = Math.Max(nearest, Vector3.Dot(muzzle - eye, forward)), end = ahead + length;
        if (world.Physics.RayCast(eye, forward, end + margin, GameLayers.Solid, out var wall)) end = wall.Distance - margin;
        float start = Math.Clamp(end - shortest, nearest, ahead);
        var (from, flame) = (muzzle + forward * (start - ahead), forward * Math.Clamp((end - start) / length, .1f, 1));
        BlastEffects.Flame(world, from, flame);
        BlastEffects.Flame(world, from + flame * .7f, flame);
        if (soundEnd < world.Time) sound = world.Sound.Play(weapon.Data.FireSound, player.Object, loops: true);
        soundEnd = world.Time + SoundDuration;
    }

    /// <summary>Updates the sound. Call it once per frame.</summary>
    public void UpdateSound()
    {
        if (soundEnd == 0 || World.Current.Time < soundEnd) return;
        World.Current.Sound.Stop(sound);
        soundEnd = 0;
    }
}
