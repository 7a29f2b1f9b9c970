using Engine;
using Game.Core.Tables;

namespace Game.Player.Perks;

/// <summary>
/// What the perks of a character do to whoever wears it, on the device that drives him: for as long as he exists, through all his lives
/// and rounds. Those that allow more grenades and the like belong to the supplies of a device, so bots have none.
/// </summary>
static class PlayerItemsEffectManager
{
    /// <summary>Once for each player, or everything counts twice.</summary>
    public static void ConfigureItemsFunctions(PlayerManager player, Players character)
    {
        foreach (var perk in character.Functions) Apply(perk, player);
    }

    static void Apply(CustomizableItemFunction perk, PlayerManager player)
    {
        var (hits, health) = (player.DamageHandler, player.PlayerHealth);
        switch (perk.Functions)
        {
            case ItemFunction.PpDamMinus: hits.OnPulsePistolDamage.Add(Less(perk)); break;
            case ItemFunction.HeadDamMinus: hits.HeadShotOccurred.Add(Less(perk)); break;
            case ItemFunction.DamageMinus: hits.OnDamageOccurred.Add(Less(perk)); break;
            case ItemFunction.HeadDamMinusAfterKill: hits.HeadShotOccurred.Add(AfterKill(perk, player)); break;
            case ItemFunction.DamageMinusAfterKill: hits.OnDamageOccurred.Add(AfterKill(perk, player)); break;
            case ItemFunction.HealthPlus: health.IncreaseHealthBy(perk.Value); break;
            case ItemFunction.ArmourHealthPlus: health.IncreaseKevlarHealthBy(perk.Value); break;
            case ItemFunction.HealthAddPerKill: player.KilledEnemy += (_, _, _) => health.IncreaseHealthByValue(perk.Value); break;
            case ItemFunction.SpeedPlus: player.PlayerController.IncreaseSpeedBy(perk.Value); break;
        }
    }

    static Func<float, float> Less(CustomizableItemFunction perk) => damage => damage * (1 - perk.Value / 100);

    /// <summary>Each kill begins the time anew.</summary>
    static Func<float, float> AfterKill(CustomizableItemFunction perk, PlayerManager player)
    {
        double until = 0;
        var less = Less(perk);
        player.KilledEnemy += (_, _, _) => until = World.Current.Time + perk.Time;
        return damage => World.Current.Time < until ? less(damage) : damage;
    }
}
