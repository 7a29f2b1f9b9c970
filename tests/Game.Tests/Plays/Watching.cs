using System.Diagnostics;
using System.Numerics;
using Engine;
using Engine.Desktop;
using Engine.Desktop.Interface;
using Engine.Desktop.Rendering;

namespace Tests;

/// <summary>Shows a playing test in a window.</summary>
sealed class Watching : IDisposable
{
    readonly World world;
    readonly DesktopWindow window = new("A test plays", 1280, 720);
    readonly Renderer renderer;
    readonly Stopwatch clock = Stopwatch.StartNew();

    public Watching(World world)
    {
        this.world = world;
        renderer = new Renderer(window) { Interface = new InterfacePass(window.Gl) };
        world.Drawing.WindowSize = new Vector2(window.Width, window.Height);
    }

    /// <summary>Draws when the game is ahead of the clock, and waits for it; else it goes on and catches up.</summary>
    public void Show()
    {
        if (world.Time < clock.Elapsed.TotalSeconds) return;
        window.PumpEvents();
        renderer.Draw(world);
        window.Swap();
        Thread.Sleep(Math.Max(0, (int)((world.Time - clock.Elapsed.TotalSeconds) * 1000)));
    }

    public void Dispose() => window.Dispose();
}
