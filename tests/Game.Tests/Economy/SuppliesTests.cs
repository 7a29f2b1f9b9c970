using Content;
using Engine;
using Game.Core;
using Game.Economy;

namespace Tests;

/// <summary>Weapon upgrades and consumables.</summary>
public sealed class SuppliesTests : GameTest
{
    static SuppliesTests() => GameContent.Register();

    readonly DataManager data;

    public SuppliesTests() => data = World.Add("data").Attach(new DataManager());

    static int UseAll(Supply supply)
    {
        int used = 0;
        while (supply.Use()) used++;
        return used;
    }

    const int Breaker = 8;                                         // may use two more grenades

    [Theory]                                                       // owned, gifts and fighter; usable in this round and in the next
    [InlineData(2, 0, 1, 2, 0)]
    [InlineData(50, 0, 1, 10, 10)]
    [InlineData(50, 3, Breaker, 15, 12)]
    [InlineData(0, 3, Breaker, 0, 0)]
    public void Grenades_are_limited_per_round(int owned, int gifts, int fighter, int expected, int expectedNext)
    {
        var grenades = Supplies.Current.Of(WeaponIds.Grenade)!;
        data.GameData.AmmoCount.AddOrUpdate(WeaponIds.Grenade, owned);
        data.GameData.OwnedCharacters.Add(new() { ItemId = Breaker });
        data.GameData.Outfits.Equip(fighter);
        grenades.RaiseForRound(gifts);
        Assert.Equal(expected, UseAll(grenades));
        Supplies.Current.BeginRound();
        Assert.Equal(expectedNext, UseAll(grenades));
        Assert.Equal(owned - expected - expectedNext, data.GameData.AmmoCount[WeaponIds.Grenade]);
    }

    [Fact]
    public void Supplies_can_be_bought_while_cash_lasts()
    {
        var (medkits, grenades) = (Supplies.Current.Medkits, Supplies.Current.Of(WeaponIds.Grenade)!);
        int first = grenades.Owned;
        data.GameData.Cash = 75;
        Assert.True(medkits.Buy() && grenades.Buy());
        Assert.False(medkits.Buy() || grenades.Buy());
        Assert.Equal((5, 6, first + 1), (data.GameData.Cash, medkits.Owned, data.GameData.AmmoCount[WeaponIds.Grenade]));
    }

    [Fact]
    public void Guns_upgrade_to_the_last_level()
    {
        var rifle = new OwnedWeapon(0);
        Assert.Equal((-1, 0), (rifle.UpgradeLevel, Array.IndexOf(rifle.WeaponUpgradeData.Upgrades, rifle.GetNextUpgradeParameters())));
        int steps = 0;
        while (rifle.GotoNextUpgrade()) steps++;
        Assert.Equal((5, 4), (steps, data.GameData.UpgradeLevel[0]));
        Assert.Equal(rifle.WeaponUpgradeData.Upgrades[^1], rifle.GetNextUpgradeParameters());
    }
}
