using System.Diagnostics;

namespace Simulation;

/// <summary>Leaves out acts as long as the same fault still occurs. The result doesn't depend on the machine's speed.</summary>
sealed class Shrinker(Scenario scenario, string fault, int cores)
{
    static readonly TimeSpan longest = TimeSpan.FromMinutes(4);

    readonly long began = Stopwatch.GetTimestamp();

    /// <summary>Indices of the acts that are needed; null when the fault doesn't occur at all.</summary>
    public int[]? Shrink()
    {
        var first = new SimulationRun(scenario);
        first.Play(fault);
        if (!Has(first)) return null;
        int[] acts = [.. Enumerable.Range(0, first.ActsPlayed)];
        for (int part = (acts.Length + 1) / 2; part > 0 && Stopwatch.GetElapsedTime(began) < longest;)
            if (Shorter(acts, part) is { } shorter) acts = shorter; else part /= 2;
        return acts;
    }

    /// <summary>The first shorter list that is enough, without one part of this size.</summary>
    int[]? Shorter(int[] acts, int part)
    {
        var candidates = Enumerable.Range(0, (acts.Length + part - 1) / part)
            .Select(i => (int[])[.. acts[..(i * part)], .. acts[Math.Min(acts.Length, (i + 1) * part)..]]);
        foreach (var several in candidates.Chunk(cores))
        {
            var found = new bool[several.Length];
            Parallel.For(0, several.Length, i => found[i] = Occurs(several[i]));
            if (Array.IndexOf(found, true) is >= 0 and var index) return several[index];
        }
        return null;
    }

    bool Occurs(int[] acts)
    {
        var run = new SimulationRun(scenario.With(acts));
        run.Play(fault);
        return Has(run);
    }

    bool Has(SimulationRun run) => run.Faults.Exists(found => found.Name == fault);
}
