using System.Diagnostics;

namespace Engine.Desktop.Rendering;

/// <summary>The parts of drawing a frame, in their order.</summary>
public enum DrawPart { Shadows, Scene, Sky, Effects, Finish, Interface }

/// <summary>
/// Milliseconds that it took this computer to send each part of the last frame, for the developer's overlay and for benchmarks. What
/// the driver does with it later is not in them.
/// </summary>
public sealed class DrawCost
{
    readonly double[] milliseconds = new double[Enum.GetValues<DrawPart>().Length];
    long last;

    public double this[DrawPart part] => milliseconds[(int)part];

    public double Sum
    {
        get
        {
            double sum = 0;
            foreach (double m in milliseconds) sum += m;
            return sum;
        }
    }

    internal void Begin()
    {
        Array.Clear(milliseconds);
        last = Stopwatch.GetTimestamp();
    }

    /// <summary>The time since the call before belongs to this part.</summary>
    internal void Done(DrawPart part)
    {
        long now = Stopwatch.GetTimestamp();
        milliseconds[(int)part] += (now - last) * 1000.0 / Stopwatch.Frequency;
        last = now;
    }
}
