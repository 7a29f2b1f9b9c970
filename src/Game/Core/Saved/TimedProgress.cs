using System.Globalization;
using Game.Core.Tables;
using Network.Service;

namespace Game.Core.Saved;

/// <summary>
/// Synchronises daily gifts, upgrades in progress and rentals. The clocks of the player's devices may differ, so the time of another device
/// counts only as far as it is possible here.
/// </summary>
static class TimedProgress
{
    const string Gift = "lgdt", Upgrade = "ul", Rental = "uGn";

    /// <summary>Rank of no gifts. Earlier versions used the time of the last gift as rank, which is lower.</summary>
    const long NoGifts = 400_000_000_000;

    /// <summary>Guns are lent for a day at most. The rest allows for differences between clocks.</summary>
    static readonly TimeSpan longestRental = TimeSpan.FromHours(25);

    /// <summary>Adds the record's changes. False if there were none.</summary>
    public static bool Capture(GameData record, Progress progress)
    {
        bool changed = record.GiftsTaken > 0 && progress.Set(Gift, new(NoGifts + record.GiftsTaken, string.Create(
            CultureInfo.InvariantCulture, $"{record.LastGiftDateTime.ToBinary()} {record.GiftDay} {record.GiftCalendarDays}")));
        foreach (var (gun, end) in record.UpgradeEnds)
            changed |= progress.Set($"{Upgrade}{gun}:", new(record.GetUpgradeLevel(gun) + 2, $"{end.Ticks}"));
        foreach (var (gun, end) in record.RentalEnds) changed |= progress.Set($"{Rental}{gun}:", new(Seconds(end)));
        return changed;
    }

    /// <summary>Updates the record. Its upgrade levels and guns must be up to date.</summary>
    public static void Apply(Progress progress, GameData record)
    {
        if (progress.Entries.TryGetValue(Gift, out var gift)) TakeGifts(record, gift);
        foreach (var (key, entry) in progress.Entries)
        {
            string name = Progress.NameOf(key);
            if (name is not (Upgrade or Rental) || !key.EndsWith(':')
                || !int.TryParse(key.AsSpan()[name.Length..^1], NumberStyles.None, null, out int gun)
                    || !WeaponTable.Instance.Has(gun)) continue;
            if (name == Upgrade) ContinueUpgrade(record, gun, entry);
            else if (entry.Rank - Seconds(GameClock.Now) is > 0 and var left && left < longestRental.TotalSeconds)
                record.Rent(gun, GameClock.Now.AddSeconds(left));
        }
    }

    static long Seconds(DateTime time) => time.Ticks / TimeSpan.TicksPerSecond;

    /// <summary>Takes over the position in the calendar from a device on which more gifts were taken.</summary>
    static void TakeGifts(GameData record, ProgressEntry entry)
    {
        if (entry.Text?.Split(' ') is not [var time, var day, var days]
            || !long.TryParse(time, CultureInfo.InvariantCulture, out long binary)
                || !int.TryParse(day, CultureInfo.InvariantCulture, out int position)
                    || !int.TryParse(days, CultureInfo.InvariantCulture, out int calendar)
                        || RecordProgress.Date(binary) is not { } last) return;
        long taken = entry.Rank > NoGifts ? entry.Rank - NoGifts
            : new GameData { GiftDay = position, GiftCalendarDays = calendar }.GiftsTaken;
        if (taken <= record.GiftsTaken) return;
        record.GiftsTaken = (int)Math.Min(taken, GameData.MaxValue);
        record.Notices.RemoveAll(static notice => notice.Kind == NoticeKind.DailyBonus); // would announce the gift that was just taken
        var now = GameClock.Local;
        if (last > now) last = now;
        if (last > record.LastGiftDateTime || record.LastGiftDateTime > now) record.LastGiftDateTime = last;
    }

    /// <summary>Continues an upgrade that was paid on another device, or ends one that is complete there.</summary>
    static void ContinueUpgrade(GameData record, int gun, ProgressEntry entry)
    {
        long level = entry.Rank - 1;
        var weapon = WeaponTable.Instance.Get(gun);
        if (level <= record.GetUpgradeLevel(gun)) record.UpgradeEnds.Remove(gun);
        else if (level < weapon.Upgrades.Length && long.TryParse(entry.Text, NumberStyles.None, null, out long ticks))
        {
            var latest = GameClock.In(weapon.At((int)level).Minutes);
            record.UpgradeEnds.TryAdd(gun, ticks < latest.Ticks ? new(ticks, DateTimeKind.Utc) : latest);
        }
    }
}
