using Engine;

namespace Game.Core;

/// <summary>
/// The time for all timers and daily events. It follows the computer's clock but never goes back: while that clock is
/// behind, time continues from the latest value seen. So setting the clock back gives nothing twice, and a clock that was
/// years ahead blocks nothing once it is corrected.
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
    /// Date and time in the player's time zone. Store it unconverted, or the day may change with the time zone: its kind is UTC
    /// so that loading doesn't convert it either.
    /// </summary>
    public static DateTime Local => DateTime.SpecifyKind(TimeZoneInfo.ConvertTimeFromUtc(Now, zone.Value()), DateTimeKind.Utc);

    public static DateTime Today => Local.Date;

    public static DateTime In(double minutes) => Now.AddMinutes(minutes);

    /// <summary>Time left until then, or zero if it has passed.</summary>
    public static TimeSpan Until(DateTime end) => Now is var now && end > now ? end - now : TimeSpan.Zero;

    /// <summary>Formats a countdown, such as "3:12:44" or "9:45". Seconds are rounded up.</summary>
    public static string Text(TimeSpan left)
    {
        long seconds = (long)Math.Ceiling(left.TotalSeconds);
        return seconds < 3600 ? $"{seconds / 60}:{seconds % 60:00}" : $"{seconds / 3600}:{seconds / 60 % 60:00}:{seconds % 60:00}";
    }
}
