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

    sealed record Seat(GameProcess Copy, string Name, Stopwatch Present);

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
        readonly List<Seat> seats = [];
        readonly List<string> faults = [];
        int joined;

        public int Play()
        {
            using var server = new ServerProcess();
            void Join()
            {
                var copy = new GameProcess("--online", "turnover", "--server", $"{server.Address}", "--mode", mode, "--round", "1",
                    "--bots", "8", "--people", $"{Players}", "--seed", $"{number * 100 + joined}", "--line", "5,2,120", "--quit", "100000");
                seats.Add(new(copy, $"player {++joined}", Stopwatch.StartNew()));
            }
            while (seats.Count < Players) Join();
            for (int change = 0; change < Changes; change++)
            {
                Thread.Sleep(Interval * 1000);
                if (seats.Count < Players) Join(); else Leave(seats[random.Next(Players)], isKilled: change % 4 == 0);
            }
            Thread.Sleep(Interval * 1000);
            var reports = seats.ConvertAll(End);
            if (!reports.SelectMany(Rounds).Any()) faults.Add("no round has ended: the match never began, or this computer is too busy");
            Compare(reports);
            Examine(reports);
            Console.WriteLine($"{mode}, match {number}: {joined} players, {Rounds(reports[0]).Count()} rounds, {faults.Count} faults");
            foreach (string fault in faults) Console.WriteLine($"  {fault}");
            return faults.Count;
        }

        void Leave(Seat seat, bool isKilled)
        {
            seats.Remove(seat);
            if (isKilled) seat.Copy.Kill(); else End(seat);
            seat.Copy.Dispose();
        }

        JsonElement End(Seat seat)
        {
            double present = seat.Present.Elapsed.TotalSeconds;
            seat.Copy.End();
            var (code, said, report) = seat.Copy.Wait();
            if (code != 0 || said != "") faults.Add($"{seat.Name} ended with {code} after {present:F0} s: {said.Trim()}");
            var network = report?.GetProperty("network") ?? default;
            if (network.ValueKind != JsonValueKind.Object || !network.TryGetProperty("refused", out var refused))
                faults.Add($"{seat.Name} was not in the room any more: {network}");
            else if (refused.GetInt32() > 0) faults.Add($"{seat.Name} has rejected {refused} messages");
            return report ?? default;
        }

        static IEnumerable<JsonElement> Rounds(JsonElement report) =>
            report.ValueKind == JsonValueKind.Object ? report.GetProperty("results").EnumerateArray() : [];

        void Compare(List<JsonElement> reports)
        {
            // Players who join late don't know who killed whom before, but everybody knows the counts.
            var told = from report in reports from round in Rounds(report) group Counts(round) by round.GetProperty("number").GetInt32();
            foreach (var round in told)
                if (round.Distinct().Count() > 1) faults.Add($"round {round.Key}: {string.Join("\n    ", round.Distinct())}");
        }

        /// <summary>Checks each player's report from their own device, since only that counts their shots.</summary>
        void Examine(List<JsonElement> reports)
        {
            var players = from report in reports where report.ValueKind == JsonValueKind.Object
                let all = report.GetProperty("players") where all.ValueKind == JsonValueKind.Array            // it may still be loading
                from player in all.EnumerateArray() group player by player.GetProperty("id").GetInt32();
            foreach (var player in players)
            {
                double Most(string fact) => player.Max(told => told.GetProperty(fact).GetDouble());
                string name = $"{player.First().GetProperty("name")} ({player.Key})";
                if (Most("distance") > FiresWithin && Most("shots") == 0) faults.Add($"{name} has never fired");
                if (Most("distance") > DiesWithin && Most("deaths") == 0) faults.Add($"{name} can't be hurt");
                if (Most("longestStill") > LongestStandstill) faults.Add($"{name} stood still for {Most("longestStill"):F0} s");
            }
        }

        static string Counts(JsonElement round) =>
            $"{round.GetProperty("arena")} {round.GetProperty("winner")} {JsonSerializer.Serialize(round.GetProperty("players"))}";
    }
}
