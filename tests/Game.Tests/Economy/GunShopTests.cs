using Content;
using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;
using Game.Economy;

namespace Tests;

/// <summary>Buying, renting and upgrading guns, including timers.</summary>
public sealed class GunShopTests : GameTest
{
    static GunShopTests() => GameContent.Register();

    DateTime now = new(2030, 1, 1, 12, 0, 0, DateTimeKind.Utc);
    readonly GunShop shop;

    static GameData Record => DataManager.Instance!.GameData;

    public GunShopTests()
    {
        var root = World.Add("game");
        root.Attach(new DataManager());
        shop = root.Attach(new GunShop());
        GameClock.Computer = () => now;
        (Record.Cash, Record.Gold, Record.Level) = (100_000, 10_000, 5);
    }

    void Pass(double minutes)
    {
        now = now.AddMinutes(minutes);
        World.Run(seconds: 1.1f);
    }

    [Theory]
    [InlineData(0, GunOffers.Upgrade)]                            // equipped
    [InlineData(3, GunOffers.Equip | GunOffers.Upgrade)]          // owned from the start
    [InlineData(2, GunOffers.Buy | GunOffers.Rent)]               // from level 5
    [InlineData(13, GunOffers.Rent | GunOffers.Locked)]           // from level 8
    [InlineData(6, GunOffers.Locked)]                             // from level 9
    [InlineData(30, GunOffers.Equip)]                             // premium
    [InlineData(29, GunOffers.Buy)]                               // grenades
    public void Gun_offers_depend_on_level_and_ownership(int gun, GunOffers offers) => Assert.Equal(offers, shop.OffersFor(gun));

    [Theory]
    [InlineData(2, "Rent it or buy it.")]
    [InlineData(13, "Rent it.")]                            // for sale from level 8
    [InlineData(6, "")]                                           // for rent from level 6
    [InlineData(28, "")]                                          // never for sale
    public void After_a_rental_only_possible_offers_are_mentioned(int gun, string offers)
    {
        shop.GrantTemporarily(gun, 10);
        Assert.Equal(offers, Announcement.Of(new Notice(NoticeKind.WeaponRent, now, gun)).Text);
    }

    [Fact]
    public void A_purchase_needs_the_exact_price()
    {
        int price = WeaponTable.Instance.Get(2).UnlockPrice;
        Record.Cash = price - 1;
        Assert.False(shop.Buy(2));
        Record.Cash = price;
        Assert.True(shop.Buy(2));
        Assert.Equal((0, true), (Record.Cash, GunShop.IsOwned(2)));
    }

    [Fact]
    public void An_expired_rental_restores_the_previous_gun()
    {
        shop.Equip(3);
        Assert.True(shop.Rent(12));
        Assert.Equal(12, Record.EquippedPrimaryGunId);
        Pass(minutes: 9);
        Assert.True(GunShop.IsOwned(12));
        Pass(minutes: 1.1);
        Assert.Equal((false, 3), (GunShop.IsOwned(12), Record.EquippedPrimaryGunId));
    }

    [Fact]
    public void A_lent_gun_returns_after_a_shorter_rental()
    {
        shop.Equip(3);
        shop.GrantTemporarily(6, 60);
        shop.Equip(6);
        Assert.True(shop.Rent(12));
        Pass(minutes: 11);
        Assert.Equal(6, Record.EquippedPrimaryGunId);
        Pass(minutes: 50);
        Assert.Equal(3, Record.EquippedPrimaryGunId);
    }

    [Fact]
    public void A_rented_gun_can_be_bought_at_once_and_returns_after_later_rentals()
    {
        Assert.True(shop.Rent(12));
        Assert.True(shop.Buy(12));
        Assert.True(shop.Rent(1));
        Pass(minutes: 10.1);
        Assert.Equal([1], Record.Notices.Where(static notice => notice.Kind == NoticeKind.WeaponRent).Select(static notice => notice.Gun));
        Assert.Equal((true, 12), (GunShop.IsOwned(12), Record.EquippedPrimaryGunId));
    }

    [Fact]
    public void The_first_upgrade_is_instant_and_later_ones_take_time_or_gold()
    {
        int gold = Record.Gold;
        Assert.True(shop.Upgrade(4));
        Assert.Equal((0, gold - 200), (Record.GetUpgradeLevel(4), Record.Gold));
        Assert.True(shop.Upgrade(4));
        Assert.Equal((0, false), (Record.GetUpgradeLevel(4), shop.OffersFor(4).HasFlag(GunOffers.Upgrade)));
        Pass(minutes: 2.1);
        Assert.Equal(1, Record.GetUpgradeLevel(4));
        Assert.True(shop.Upgrade(4));
        Assert.True(shop.FinishUpgradeNow(4));
        Assert.Equal(2, Record.GetUpgradeLevel(4));
    }

    [Fact]
    public void Free_upgrades_are_instant()
    {
        Record.UpgradeLevel.AddOrUpdate(0, 2);
        Record.FreeGunUpgrade = 1;
        Assert.True(shop.Upgrade(0));
        Assert.Equal((3, 10_000, 0), (Record.GetUpgradeLevel(0), Record.Gold, Record.FreeGunUpgrade));
    }
}
