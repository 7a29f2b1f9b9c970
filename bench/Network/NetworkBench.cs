using Game.Modes;
using Network;

namespace Benchmarks;

/// <summary>
/// Plays a match of eight for two minutes over a good, a poor and a terrible connection, all at once. A connection and a mode after
/// "network" select one; "all" plays all modes.
/// </summary>
static class NetworkBench
{
    static readonly (string Name, NetworkConditions? Conditions)[] connections =
        [("good", null), ("poor", new(5, 2, 120)), ("terrible", new(25, 25, 1000))];

    public static void Run()
    {
        string[] arguments = Environment.GetCommandLineArgs();
        var chosen = Array.FindAll(connections, c => arguments.Contains(c.Name));
        if (chosen.Length == 0) chosen = connections;
        var modes = GameMode.All.Select(static m => m.Id).Where(m => arguments.Contains("all") || arguments.Contains(m)).ToList();
        foreach (var mode in modes is [] ? ["DeathMatch"] : modes)
        {
            var matches = Array.ConvertAll(chosen, connection => new OnlineMatch(mode, connection.Conditions));
            var threads = Array.ConvertAll(matches, static match => new Thread(match.Play));
            foreach (var thread in threads) thread.Start();
            foreach (var thread in threads) thread.Join();
            foreach (var match in matches) match.Print();
        }
    }
}
