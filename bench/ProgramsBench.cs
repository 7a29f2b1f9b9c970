using System.Text.Json;
using Game.Modes;

namespace Benchmarks;

/// <summary>
/// Eight game processes play whole matches in every mode, on the local network and online, over a good and a poor connection. At the end
/// their reports must agree on each round: names, teams, kills, weapons and the winner. Online, the first game starts the local server;
/// over a poor connection, the server is already running. Words after "programs" select some matches: SurvivalMatch, lan, online, good,
/// poor. "turnover" plays matches in which players join and leave, and a number after it sets how many.
/// </summary>
static class ProgramsBench
{
    const int Games = 8;

    /// <summary>Usually the rounds end the run. The timeout in seconds is for very busy machines.</summary>
    const string RoundMinutes = "0.6", Rounds = "2", Timeout = "300";

    static readonly string[] modes = [.. GameMode.All.Select(static m => m.Id)], networks = ["lan", "online"],
        connections = ["good", "poor"];

    public static void Run()
    {
        string home = Directory.CreateTempSubdirectory("zantorix-home-").FullName;
        Environment.SetEnvironmentVariable("XDG_DATA_HOME", home);               // a local server for these games only
        string[] words = Environment.GetCommandLineArgs();
        string[] Chosen(string[] all) => all.Where(words.Contains).ToArray() is { Length: > 0 } some ? some : all;
        if (words.Contains("turnover")) TurnoverBench.Run(Chosen(modes), int.TryParse(words[^1], out int matches) ? matches : 10);
        else foreach (string connection in Chosen(connections))
            foreach (string network in Chosen(networks))
                foreach (string mode in Chosen(modes)) Play(mode, network, connection);
        try { Directory.Delete(home, true); }
        catch (IOException) { }                                   // the local server is still writing there, and stops by itself
    }

    static void Play(string mode, string network, string connection)
    {
        using var server = network == "online" && connection == "poor" ? new ServerProcess() : null;
        string address = GameProcess.FreeAddress();
        string[] common =
        [
            "--mode", mode, "--round", RoundMinutes, "--bots", "8", "--people", $"{Games}", "--rounds", Rounds, "--quit", Timeout,
            .. connection == "poor" ? (string[])["--line", "5,2,100"] : [],
        ];
        string[] Network(int game) => network == "lan" ? ["--lan", game == 0 ? "host" : "join", "--server", address]
            : ["--online", $"{mode}-{connection}", .. server is null ? (string[])[] : ["--server", $"{server.Address}"]];
        var games = Enumerable.Range(0, Games)
            .Select(game => new GameProcess([.. Network(game), "--seed", $"{game + 1}", .. common])).ToList();
        var outcomes = games.ConvertAll(static game => game.Wait());
        games.ForEach(static game => game.Dispose());

        var results = outcomes.ConvertAll(static outcome =>
            outcome.Report?.GetProperty("results").EnumerateArray().Select(Text).ToArray() ?? []);
        int rounds = results.Min(static all => all.Length), deaths = outcomes.Max(static outcome => Count(outcome.Report));
        var differences = from round in Enumerable.Range(0, rounds) from game in Enumerable.Range(1, Games - 1)
            where results[game][round] != results[0][round] select (round, game);
        Console.WriteLine($"{mode}, {network}, {connection} connection: {rounds} rounds and {deaths} deaths, "
            + $"{differences.Count()} differences; "
            + $"exit codes {string.Join(' ', outcomes.Select(static outcome => outcome.Code))}");
        foreach (var (round, game) in differences)
            Console.WriteLine($"  round {round + 1}, game {game + 1}: {Difference(results[0][round], results[game][round])}");
        foreach (var (game, outcome) in outcomes.Index())
        {
            if (outcome.Errors != "") Console.WriteLine($"  game {game + 1}: {outcome.Errors.Trim()}");
            if (results[game].Length < results.Max(static all => all.Length))
                Console.WriteLine($"  game {game + 1} reports only {results[game].Length} rounds; "
                    + $"the room: {outcome.Report?.GetProperty("network")}");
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
