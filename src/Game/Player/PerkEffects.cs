using Engine;
using Game.Core.Tables;

namespace Game.Player;

/// <summary>
/// Applies a character's perks to its player, on the owner's device. They last for the whole match. Perks that raise item limits are part
/// of the device's own inventory, so bots don't have them.
/// </summary>
static class PerkEffects
{
    /// <summary>Applies all perks of a character. Call it once per player: perks stack.</summary>
    public static void ApplyAll(PlayerManager player, Character character)
    {
        foreach (var perk in character.Perks) Apply(perk, player);
    }

    static void Apply(CharacterPerk perk, PlayerManager player)
    {
        var (hits, health) = (player.DamageHandler, player.PlayerHealth);
        switch (perk.Type)
        {
            case PerkType.PpDamMinus: hits.GasDamageModifiers.Add(Reduce(perk)); break;
            case PerkType.HeadDamMinus: hits.HeadshotModifiers.Add(Reduce(perk)); break;
            case PerkType.DamageMinus: hits.DamageModifiers.Add(Reduce(perk)); break;
            case PerkType.HeadDamMinusAfterKill: hits.HeadshotModifiers.Add(ReduceAfterKill(perk, player)); break;
            case PerkType.DamageMinusAfterKill: hits.DamageModifiers.Add(ReduceAfterKill(perk, player)); break;
            case PerkType.HealthPlus: health.IncreaseHealthBy(perk.Value); break;
            case PerkType.ArmourHealthPlus: health.IncreaseArmourBy(perk.Value); break;
            case PerkType.HealthAddPerKill: player.KilledEnemy += (_, _, _) => health.HealPercent(perk.Value); break;
            case PerkType.SpeedPlus: player.PlayerController.IncreaseSpeedBy(perk.Value); break;
        }
    }

    /// <summary>Reduces damage by a percentage.</summary>
    static Func<float, float> Reduce(CharacterPerk perk) => damage => damage * (1 - perk.Value / 100);

    /// <summary>Reduces damage for a while after each kill.</summary>
    static Func<float, float> ReduceAfterKill(CharacterPerk perk, PlayerManager player)
    {
        double endsAt = 0;
        var reduce = Reduce(perk);
        player.KilledEnemy += (_, _, _) => endsAt = World.Current.Time + perk.Time;
        return damage => World.Current.Time < endsAt ? reduce(damage) : damage;
    }
}
