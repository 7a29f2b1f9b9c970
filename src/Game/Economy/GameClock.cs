using Engine;
using Game.Core;

namespace Game.Economy;

/// <summary>
/// The time by which everything ends and comes again. It follows the computer's clock, but never back: while that one is behind, time
/// goes on from the latest that was seen. So a clock that was set back gives nothing twice, and one that was wrong by years keeps nobody
/// waiting when it is right again.
/// </summary>
public static class GameClock
{
    static readonly PerWorld<Func<DateTime>> computer = new(static () => static () => DateTime.UtcNow);

    static readonly PerWorld<Func<TimeZoneInfo>> zone = new(static () => static () => TimeZoneInfo.Local);

    internal static Func<DateTime> Computer { set => computer.Value = value; }
    internal static Func<TimeZoneInfo> Zone { set => zone.Value = value; }

    public static DateTime Now
    {
        get
        {
            var device = DataManager.Instance!.Device;
            var clock = computer.Value();
            if (clock >= device.LatestTime) device.LatestTime = clock;
            else if (clock > device.LatestClock) device.LatestTime += clock - device.LatestClock;
            device.LatestClock = clock;
            return device.LatestTime;
        }
    }

    /// <summary>
    /// Date and time where the player is. Store it as it is and never convert it, or another time zone makes it another day: its kind is
    /// UTC, so that reading it doesn't convert it either.
    /// </summary>
    public static DateTime Local => DateTime.SpecifyKind(TimeZoneInfo.ConvertTimeFromUtc(Now, zone.Value()), DateTimeKind.Utc);

    public static DateTime Today => Local.Date;

    public static DateTime In(double minutes) => Now.AddMinutes(minutes);

    /// <summary>Nothing when it is over.</summary>
    public static TimeSpan Until(DateTime end) => Now is var now && end > now ? end - now : TimeSpan.Zero;

    /// <summary>As a countdown shows it: "3:12:44", "9:45". A second that has begun still counts.</summary>
    public static string Text(TimeSpan left)
    {
        long seconds = (long)Math.Ceiling(left.TotalSeconds);
        return seconds < 3600 ? $"{seconds / 60}:{seconds % 60:00}" : $"{seconds / 3600}:{seconds / 60 % 60:00}:{seconds % 60:00}";
    }
}
