using Engine;
using Game.Control;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Player;

namespace Tests;

/// <summary>Perks have a measurable effect in a match.</summary>
public sealed class PerkTests : MatchTest
{
    readonly PlayerManager me, other;

    public PerkTests()
    {
        me = BeginFight(bots: 1);
        other = Game.Match.GameManager.Instance!.Players.First(p => p != me);
        other.Find<Game.Bots.BotBrain>()!.Enabled = false;
        me.PlayerController.Find<PlayerInput>()!.Enabled = false;
    }

    static void Give(PlayerManager player, PerkType perk, float value, float seconds = 0) =>
        PerkEffects.ApplyAll(player,
            Character.None with { Perks = [new(perk, value, value, seconds, "")] });

    /// <summary>Health lost by a hit, in points. Damage is in tenths of a point.</summary>
    float Harm(float damage, int zone = 0)
    {
        me.PlayerHealth.ResetHealth();
        me.PlayerHealth.SetArmour(0);
        float before = me.PlayerHealth.HealthPoints;
        me.DamageHandler.Damage(new(damage, zone, 0, other));
        return before - me.PlayerHealth.HealthPoints;
    }

    [Theory]
    [InlineData(PerkType.DamageMinus, 0, 60, 120)]                // headshots do 50 % more damage
    [InlineData(PerkType.HeadDamMinus, 0, 80, 90)]
    [InlineData(PerkType.DamageMinusAfterKill, 5, 80, 120)]
    [InlineData(PerkType.HeadDamMinusAfterKill, 5, 80, 120)]
    public void Perks_reduce_damage(PerkType perk, float seconds, float body, float head)
    {
        Give(me, perk, 25, seconds);
        Assert.Equal((body, head), (Harm(800), Harm(800, HitZone.Head)));
        if (seconds == 0) return;

        void Kill() => me.OnKilled(other, isHeadShot: false);
        Kill();
        World.Run(3);
        Kill();                                                   // restarts the timer
        World.Run(4);
        Assert.Equal(180 + (perk == PerkType.DamageMinusAfterKill ? 0 : -10), Harm(800) + Harm(800, HitZone.Head), .01f);
        World.Run(1.1f);
        Assert.Equal((body, head), (Harm(800), Harm(800, HitZone.Head)));
    }

    [Fact]
    public void Perks_of_one_kind_stack_and_persist_after_a_respawn()
    {
        foreach (var perk in (PerkType[])[PerkType.HealthPlus, PerkType.ArmourHealthPlus, PerkType.PpDamMinus,
            PerkType.DamageMinus]) Give(me, perk, 25);
        Give(me, PerkType.DamageMinusAfterKill, 50, 5);           // inactive, and doesn't affect the other perk
        var health = me.PlayerHealth;
        Assert.Equal((250, 100, 125, 100), (health.HealthPoints, health.HealthPercent, health.MaxArmour, health.ArmourPercent));
        Assert.Equal(60, Harm(800));

        health.Kill();
        World.Run(1);
        me.Life.Respawn();
        World.Run(GameValues.ShieldTimer + .1f);
        Assert.Equal((250, 100), (health.HealthPoints, health.ArmourPercent));
        health.SetArmour(0);
        me.DamageHandler.GasDamage(new(8000, 0, 0, other));
        Assert.Equal(250 - 800 * GameBalance.ProPackGasDamagePercent / 100 * .75f * .75f, health.HealthPoints, .01f);
    }

    [Fact]
    public void Kills_heal_living_players_up_to_full_health()
    {
        Give(me, PerkType.HealthAddPerKill, 10);
        Harm(500);
        me.OnKilled(other, isHeadShot: false);
        Assert.Equal(170, me.PlayerHealth.HealthPoints, .5f);
        Harm(100);
        me.OnKilled(other, isHeadShot: false);
        Assert.Equal(200, me.PlayerHealth.HealthPoints);
        me.PlayerHealth.Kill();
        me.OnKilled(other, isHeadShot: false);
        Assert.Equal(0, me.PlayerHealth.HealthPoints);
    }

    [Fact]
    public void Speed_perks_apply_to_walking_and_sprinting()
    {
        float Walk(bool sprints)
        {
            World.Run(.5f);
            me.Mover.Teleport(new(5, 0, 0));
            me.PlayerRotation.LookTowards(-System.Numerics.Vector3.UnitX);
            me.PlayerController.Input = new(new(0, 1), Run: sprints);
            World.Run(1.4f);
            float speed = me.Mover.Velocity.Length();
            me.PlayerController.Input = default;
            return speed;
        }

        var (walks, runs) = (Walk(false), Walk(true));
        Give(me, PerkType.SpeedPlus, 8);
        Assert.Equal((1.08f, 1.08f), (MathF.Round(Walk(false) / walks, 2), MathF.Round(Walk(true) / runs, 2)));
    }

    [Fact]
    public void Throwable_perks_affect_only_their_owner()
    {
        var (data, grenades) = (DataManager.Instance!, Supplies.Current.Of(WeaponIds.Grenade)!);
        data.GameData.AmmoCount.AddOrUpdate(WeaponIds.Grenade, 50);
        int usual = grenades.Left;
        data.GameData.Outfits.Equip(3);                           // the Ranger
        Supplies.Current.BeginMatch();
        Supplies.Current.BeginRound();
        Assert.Equal(usual + 1, grenades.Left);
        Give(other, PerkType.ExtraGrenades, 5);
        Assert.Equal(usual + 1, grenades.Left);
    }
}
