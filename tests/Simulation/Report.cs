using System.Diagnostics;
using System.Globalization;

namespace Simulation;

/// <summary>Plays many scenarios and tells how often each kind of fault occurred.</summary>
sealed class Report
{
    readonly record struct Result(string Name, double DeviceSeconds, IReadOnlyList<Fault> Faults);

    /// <param name="plays">Each with the name by which it can be repeated.</param>
    /// <returns>Whether there was no fault.</returns>
    public static bool Write(IReadOnlyList<(string Name, Scenario Scenario)> plays, int cores, TextWriter to)
    {
        long began = Stopwatch.GetTimestamp();
        var results = new Result[plays.Count];
        Parallel.For(0, plays.Count, new ParallelOptions { MaxDegreeOfParallelism = cores }, i =>
        {
            var run = new SimulationRun(plays[i].Scenario);
            run.Play();
            results[i] = new(plays[i].Name, run.DeviceSeconds, run.Faults);
        });
        var kinds = results.SelectMany(static result => result.Faults.Select(fault => (fault.Name, Play: result.Name)))
            .GroupBy(static fault => fault.Name).OrderByDescending(static kind => kind.Count()).ToList();
        foreach (var kind in kinds) to.WriteLine($"{kind.Key}: {kind.Count()} of {plays.Count}, first {kind.First().Play}");
        double seconds = results.Sum(static result => result.DeviceSeconds), took = Stopwatch.GetElapsedTime(began).TotalSeconds * cores;
        to.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"{plays.Count} plays, {seconds / 3600:0.0} device-hours, {seconds / took:0} device-seconds a second and core"));
        return kinds.Count == 0;
    }
}
