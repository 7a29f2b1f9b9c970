using Network.Service;
using Server.Data;

namespace Server.Keeping;

/// <summary>Counts what players do, and not who does it.</summary>
public sealed class Events(Database data)
{
    static bool IsPlain(string text, bool mayBeEmpty) => text.Length <= Limits.LongestEvent && (mayBeEmpty || text != "")
        && text.All(static c => char.IsAsciiLetterOrDigit(c) || c is '_' or '-' or '.');

    public async Task Count(List<GameEvent> events)
    {
        if (events.Count > Limits.MostEvents) return;
        string day = DateTime.UtcNow.ToString("yyyy-MM-dd");
        var sound = events.Where(static e => IsPlain(e.Name, false) && IsPlain(e.Parameter, true) && IsPlain(e.Value, true));
        await data.Write("""
            INSERT INTO event VALUES (@day, @Name, @Parameter, @Value, 1)
            ON CONFLICT (day, name, parameter, value) DO UPDATE SET times = event.times + 1
            """, sound.Select(e => new { day, e.Name, e.Parameter, e.Value }));
    }
}
