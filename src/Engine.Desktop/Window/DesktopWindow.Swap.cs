using System.Diagnostics;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Engine.Desktop;

/// <summary>Shows finished frames. With vertical sync, drivers would accept up to three in advance, and the picture would lag.</summary>
public sealed partial class DesktopWindow
{
    const ulong PollInterval = 500_000;                           // in nanoseconds; waiting in the driver can keep a processor core busy
    const int MostPolls = 200;

    readonly FramePacing pacing = new();
    nint lastFrame;

    /// <summary>Enables vertical sync. Off for benchmarks.</summary>
    public bool VerticalSync
    {
        get;
        set
        {
            field = value;
            SDL_GL_SetSwapInterval(value ? 1 : 0);
        }
    }

    /// <summary>Shows the frame and waits for the graphics card.</summary>
    public unsafe void Swap()
    {
        long start = Stopwatch.GetTimestamp();
        SDL_GL_SwapWindow(window);
        if (IsSoftware || !VerticalSync) return;
        nint frame = Gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
        WaitFor(pacing.MayLag ? lastFrame : frame);
        if (lastFrame != 0) Gl.DeleteSync(lastFrame);
        lastFrame = frame;
        pacing.Measure(Stopwatch.GetElapsedTime(start).TotalSeconds * RefreshRate);
    }

    void WaitFor(nint frame)
    {
        for (int i = 0; i < MostPolls && Gl.ClientWaitSync(frame, SyncObjectMask.Bit, 0) == GLEnum.TimeoutExpired; i++)
            SDL_DelayNS(PollInterval);
    }
}
