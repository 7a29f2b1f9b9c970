using Game.Modes;
using Network;

namespace Benchmarks;

/// <summary>
/// Plays a match of eight for two minutes over a good, a poor and a terrible connection, all at once. A connection and a mode after
/// "network" select one; "all" plays all modes.
/// </summary>
static class NetworkBench
{
    static readonly (string Name, NetworkConditions? Faults)[] lines =
        [("good", null), ("poor", new(5, 2, 120)), ("terrible", new(25, 25, 1000))];

    public static void Run()
    {
        string[] asked = Environment.GetCommandLineArgs();
        var chosen = lines.Where(l => asked.Contains(l.Name)).DefaultIfEmpty().First() is { Name: not null } one ? [one] : lines;
        var modes = GameMode.All.Select(static m => m.Id).Where(m => asked.Contains("all") || asked.Contains(m)).ToList();
        foreach (var mode in modes is [] ? ["DeathMatch"] : modes)
        {
            var matches = Array.ConvertAll(chosen, line => new OnlineMatch(mode, line.Faults));
            var threads = Array.ConvertAll(matches, static match => new Thread(match.Play));
            foreach (var thread in threads) thread.Start();
            foreach (var thread in threads) thread.Join();
            foreach (var match in matches) match.Print();
        }
    }
}
