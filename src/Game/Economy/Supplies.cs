using Engine;
using Game.Core;
using Game.Core.Tables;
using Game.Weapons.Explosives;

namespace Game.Economy;

/// <summary>What this device's player uses up in a match: medkits, and what he throws.</summary>
public sealed class Supplies
{
    static readonly PerWorld<Supplies> current = new(static () => new());

    public static Supplies Current => current.Value;

    public Supplies()
    {
        Medkits = new(this, DataManager.MedkitId,
            new("Medkit", "Medkits", "medkit", static () => UpdateChecker.MaxMedKit, CrateGiftItem.Medkit, ItemFunction.ExtraMedkit));
        Explosives = [.. Explosive.Stocked.Select(kind => new Supply(this, kind.WeaponId, kind.Stock!))];
        All = [.. Explosives, Medkits];
    }

    public Supply Medkits { get; }

    /// <summary>In the order in which a player is offered them.</summary>
    public IReadOnlyList<Supply> Explosives { get; }

    public IReadOnlyList<Supply> All { get; }

    /// <summary>Null for a weapon that is not used up.</summary>
    public Supply? Of(int weaponId) => All.FirstOrDefault(supply => supply.WeaponId == weaponId);

    /// <summary>What lies in a crate; null when that is no supply.</summary>
    public Supply? Of(CrateGiftItem gift) => All.FirstOrDefault(supply => supply.Kind.Gift == gift);

    /// <summary>Of which a perk allows more; null when it is good for something else.</summary>
    public Supply? Of(ItemFunction perk) => All.FirstOrDefault(supply => supply.Kind.Perk == perk);

    /// <summary>One of them was used.</summary>
    public event Action<Supply>? Used;

    /// <summary>Something came or went, or more of it may be used than before.</summary>
    public event Action? Changed;

    internal void TellUsed(Supply supply)
    {
        Used?.Invoke(supply);
        TellChanged();
    }

    internal void TellChanged() => Changed?.Invoke();

    /// <summary>Nothing is used yet; gifts of the last match are over, and the character that is worn now says what it allows.</summary>
    public void BeginMatch()
    {
        Begin(perksEnd: true);
        foreach (var perk in DataManager.Instance!.GetEquippedPlayer().Functions)
            Of(perk.Functions)?.RaiseForMatch((int)perk.Value);
    }

    /// <summary>As <see cref="BeginMatch"/>, but what perks allow goes on.</summary>
    public void BeginRound() => Begin(perksEnd: false);

    void Begin(bool perksEnd)
    {
        foreach (var supply in All) supply.Begin(perksEnd);
        TellChanged();
    }
}

/// <summary>One thing that is used up: the player has some, and a round allows so many of them.</summary>
public sealed class Supply(Supplies all, int weaponId, Stock kind)
{
    GunWeaponUpgrader stock = new(weaponId);
    int used, gifts, perks;

    public int WeaponId => weaponId;
    public Stock Kind => kind;
    public int Owned => stock.Ammo;

    /// <summary>What can still be used in this round.</summary>
    public int Left => Math.Max(0, Math.Min(Owned, kind.Allowed() + gifts + perks - used));

    internal void Begin(bool perksEnd)
    {
        used = gifts = 0;
        if (perksEnd) perks = 0;
    }

    /// <summary>A gift: this round allows so many more.</summary>
    public void RaiseForRound(int more)
    {
        gifts += more;
        all.TellChanged();
    }

    /// <summary>A perk: every round of this match allows so many more. Ask once in a match, after it has begun.</summary>
    public void RaiseForMatch(int more)
    {
        perks += more;
        all.TellChanged();
    }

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

    /// <summary>A purchase or a gift. It lets nobody use more of them in a round.</summary>
    public void Add(int count)
    {
        stock.Ammo += count;
        DataManager.Instance!.SaveGameData(compulsory: true);
        all.TellChanged();
    }

    /// <summary>Of one, in cash.</summary>
    public int Price => stock.WeaponUpgradeData.AmmoPrice;

    /// <summary>Buys one; false when there is not enough cash.</summary>
    public bool Buy()
    {
        if (!Purse.Pay(Currency.Cash, Price, stock.WeaponUpgradeData.Name, $"GunImage/{weaponId}")) return false;
        Add(1);
        return true;
    }
}
