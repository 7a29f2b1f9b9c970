using System.Diagnostics;

namespace Engine;

public enum FramePart { Input, Physics, Steps, Poses, LateSteps, Interface }

/// <summary>Time spent in each part of a frame, averaged over recent frames.</summary>
public sealed class FrameProfiler
{
    const double Newest = .06;

    readonly double[] milliseconds = new double[Enum.GetValues<FramePart>().Length];
    long last;

    public double this[FramePart part] => milliseconds[(int)part];

    internal void Begin() => last = Stopwatch.GetTimestamp();

    internal void End(FramePart part)
    {
        long now = Stopwatch.GetTimestamp();
        milliseconds[(int)part] += ((now - last) * 1000.0 / Stopwatch.Frequency - milliseconds[(int)part]) * Newest;
        last = now;
    }
}
