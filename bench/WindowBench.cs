using Engine.Desktop;
using Engine.Desktop.Interface;
using Engine.Desktop.Rendering;
using Zantorix;

namespace Benchmarks;

/// <summary>
/// Measures a frame in the window: the match and all commands sent to the driver. Without a graphics card, run it with GALLIUM_NOOP=1, so
/// that the driver doesn't emulate one, and without a screen with SDL_VIDEO_DRIVER=offscreen.
/// </summary>
static class WindowBench
{
    public static void Run()
    {
        using var window = new DesktopWindow("Zantorix", (1280, 720)) { VerticalSync = false };
        var memory = new RoundMemory();
        var world = Matches.Begin(seed: 1);
        var renderer = new Renderer(window, world, QualityLevel.Medium) { Interface = new InterfacePass(window.Gl) };
        Play(900);

        var frame = new Timing("a frame in the window");
        int before = GC.CollectionCount(0);
        for (int i = 0; i < 60 * 60; i++) frame.Time(Step);
        frame.Print();
        Console.WriteLine($"{GC.CollectionCount(0) - before} collections in a minute of play");

        void Play(int frames) { for (int i = 0; i < frames; i++) Step(); }

        void Step()
        {
            memory.Update(world);
            world.Step(1 / 60f);
            renderer.Draw();
            window.Swap();
        }
    }
}
