using Engine;
using Game.Core;

namespace Game.Economy;

/// <summary>What this device's player uses up in a match: medkits, and what he throws.</summary>
public sealed class Supplies
{
    static readonly PerWorld<Supplies> current = new(static () => new());

    public static Supplies Current => current.Value;

    public Supplies()
    {
        Medkits = new(this, DataManager.MedkitId, static () => UpdateChecker.MaxMedKit);
        Explosives =
        [
            new(this, DataManager.GrenadeId, static () => UpdateChecker.MaxGrenade),
            new(this, DataManager.SoundWaveId, static () => UpdateChecker.MaxSoundwave),
            new(this, DataManager.SmokeBombId, static () => UpdateChecker.MaxSmoke),
            new(this, DataManager.FlashBombId, static () => UpdateChecker.MaxFlash),
        ];
    }

    public Supply Medkits { get; }

    /// <summary>In the order in which a player is offered them.</summary>
    public IReadOnlyList<Supply> Explosives { get; }

    /// <summary>Null for a weapon that is not used up.</summary>
    public Supply? Of(int weaponId) => weaponId == DataManager.MedkitId ? Medkits : Explosives.FirstOrDefault(e => e.WeaponId == weaponId);

    /// <summary>One of them was used, or so many came to the player's stock.</summary>
    public event Action<Supply>? Used;
    public event Action<Supply, int>? WeaponAmmoPurchased;

    internal void TellUsed(Supply supply) => Used?.Invoke(supply);
    internal void TellPurchased(Supply supply, int count) => WeaponAmmoPurchased?.Invoke(supply, count);

    /// <summary>A match begins: nothing is used yet, and what gifts and perks allowed in the last one is over.</summary>
    public void ResetUsageLimits()
    {
        Medkits.ResetUsageLimit();
        foreach (var explosive in Explosives) explosive.ResetUsageLimit();
    }
}

/// <summary>One thing that is used up: the player has some, and a match allows so many of them.</summary>
public sealed class Supply(Supplies all, int weaponId, Func<int> allowed)
{
    GunWeaponUpgrader stock = new(weaponId);
    int used, extra;

    public int WeaponId => weaponId;
    public int Owned => stock.Ammo;

    /// <summary>What can still be used in this match.</summary>
    public int Left => Math.Max(0, Math.Min(Owned, allowed() + extra - used));

    internal void ResetUsageLimit() => used = extra = 0;

    /// <summary>This match allows so many more.</summary>
    public void IncreaseUsageLimitBy(int more) => extra += more;

    /// <summary>Takes one; false when none is left.</summary>
    public bool Use()
    {
        if (Left == 0) return false;
        stock.Ammo--;
        used++;
        DataManager.Instance!.SaveGameData(compulsory: false);
        all.TellUsed(this);
        return true;
    }

    /// <summary>A purchase or a gift. It lets nobody use more of them in a match.</summary>
    public void Add(int count)
    {
        stock.Ammo += count;
        DataManager.Instance!.SaveGameData(compulsory: false);
        all.TellPurchased(this, count);
    }

    /// <summary>Buys one; false when there is not enough cash.</summary>
    public bool Buy()
    {
        var record = DataManager.Instance!.Gamedata;
        int price = stock.WeaponUpgradeData.AmmoPrice;
        if (record.Cash < price) return false;
        record.Cash -= price;
        Add(1);
        return true;
    }
}
