using Game.Match;
using Game.Modes;
using Network;

namespace Benchmarks;

/// <summary>
/// Two minutes of a match of eight on a good, a poor and a terrible line, all three at once. Behind "network" one may name a line and
/// a mode; "all" plays all modes, one after another.
/// </summary>
static class NetworkBench
{
    static readonly (string Name, LineFaults? Faults)[] lines = [("good", null), ("poor", new(5, 2, 120)), ("terrible", new(25, 25, 1000))];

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
