using System.Diagnostics;
using System.Text.Json;

namespace Benchmarks;

/// <summary>
/// Matches of eight game processes over a poor connection, in which a player leaves or joins every 20 seconds. At the end all must agree on
/// the rounds they have seen, everybody must have fought, and no message of an honest player may have been rejected.
/// </summary>
static class TurnoverBench
{
    const int Players = 8, Interval = 20, Changes = 12;

    /// <summary>Longest time in seconds that a living player may stand still.</summary>
    const int LongestStandstill = 25;

    /// <summary>
    /// Distance after which a player must have fired (about one minute of walking), and died (three minutes) if others can hurt them.
    /// </summary>
    const int FiresWithin = 300, DiesWithin = 800;

    sealed record Player(GameProcess Game, string Name, Stopwatch Clock);

    /// <param name="matches">Number of matches. Each uses the next mode.</param>
    public static void Run(string[] modes, int matches)
    {
        int faults = 0;
        for (int i = 0; i < matches; i++) faults += new Match(modes[i % modes.Length], i + 1).Play();
        Console.WriteLine($"{matches} matches, {faults} faults");
    }

    sealed class Match(string mode, int number)
    {
        readonly Random random = new(number);
        readonly List<Player> players = [];
        readonly List<string> faults = [];
        int joined;

        public int Play()
        {
            using var server = new ServerProcess();
            void Join()
            {
                var game = new GameProcess("--online", "turnover", "--server", $"{server.Address}", "--mode", mode, "--round", "1",
                    "--bots", "8", "--people", $"{Players}", "--seed", $"{number * 100 + joined}", "--line", "5,2,120", "--quit", "100000");
                players.Add(new(game, $"player {++joined}", Stopwatch.StartNew()));
            }
            while (players.Count < Players) Join();
            for (int change = 0; change < Changes; change++)
            {
                Thread.Sleep(Interval * 1000);
                if (players.Count < Players) Join(); else Leave(players[random.Next(Players)], isKilled: change % 4 == 0);
            }
            Thread.Sleep(Interval * 1000);
            var reports = players.ConvertAll(End);
            if (!reports.SelectMany(Rounds).Any()) faults.Add("no round has ended: the match never began, or this computer is too busy");
            Compare(reports);
            CheckPlayers(reports);
            Console.WriteLine($"{mode}, match {number}: {joined} players, {Rounds(reports[0]).Count()} rounds, {faults.Count} faults");
            foreach (string fault in faults) Console.WriteLine($"  {fault}");
            return faults.Count;
        }

        void Leave(Player player, bool isKilled)
        {
            players.Remove(player);
            if (isKilled) player.Game.Kill(); else End(player);
            player.Game.Dispose();
        }

        JsonElement End(Player player)
        {
            double present = player.Clock.Elapsed.TotalSeconds;
            player.Game.End();
            var (code, errors, report) = player.Game.Wait();
            if (code != 0 || errors != "") faults.Add($"{player.Name} ended with {code} after {present:F0} s: {errors.Trim()}");
            var network = report?.GetProperty("network") ?? default;
            if (network.ValueKind != JsonValueKind.Object || !network.TryGetProperty("refused", out var refused))
                faults.Add($"{player.Name} was not in the room any more: {network}");
            else if (refused.GetInt32() > 0) faults.Add($"{player.Name} has rejected {refused} messages");
            return report ?? default;
        }

        static IEnumerable<JsonElement> Rounds(JsonElement report) =>
            report.ValueKind == JsonValueKind.Object ? report.GetProperty("results").EnumerateArray() : [];

        void Compare(List<JsonElement> reports)
        {
            // Players who join late don't know who killed whom before, but everybody knows the counts.
            var results = from report in reports from round in Rounds(report) group Counts(round) by round.GetProperty("number").GetInt32();
            foreach (var round in results)
                if (round.Distinct().Count() > 1) faults.Add($"round {round.Key}: {string.Join("\n    ", round.Distinct())}");
        }

        /// <summary>Checks each player's report from their own device, since only that counts their shots.</summary>
        void CheckPlayers(List<JsonElement> reports)
        {
            var players = from report in reports where report.ValueKind == JsonValueKind.Object
                let all = report.GetProperty("players") where all.ValueKind == JsonValueKind.Array            // it may still be loading
                from player in all.EnumerateArray() group player by player.GetProperty("id").GetInt32();
            foreach (var player in players)
            {
                double Highest(string value) => player.Max(report => report.GetProperty(value).GetDouble());
                string name = $"{player.First().GetProperty("name")} ({player.Key})";
                if (Highest("distance") > FiresWithin && Highest("shots") == 0) faults.Add($"{name} has never fired");
                if (Highest("distance") > DiesWithin && Highest("deaths") == 0) faults.Add($"{name} can't be hurt");
                if (Highest("longestStill") > LongestStandstill) faults.Add($"{name} stood still for {Highest("longestStill"):F0} s");
            }
        }

        static string Counts(JsonElement round) =>
            $"{round.GetProperty("arena")} {round.GetProperty("winner")} {JsonSerializer.Serialize(round.GetProperty("players"))}";
    }
}
