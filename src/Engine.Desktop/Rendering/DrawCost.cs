using System.Diagnostics;

namespace Engine.Desktop.Rendering;

/// <summary>Render passes of a frame, in order.</summary>
public enum DrawPart { Shadows, Scene, Sky, Effects, Finish, Interface }

/// <summary>
/// CPU time for submitting each pass of the last frame, in milliseconds, for the developer overlay and benchmarks. Later work of the
/// driver isn't included.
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

    /// <summary>Adds the time since the previous call to this pass.</summary>
    internal void Done(DrawPart part)
    {
        long now = Stopwatch.GetTimestamp();
        milliseconds[(int)part] += (now - last) * 1000.0 / Stopwatch.Frequency;
        last = now;
    }
}
