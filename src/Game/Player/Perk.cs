using Engine;
using Game.Core;
using Game.Core.Tables;

namespace Game.Player;

/// <summary>
/// A type of perk: its icon and its effect. <c>characters.json</c> lists the characters that have it, and its strength. "perkTYPE" in
/// the translations describes it.
/// </summary>
/// <param name="Apply">
/// Applies it to a player for the whole match, on the owner's device. Item limits belong to the device's inventory instead, so bots don't
/// have them.
/// </param>
sealed record Perk(string Icon, Action<PlayerManager, CharacterPerk>? Apply = null)
{
    /// <summary>Item whose limit per round it raises, or -1.</summary>
    public int Item { get; private init; } = -1;

    /// <summary>True if it only works for some seconds after a kill.</summary>
    public bool IsTemporary { get; private init; }

    static readonly Perk[] all = [.. Enum.GetValues<PerkType>().Select(Make)];

    public static Perk Of(PerkType type) => all[(int)type];

    static Perk Make(PerkType type) => type switch
    {
        PerkType.PpDamMinus => new("drop", static (player, perk) => player.DamageHandler.GasDamageModifiers.Add(Reduce(perk))),
        PerkType.HeadDamMinus => new("headshot", static (player, perk) => player.DamageHandler.HeadshotModifiers.Add(Reduce(perk))),
        PerkType.DamageMinus => new("armour", static (player, perk) => player.DamageHandler.DamageModifiers.Add(Reduce(perk))),
        PerkType.HeadDamMinusAfterKill => new("headshot",
            static (player, perk) => player.DamageHandler.HeadshotModifiers.Add(ReduceAfterKill(player, perk))) { IsTemporary = true },
        PerkType.DamageMinusAfterKill => new("armour",
            static (player, perk) => player.DamageHandler.DamageModifiers.Add(ReduceAfterKill(player, perk))) { IsTemporary = true },
        PerkType.HealthPlus => new("health", static (player, perk) => player.PlayerHealth.IncreaseHealthBy(perk.Value)),
        PerkType.ArmourHealthPlus => new("armour", static (player, perk) => player.PlayerHealth.IncreaseArmourBy(perk.Value)),
        PerkType.HealthAddPerKill => new("health",
            static (player, perk) => player.KilledEnemy += (_, _, _) => player.PlayerHealth.HealPercent(perk.Value)),
        PerkType.SpeedPlus => new("run", static (player, perk) => player.PlayerController.IncreaseSpeedBy(perk.Value)),
        PerkType.ExtraMedkit => new("medkit") { Item = WeaponIds.Medkit },
        PerkType.ExtraGrenades => new("grenade") { Item = WeaponIds.Grenade },
        PerkType.ExtraSoundwave => new("soundwave") { Item = WeaponIds.SonicGrenade },
        PerkType.ExtraSmoke => new("smoke") { Item = WeaponIds.SmokeGrenade },
        PerkType.ExtraFlash => new("flash") { Item = WeaponIds.Flashbang },
    };

    /// <summary>Applies all perks of a character. Call it once per player: perks stack.</summary>
    public static void ApplyAll(PlayerManager player, Character character)
    {
        foreach (var perk in character.Perks) Of(perk.Type).Apply?.Invoke(player, perk);
    }

    /// <summary>Reduces damage by a percentage.</summary>
    static Func<float, float> Reduce(CharacterPerk perk) => damage => damage * (1 - perk.Value / 100);

    /// <summary>Reduces damage for a while after each kill.</summary>
    static Func<float, float> ReduceAfterKill(PlayerManager player, CharacterPerk perk)
    {
        double endsAt = 0;
        var reduce = Reduce(perk);
        player.KilledEnemy += (_, _, _) => endsAt = World.Current.Time + perk.Seconds;
        return damage => World.Current.Time < endsAt ? reduce(damage) : damage;
    }
}
