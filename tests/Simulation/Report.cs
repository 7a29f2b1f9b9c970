using System.Diagnostics;
using System.Globalization;

namespace Simulation;

/// <summary>A scenario and the name by which it can be repeated.</summary>
readonly record struct Play(string Name, Scenario Scenario);

/// <summary>Plays many scenarios and prints how often each kind of fault occurred.</summary>
static class Report
{
    const int MinPlaysForSituations = 30;

    /// <summary>Result of a run, without its worlds, which need much memory.</summary>
    sealed record Outcome(List<Fault> Faults, HashSet<string> Situations, ulong Fingerprint, double DeviceSeconds);

    /// <returns>True if there was no fault.</returns>
    public static bool Write(IReadOnlyList<Play> plays, int cores)
    {
        long began = Stopwatch.GetTimestamp();
        var runs = new Outcome[plays.Count + 1];
        Parallel.For(0, runs.Length, new ParallelOptions { MaxDegreeOfParallelism = cores }, i =>
        {
            var run = new SimulationRun(plays[i % plays.Count].Scenario);        // repeats the first scenario at the end
            run.Play();
            runs[i] = new(run.Faults, run.Situations, run.Fingerprint, run.DeviceSeconds);
        });
        if (runs[0].Fingerprint != runs[^1].Fingerprint) runs[0].Faults.Add(new("The same scenario was played differently", 0, ""));
        double coreSeconds = Stopwatch.GetElapsedTime(began).TotalSeconds * cores;
        var kinds = plays.Zip(runs).SelectMany(static played => played.Second.Faults.Select(fault => (fault.Name, Play: played.First.Name)))
            .GroupBy(static fault => fault.Name).OrderByDescending(static kind => kind.Count()).ToList();
        foreach (var kind in kinds) Console.WriteLine($"{kind.Key}: {kind.Count()} of {plays.Count}, first {kind.First().Play}");
        double seconds = runs.Sum(static run => run.DeviceSeconds);
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"{plays.Count} plays, {seconds / 3600:0.0} device-hours, {seconds / coreSeconds:0} device-seconds a second and core"));
        if (plays.Count >= MinPlaysForSituations) PrintMissingSituations(runs);
        return kinds.Count == 0;
    }

    static void PrintMissingSituations(Outcome[] runs)
    {
        foreach (var (name, _) in Situations.All)
            if (!Array.Exists(runs, run => run.Situations.Contains(name))) Console.Error.WriteLine($"It never happened: {name}.");
    }
}
