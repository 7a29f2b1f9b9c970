using System.Diagnostics;

namespace Simulation;

/// <summary>Finds the smallest scenario with the same fault, by leaving out actions.</summary>
sealed class Shrinker(Scenario scenario, string fault, int cores)
{
    static readonly TimeSpan timeLimit = TimeSpan.FromMinutes(4);

    readonly long began = Stopwatch.GetTimestamp();

    /// <summary>Returns the indices of the required actions, or null if the fault doesn't occur.</summary>
    public int[]? Shrink()
    {
        var first = new SimulationRun(scenario);
        first.Play(fault);
        if (!Has(first)) return null;
        int[] actions = [.. Enumerable.Range(0, first.ActionsPlayed)];
        for (int part = (actions.Length + 1) / 2; part > 0 && Stopwatch.GetElapsedTime(began) < timeLimit;)
            if (WithoutPart(actions, part) is { } shorter) actions = shorter; else part /= 2;
        return actions;
    }

    /// <summary>Leaves out one part of this size. Returns null if the fault needs all of them.</summary>
    int[]? WithoutPart(int[] actions, int part)
    {
        var candidates = Enumerable.Range(0, (actions.Length + part - 1) / part)
            .Select(i => (int[])[.. actions[..(i * part)], .. actions[Math.Min(actions.Length, (i + 1) * part)..]]);
        foreach (var several in candidates.Chunk(cores))
        {
            var found = new bool[several.Length];
            Parallel.For(0, several.Length, i => found[i] = Occurs(several[i]));
            if (Array.IndexOf(found, true) is >= 0 and var index) return several[index];
        }
        return null;
    }

    bool Occurs(int[] actions)
    {
        var run = new SimulationRun(scenario.With(actions));
        run.Play(fault);
        return Has(run);
    }

    bool Has(SimulationRun run) => run.Faults.Exists(found => found.Name == fault);
}
