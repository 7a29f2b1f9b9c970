using System.Diagnostics;

namespace Benchmarks;

/// <summary>Collects how long one thing takes, time after time, and what it allocates.</summary>
sealed class Timing(string name)
{
    readonly List<double> milliseconds = new(100_000);
    long bytes;

    public void Time(Action what)
    {
        long allocated = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
        what();
        milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        bytes += GC.GetAllocatedBytesForCurrentThread() - allocated;
    }

    /// <summary>Forgets what came while everything was still warming up.</summary>
    public void Clear()
    {
        milliseconds.Clear();
        bytes = 0;
    }

    public void Print()
    {
        milliseconds.Sort();
        double most = milliseconds[milliseconds.Count * 99 / 100], allocated = (double)bytes / milliseconds.Count;
        Console.WriteLine($"{name,-46} {milliseconds.Average(),8:F3} ms, 99 of 100 under {most,7:F3} ms, {allocated,6:F0} bytes");
    }
}
