using System.Numerics;
using Engine;
using Game.Control;
using Game.Core;
using Game.Core.Saved;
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
        Perk.ApplyAll(player, Character.None with { Perks = [new(perk, value, seconds)] });

    /// <summary>Health lost by a hit, in points. Damage is in tenths of a point.</summary>
    float Harm(float damage, int zone = 0)
    {
        me.PlayerHealth.ResetHealth();
        me.PlayerHealth.SetArmour(0);
        float before = me.PlayerHealth.HealthPoints;
        me.DamageHandler.Damage(new(damage, zone, 0, other));
        return before - me.PlayerHealth.HealthPoints;
    }

    float GasHarm()
    {
        me.PlayerHealth.ResetHealth();
        float before = me.PlayerHealth.HealthPoints;
        me.DamageHandler.GasDamage(new(800, 0, 0, other));
        return before - me.PlayerHealth.HealthPoints;
    }

    float Walk(bool sprints = false)
    {
        World.Run(.5f);
        me.Mover.Teleport(Vector3.Zero);
        me.PlayerRotation.LookTowards(Vector3.UnitX);
        me.PlayerController.Input = new(new(0, 1), Run: sprints);
        World.Run(1.4f);
        float speed = me.Mover.Velocity.Length();
        me.PlayerController.Input = default;
        return speed;
    }

    /// <summary>Health in percent after a kill at half of it.</summary>
    float KillAtHalfHealth()
    {
        me.PlayerHealth.ResetHealth();
        Harm(1000);
        me.OnKilled(other, isHeadShot: false);
        return me.PlayerHealth.HealthPercent;
    }

    /// <summary>Puts on the first character with this perk, and returns what may be used in a round.</summary>
    static float LimitWith(PerkType perk, bool isWorn)
    {
        var (record, item) = (DataManager.Instance!.GameData, Supplies.Current.Of(Perk.Of(perk).Item)!);
        record.AmmoCount.AddOrUpdate(item.WeaponId, 50);
        record.MedKit = 50;
        var character = CharacterTable.Instance.All.First(c => c.Perks.Any(p => p.Type == perk) == isWorn);
        record.OwnedCharacters.Add(new OwnedCharacter { ItemId = (byte)character.Id });
        record.Outfits.Equip(character.Id);
        Supplies.Current.BeginRound();
        return item.Left - (isWorn ? character.Perks.First(p => p.Type == perk).Value : 0);
    }

    public static TheoryData<PerkType> Types => [.. Enum.GetValues<PerkType>()];

    /// <summary>A new perk needs a line here.</summary>
    [Theory]
    [MemberData(nameof(Types))]
    public void Every_perk_has_its_effect(PerkType type)
    {
        var (measure, factor) = type switch
        {
            PerkType.PpDamMinus => (GasHarm, .75f),
            PerkType.DamageMinus or PerkType.DamageMinusAfterKill => (() => Harm(800), .75f),
            PerkType.HeadDamMinus or PerkType.HeadDamMinusAfterKill => (() => Harm(800, HitZone.Head), .75f),
            PerkType.HealthPlus => (() => me.PlayerHealth.MaxHealth, 1.25f),
            PerkType.ArmourHealthPlus => (() => me.PlayerHealth.MaxArmour, 1.25f),
            PerkType.HealthAddPerKill => (KillAtHalfHealth, 1.5f),
            PerkType.SpeedPlus => (() => Walk(), 1.25f),
            PerkType.ExtraMedkit or PerkType.ExtraGrenades or PerkType.ExtraSoundwave or PerkType.ExtraSmoke or PerkType.ExtraFlash =>
                ((Func<float>?)null, 1f),
        };
        if (measure is null)
        {
            Assert.Equal(LimitWith(type, isWorn: false), LimitWith(type, isWorn: true));
            return;
        }
        float before = measure();
        Give(me, type, 25, seconds: 5);
        if (Perk.Of(type).IsTemporary)
        {
            Assert.Equal(before, measure());
            me.OnKilled(other, isHeadShot: false);
        }
        Assert.Equal(factor, measure() / before, .01f);
    }

    [Fact]
    public void Temporary_perks_restart_with_each_kill()
    {
        Give(me, PerkType.DamageMinusAfterKill, 25, 5);
        me.OnKilled(other, isHeadShot: false);
        World.Run(3);
        me.OnKilled(other, isHeadShot: false);
        World.Run(4);
        Assert.Equal(60, Harm(800));
        World.Run(1.1f);
        Assert.Equal(80, Harm(800));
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
    public void Speed_perks_apply_to_sprinting_too()
    {
        float before = Walk(sprints: true);
        Give(me, PerkType.SpeedPlus, 8);
        Assert.Equal(1.08f, Walk(sprints: true) / before, .01f);
    }
}
