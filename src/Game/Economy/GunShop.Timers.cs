using Engine;
using Game.Core;
using Game.Core.Saved;

namespace Game.Economy;

/// <summary>Timers of rentals and upgrades.</summary>
public sealed partial class GunShop
{
    /// <summary>Minutes until the end of a timer is announced. In the armoury, a window celebrates an upgrade before that.</summary>
    const double AnnouncementDelay = 1 / 60.0;

    protected override void OnStarted() => Run(WatchTimers());

    /// <summary>When the rental of a gun ends, or null if it isn't rented.</summary>
    public static DateTime? RentalEnd(int gunId) => Record.RentalEnds.TryGetValue(gunId, out var end) ? end : null;
    public static DateTime? UpgradeEnd(int gunId) => Record.UpgradeEnds.TryGetValue(gunId, out var end) ? end : null;

    IEnumerator<Wait> WatchTimers()
    {
        while (true)
        {
            FinishExpired();
            yield return Wait.Seconds(1);
        }
    }

    void FinishExpired()
    {
        var now = GameClock.Now;
        for (int i = Record.RentedGuns.Count - 1; i >= 0; i--)
            if (Record.RentedGuns.Values[i] is var gun && !(RentalEnd(gun) > now)) EndRental(gun);
        foreach (var (gun, end) in Record.UpgradeEnds) if (end <= now) FinishUpgrade(gun); // may remove the entry
    }

    void FinishUpgrade(int gunId)
    {
        Record.UpgradeEnds.Remove(gunId);
        new OwnedWeapon(gunId).GotoNextUpgrade();
        Notices.Schedule(NoticeKind.WeaponUpgrade, AnnouncementDelay, gunId);
        SaveAndNotify();
        Log("gunUpgrade", gunId);
        GunUpgraded?.Invoke(gunId);
    }

    void EndRental(int gunId)
    {
        Record.EndRental(gunId);
        Record.OwnedGuns.Remove(gunId);
        Notices.Schedule(NoticeKind.WeaponRent, AnnouncementDelay, gunId);
        SaveAndNotify();
    }
}
