using Engine;
using Game.Core;
using Game.Core.Tables;
using Game.Player;
using Game.Services;
using Game.Weapons.Explosives;

namespace Game.Economy;

/// <summary>Consumables of the local player in a match: medkits and explosives.</summary>
public sealed class Supplies : INotifyChanged
{
    static readonly PerWorld<Supplies> current = new(static () => new());

    public static Supplies Current => current.Value;

    public Supplies()
    {
        Medkits = new(this, WeaponIds.Medkit,
            new("Medkit", "Medkits", "medkit", ("MedKit", "MedkitBuy"), static () => GameValues.MaxMedKit));
        Explosives = [.. Explosive.Consumables.Select(kind => new Supply(this, kind.WeaponId, kind.Consumable!))];
        All = [.. Explosives, Medkits];
    }

    public Supply Medkits { get; }

    /// <summary>Explosives in display order.</summary>
    public IReadOnlyList<Supply> Explosives { get; }

    public IReadOnlyList<Supply> All { get; }

    /// <summary>The supply for a weapon, or null if the weapon isn't consumable.</summary>
    public Supply? Of(int weaponId) => All.FirstOrDefault(supply => supply.WeaponId == weaponId);

    /// <summary>Raised when a consumable was used.</summary>
    public event Action<Supply>? Used;

    /// <summary>Raised when a stock or a limit changed.</summary>
    public event Action? Changed;

    internal void OnUsed(Supply supply)
    {
        Used?.Invoke(supply);
        OnChanged();
    }

    internal void OnChanged() => Changed?.Invoke();

    /// <summary>Resets usage and limits for a new round.</summary>
    public void BeginRound()
    {
        foreach (var supply in All) supply.BeginRound();
        OnChanged();
    }
}

/// <summary>A consumable: the player owns a number of them and may use a limited number per round.</summary>
public sealed class Supply(Supplies all, int weaponId, Consumable kind)
{
    OwnedWeapon stock = new(weaponId);
    int used, gifts;

    public int WeaponId => weaponId;
    public Consumable Kind => kind;
    public int Owned => stock.Ammo;

    /// <summary>Number that can still be used in this round.</summary>
    public int Left => Math.Max(0, Math.Min(Owned, LeftOfLimit));

    /// <summary>Whether one more in stock could be used in this round.</summary>
    public bool HasRoomThisRound => Owned < LeftOfLimit;

    /// <summary>Number that can be used per round with a character's perks.</summary>
    public int LimitFor(Character character)
    {
        int limit = kind.BaseLimit();
        foreach (var perk in character.Perks) if (Perk.Of(perk.Type).Item == weaponId) limit += (int)perk.Value;
        return limit;
    }

    int LeftOfLimit => LimitFor(DataManager.Instance!.GameData.Outfits.EquippedCharacter) + gifts - used;

    internal void BeginRound() => used = gifts = 0;

    /// <summary>Raises the limit for this round, by a gift.</summary>
    public void RaiseForRound(int more)
    {
        gifts += more;
        all.OnChanged();
    }

    /// <summary>Uses one. Returns false if none is left.</summary>
    public bool Use()
    {
        if (Left == 0) return false;
        stock.Ammo--;
        used++;
        all.OnUsed(this);
        Analytics.LogClick("InGameItemClick", kind.AnalyticsNames.Used);
        return true;
    }

    /// <summary>Adds to the stock. The limit per round stays the same.</summary>
    public void Add(int count)
    {
        stock.Ammo += count;
        DataManager.Instance!.SaveGameData();
        all.OnChanged();
    }

    /// <summary>Unit price in cash.</summary>
    public int Price => stock.WeaponUpgradeData.AmmoPrice;

    /// <summary>Buys one. Returns false if there is not enough cash.</summary>
    public bool Buy()
    {
        if (!Purse.Pay(Currency.Cash, Price, stock.WeaponUpgradeData.Name, $"GunImage/{weaponId}")) return false;
        Add(1);
        Analytics.LogClick("RespawnScreenItemClick", kind.AnalyticsNames.Bought);
        return true;
    }
}
