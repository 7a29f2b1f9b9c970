using System.Diagnostics;
using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>The parts of drawing a frame, in their order.</summary>
public enum DrawPart { Shadows, Scene, Sky, Effects, Finish, Interface }

/// <summary>Milliseconds that each part of the last frame took, for the developer's overlay and for benchmarks.</summary>
public sealed class DrawCost(GL gl)
{
    readonly double[] milliseconds = new double[Enum.GetValues<DrawPart>().Length];
    long last;

    /// <summary>
    /// Off, it is this computer's time to send the work. On, each part is waited for, and what the driver does counts as well;
    /// that slows everything down.
    /// </summary>
    public bool WaitsForDriver { get; set; }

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
        if (WaitsForDriver) gl.Finish();
        long now = Stopwatch.GetTimestamp();
        milliseconds[(int)part] += (now - last) * 1000.0 / Stopwatch.Frequency;
        last = now;
    }
}
