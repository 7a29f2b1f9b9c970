using System.Diagnostics;
using Engine;
using Engine.Desktop;
using Engine.Desktop.Interface;
using Engine.Desktop.Rendering;

namespace Tests;

/// <summary>
/// Shows a playing test in a window: at the speed of a game, or in a hurry, with a picture now and then. A process can show one test;
/// what is drawn belongs to its window.
/// </summary>
sealed class Watching : IDisposable
{
    const int BetweenPictures = 15;

    World world;
    readonly bool hurries;
    readonly DesktopWindow window = new("A test plays", 1280, 720);
    Renderer renderer;
    readonly Stopwatch clock = Stopwatch.StartNew();

    public Watching(World world, bool hurries)
    {
        (this.world, this.hurries) = (world, hurries);
        renderer = RendererFor(world);
    }

    Renderer RendererFor(World shown) => new(window, shown) { Interface = new InterfacePass(window.Gl) };

    /// <summary>Shows another world from now on.</summary>
    public void TurnTo(World other) => (world, renderer) = (other, RendererFor(other));

    /// <summary>Draws when the game is ahead of the clock, and waits for it; else it goes on and catches up.</summary>
    public void Show()
    {
        if (hurries ? world.FrameNumber % BetweenPictures != 0 : world.Time < clock.Elapsed.TotalSeconds) return;
        window.PumpEvents();
        renderer.Draw();
        window.Swap();
        if (!hurries) Thread.Sleep(Math.Max(0, (int)((world.Time - clock.Elapsed.TotalSeconds) * 1000)));
    }

    public void Dispose() => window.Dispose();
}
