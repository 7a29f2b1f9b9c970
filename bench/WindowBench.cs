using Engine.Desktop;
using Engine.Desktop.Interface;
using Engine.Desktop.Rendering;
using Silk.NET.OpenGL;

namespace Benchmarks;

/// <summary>
/// What a frame in the window costs this computer: the match and all that is sent to the driver, which then fills no pixels, as
/// if a graphics card did it. Without a screen, set SDL_VIDEO_DRIVER=offscreen.
/// </summary>
static class WindowBench
{
    public static void Run()
    {
        using var window = new DesktopWindow("Zantorix", 1280, 720) { WaitsForScreen = false };
        var renderer = new Renderer(window, QualityLevel.Medium) { Interface = new InterfacePass(window.Gl) };
        var world = Matches.Begin(seed: 1);
        world.Drawing.WindowSize = new(window.Width, window.Height);
        Play(400);
        Play(100);

        var frame = new Timing("a frame in the window, filling no pixels");
        int before = GC.CollectionCount(0);
        for (int i = 0; i < 60 * 60; i++) frame.Time(Step);
        frame.Print();
        Console.WriteLine($"{GC.CollectionCount(0) - before} collections in a minute of play");

        void Play(int frames) { for (int i = 0; i < frames; i++) Step(); }

        void Step()
        {
            world.Step(1 / 60f);
            renderer.Draw(world);
            window.Swap();
        }
    }
}
