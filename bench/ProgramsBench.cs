using System.Text.Json;
using Game.Modes;

namespace Benchmarks;

/// <summary>
/// Eight game processes play whole matches in every mode, on the local network and online, over a good and a poor connection. At the end
/// their reports must agree on each round: names, teams, kills, weapons and the winner. Online, the first game starts the local server;
/// over a poor connection, the server is already running. Words after "programs" select some matches: SurvivalMatch, lan, online, good,
/// bad. "turnover" plays matches in which players join and leave, and a number after it sets how many.
/// </summary>
static class ProgramsBench
{
    const int Copies = 8;

    /// <summary>Rounds end the run. The seconds are a timeout for very busy machines.</summary>
    const string RoundMinutes = "0.6", Rounds = "2", Seconds = "300";

    static readonly string[] modes = [.. GameMode.All.Select(static m => m.Id)], ways = ["lan", "online"],
        lines = ["good", "bad"];

    public static void Run()
    {
        string home = Directory.CreateTempSubdirectory("zantorix-home-").FullName;
        Environment.SetEnvironmentVariable("XDG_DATA_HOME", home);               // a local server for these games only
        string[] words = Environment.GetCommandLineArgs();
        string[] Chosen(string[] all) => all.Where(words.Contains).ToArray() is { Length: > 0 } some ? some : all;
        if (words.Contains("turnover")) TurnoverBench.Run(Chosen(modes), int.TryParse(words[^1], out int matches) ? matches : 10);
        else foreach (string line in Chosen(lines))
            foreach (string way in Chosen(ways))
                foreach (string mode in Chosen(modes)) Play(mode, way, line);
        try { Directory.Delete(home, true); }
        catch (IOException) { }                                   // the local server is still writing there, and stops by itself
    }

    static void Play(string mode, string way, string line)
    {
        using var server = way == "online" && line == "bad" ? new ServerProcess() : null;
        string place = GameProcess.FreePlace();
        string[] common =
        [
            "--mode", mode, "--round", RoundMinutes, "--bots", "8", "--people", $"{Copies}", "--rounds", Rounds, "--quit", Seconds,
            .. line == "bad" ? (string[])["--line", "5,2,100"] : [],
        ];
        string[] Way(int copy) => way == "lan" ? ["--lan", copy == 0 ? "host" : "join", "--server", place]
            : ["--online", $"{mode}-{line}", .. server is null ? (string[])[] : ["--server", $"{server.Address}"]];
        var copies = Enumerable.Range(0, Copies)
            .Select(copy => new GameProcess([.. Way(copy), "--seed", $"{copy + 1}", .. common])).ToList();
        var ends = copies.ConvertAll(static copy => copy.Wait());
        copies.ForEach(static copy => copy.Dispose());

        var told = ends.ConvertAll(static end =>
            end.Report?.GetProperty("results").EnumerateArray().Select(Text).ToArray() ?? []);
        int rounds = told.Min(static all => all.Length), deaths = ends.Max(static end => Count(end.Report));
        var others = from round in Enumerable.Range(0, rounds) from copy in Enumerable.Range(1, Copies - 1)
            where told[copy][round] != told[0][round] select (round, copy);
        Console.WriteLine($"{mode}, {way}, {line} line: {rounds} rounds and {deaths} deaths, "
            + $"of which {others.Count()} times a copy tells otherwise; "
            + $"exit codes {string.Join(' ', ends.Select(static end => end.Code))}");
        foreach (var (round, copy) in others)
            Console.WriteLine($"  round {round + 1}, copy {copy + 1}: {Difference(told[0][round], told[copy][round])}");
        foreach (var (copy, end) in ends.Index())
        {
            if (end.Said != "") Console.WriteLine($"  copy {copy + 1} said: {end.Said.Trim()}");
            if (told[copy].Length < told.Max(static all => all.Length))
                Console.WriteLine($"  copy {copy + 1} has seen {told[copy].Length} rounds end; "
                    + $"the room: {end.Report?.GetProperty("network")}");
        }
    }

    static int Count(JsonElement? report) =>
        report?.GetProperty("results").EnumerateArray().Sum(static round => round.GetProperty("deaths").GetArrayLength()) ?? 0;

    /// <summary>Formats a round with one value per line.</summary>
    static string Text(JsonElement round) => string.Join('\n', round.EnumerateObject().SelectMany(static part =>
        part.Value.ValueKind != JsonValueKind.Array ? [$"{part.Name}: {part.Value}"]
            : part.Value.EnumerateArray().Select(one => $"{part.Name}: {JsonSerializer.Serialize(one)}")));

    static string Difference(string one, string other)
    {
        string[] here = one.Split('\n'), there = other.Split('\n');
        return $"\n    {string.Join("\n    ", there.Except(here))}\n   instead of\n    {string.Join("\n    ", here.Except(there))}";
    }
}
