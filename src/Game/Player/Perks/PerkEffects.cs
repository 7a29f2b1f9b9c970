using Engine;
using Game.Core.Tables;

namespace Game.Player.Perks;

/// <summary>
/// Applies a character's perks to its player, on the owner's device. They last for the whole match. Perks that raise item limits are part
/// of the device's own inventory, so bots don't have them.
/// </summary>
static class PerkEffects
{
    /// <summary>Applies all perks of a character. Call it once per player: perks stack.</summary>
    public static void ApplyAll(PlayerManager player, Character character)
    {
        foreach (var perk in character.Functions) Apply(perk, player);
    }

    static void Apply(CharacterPerk perk, PlayerManager player)
    {
        var (hits, health) = (player.DamageHandler, player.PlayerHealth);
        switch (perk.Functions)
        {
            case ItemFunction.PpDamMinus: hits.GasDamageModifiers.Add(Reduce(perk)); break;
            case ItemFunction.HeadDamMinus: hits.HeadshotModifiers.Add(Reduce(perk)); break;
            case ItemFunction.DamageMinus: hits.DamageModifiers.Add(Reduce(perk)); break;
            case ItemFunction.HeadDamMinusAfterKill: hits.HeadshotModifiers.Add(ReduceAfterKill(perk, player)); break;
            case ItemFunction.DamageMinusAfterKill: hits.DamageModifiers.Add(ReduceAfterKill(perk, player)); break;
            case ItemFunction.HealthPlus: health.IncreaseHealthBy(perk.Value); break;
            case ItemFunction.ArmourHealthPlus: health.IncreaseArmourBy(perk.Value); break;
            case ItemFunction.HealthAddPerKill: player.KilledEnemy += (_, _, _) => health.HealPercent(perk.Value); break;
            case ItemFunction.SpeedPlus: player.PlayerController.IncreaseSpeedBy(perk.Value); break;
        }
    }

    static Func<float, float> Reduce(CharacterPerk perk) => damage => damage * (1 - perk.Value / 100);

    /// <summary>Reduces damage for a while after each kill.</summary>
    static Func<float, float> ReduceAfterKill(CharacterPerk perk, PlayerManager player)
    {
        double until = 0;
        var less = Reduce(perk);
        player.KilledEnemy += (_, _, _) => until = World.Current.Time + perk.Time;
        return damage => World.Current.Time < until ? less(damage) : damage;
    }
}
