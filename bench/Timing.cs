using System.Diagnostics;

namespace Benchmarks;

/// <summary>Measures the duration and allocations of a repeated operation.</summary>
sealed class Timing(string name)
{
    readonly Spread milliseconds = new();
    long bytes, times;

    public double Mean => milliseconds.Mean;
    public double Bytes => (double)bytes / Math.Max(1, times);

    public void Time(Action operation)
    {
        long allocated = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
        operation();
        milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        bytes += GC.GetAllocatedBytesForCurrentThread() - allocated;
        times++;
    }

    /// <summary>Discards the measurements taken during warm-up.</summary>
    public void Clear()
    {
        milliseconds.Clear();
        bytes = times = 0;
    }

    public void Print() =>
        Console.WriteLine($"{name,-46} {Mean,8:F3} ms, 99 of 100 under {milliseconds.Below(99),7:F3} ms, {Bytes,6:F0} bytes");
}
