using Engine;
using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;
using Game.Economy.Missions;
using Game.Services;
using static Game.Core.GameBalance;
using static Game.Core.WeaponIds;

namespace Game.Economy;

/// <summary>The three crates in the menu: one is free twice a day, one opens for a video, and one rents out a gun for cash.</summary>
public static class GiftCrates
{
    const int FreeWait = 12 * 60, GunWait = 10, Day = 24 * 60;

    static readonly Gift[] gifts =
    [
        new() { Supplies = [(Medkit, 5)] },
        new() { Money = new(0, 400, 0, 0) },
        new() { Money = new(0, 0, 80, 0) },
        new() { Supplies = [(Grenade, 5)] },
        new() { Supplies = [(SmokeGrenade, 5)] },
        new() { Supplies = [(Flashbang, 6)] },
        new() { Supplies = [(SonicGrenade, 5)] },
    ];

    static DeviceData Device => DataManager.Instance!.Device;

    /// <summary>Time until the free crate can be opened again, or zero.</summary>
    public static TimeSpan FreeCrateWait => GameClock.Until(Device.NextFreeCrate);
    public static TimeSpan GunCrateWait => GameClock.Until(Device.NextGunCrate);

    /// <summary>True if the gun crate has a gun that the player doesn't own.</summary>
    public static bool HasGunsLeft => Array.Exists(GunCrateGuns, static g => !GunShop.IsOwned(g));

    /// <summary>Opens the free crate. Returns null while it is closed.</summary>
    public static Gift? OpenFree()
    {
        if (FreeCrateWait > TimeSpan.Zero) return null;
        Device.NextFreeCrate = GameClock.In(FreeWait);
        Notices.Schedule(NoticeKind.CrateUnlock, FreeWait);
        Analytics.LogEvent("FreeCrate");
        return Opened(Deed.FreeCrate, Draw());
    }

    /// <summary>Opens the gun crate. Returns null while it is closed or if there is not enough cash.</summary>
    public static Gift? OpenGun()
    {
        if (GunCrateWait > TimeSpan.Zero || !HasGunsLeft || !Purse.Pay(Currency.Cash, GunCratePrice, "Gun crate", "CrateUi/Yellow"))
            return null;
        Device.NextGunCrate = GameClock.In(GunWait);
        Analytics.LogEvent("RentCrate");
        return Opened(Deed.GunCrate, Gift.OneOf(GunCrateGuns, GunCrateMinutes));
    }

    public static void OpenForVideo(Action<Gift> opened)
    {
        Analytics.LogEvent("AdCrate");
        Videos.WatchForGift("AdCrate", () => opened(Draw().Give()));
    }

    static Gift Opened(Deed deed, Gift gift)
    {
        MissionsManager.Instance?.Count(deed);
        return gift.Give();
    }

    /// <summary>Draws a random gift. A special gun is as likely as each of the others.</summary>
    static Gift Draw() =>
        World.Current.Random.Next(gifts.Length + 1) is var drawn && drawn < gifts.Length ? gifts[drawn] : Gift.OneOf(GiftOnly, Day);
}
