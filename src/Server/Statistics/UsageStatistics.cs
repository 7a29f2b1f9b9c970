using Dapper;
using Network.Service;
using Server.Data;

namespace Server.Statistics;

/// <summary>Anonymous usage statistics: counts events per day.</summary>
public sealed class UsageStatistics(Database data)
{
    /// <summary>Maximum number of different events per day. Further ones are ignored, known ones still count.</summary>
    public const int MostRows = 5000;

    static bool IsPlain(string text, bool mayBeEmpty) => text.Length <= Limits.MaxEventLength && (mayBeEmpty || text != "")
        && text.All(static c => char.IsAsciiLetterOrDigit(c) || c is '_' or '-' or '.');

    public async Task Count(List<GameEvent?> events)
    {
        if (events.Count > Limits.MaxEvents) return;
        string day = DateTime.UtcNow.ToString("yyyy-MM-dd");
        // In the same order for all requests, or PostgreSQL could stop one of them because each waits for rows of the other.
        var valid = events.OfType<GameEvent>()
            .Where(static e => IsPlain(e.Name, false) && IsPlain(e.Parameter, true) && IsPlain(e.Value, true))
            .OrderBy(static e => $"{e.Name} {e.Parameter} {e.Value}", StringComparer.Ordinal);
        bool isFull = await data.ReadOne<long>("SELECT count(*) FROM event WHERE day = @day", new { day }) >= MostRows;
        string command = isFull
            ? "UPDATE event SET times = times + 1 WHERE day = @day AND name = @Name AND parameter = @Parameter AND value = @Value"
            : """
            INSERT INTO event VALUES (@day, @Name, @Parameter, @Value, 1)
            ON CONFLICT (day, name, parameter, value) DO UPDATE SET times = event.times + 1
            """;
        await data.InTransaction(change => change.ExecuteAsync(command, valid.Select(e => new { day, e.Name, e.Parameter, e.Value })));
    }
}
