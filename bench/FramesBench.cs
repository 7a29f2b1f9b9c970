using System.Runtime.InteropServices;
using Engine;
using Engine.Desktop;
using Engine.Desktop.Interface;
using Engine.Desktop.Rendering;
using Game.Control.Cameras;
using Game.Modes;
using Game.Weapons;

namespace Benchmarks;

/// <summary>
/// The CPU time of a frame at Low quality for each arena and view, and of each pass on all threads, with a driver that draws on the CPU.
/// Set LP_NUM_THREADS=4, and without a screen SDL_VIDEO_DRIVER=offscreen. With FRAMES_FOLDER set, each measured moment is saved there as a
/// picture, so that two versions can be compared. FRAMES_QUALITY chooses another level, FRAMES_ARENA a single arena.
/// </summary>
static partial class FramesBench
{
    const int Threads = 4, Moments = 4, Repeats = 6;

    public static void Run()
    {
        string? quality = Environment.GetEnvironmentVariable("FRAMES_QUALITY");
        string? folder = Environment.GetEnvironmentVariable("FRAMES_FOLDER");
        var level = quality is null ? QualityLevel.Low : Enum.Parse<QualityLevel>(quality);
        if (folder is not null) Directory.CreateDirectory(folder);
        using var window = new DesktopWindow("Zantorix", (1280, 720)) { VerticalSync = false };
        Console.WriteLine($"{"",-30} {"main",6} {"all",6} {"frame",6} {"triangles",10} {string.Join(' ',
            Enum.GetNames<RenderStage>().Select(p => $"{p,9}"))}   (ms, medians; frame: on {Threads} cores)");
        foreach (string arena in ArenaPlan.Names)
        {
            if (Environment.GetEnvironmentVariable("FRAMES_ARENA") is { } only && !arena.Contains(only)) continue;
            var world = Matches.Begin(seed: 1, arena: arena);
            var renderer = new Renderer(window, world, level) { Interface = new InterfacePass(window.Gl) };
            Play(world, 240);
            Draw(renderer);                                       // draws the minimap once
            Play(world, 2);
            foreach (var view in Enum.GetValues<CameraMode>()) Measure(world, renderer, view, $"{arena} {view}");
        }

        void Measure(World world, Renderer renderer, CameraMode view, string name)
        {
            Spread main = new(), all = new();
            var parts = Array.ConvertAll(Enum.GetValues<RenderStage>(), _ => new Spread());
            for (int moment = 0; moment < Moments; moment++)
            {
                using (world.Enter())
                    if (CameraManager.Instance is { } cameras && cameras.CameraMode != view) cameras.SetCameraMode(view);
                Play(world, 40);
                Draw(renderer);                                   // uploads and compiles what is new
                Draw(renderer);
                if (folder is not null) renderer.SaveScreenshot(Path.Combine(folder, $"{name} {moment}.png".Replace(' ', '-')));
                for (int i = 0; i < Repeats; i++)
                {
                    var (before, own) = (Environment.CpuUsage.TotalTime, ThreadTime());
                    Draw(renderer);
                    main.Add(ThreadTime() - own);
                    all.Add((Environment.CpuUsage.TotalTime - before).TotalMilliseconds);
                }
                var clock = renderer.Timings.Clock;
                renderer.Timings.Clock = () =>
                {
                    window.Gl.Finish();
                    return Environment.CpuUsage.TotalTime.TotalMilliseconds;
                };
                for (int i = 0; i < Repeats; i++)
                {
                    Draw(renderer);
                    for (int p = 0; p < parts.Length; p++) parts[p].Add(renderer.Timings[(RenderStage)p]);
                }
                renderer.Timings.Clock = clock;
            }
            double m = main.Below(50), a = all.Below(50);
            Console.WriteLine($"{name,-30} {m,6:F1} {a,6:F1} {m + (a - m) / Threads,6:F1} {renderer.Triangles,10} {string.Join(' ',
                parts.Select(p => $"{p.Below(50),9:F1}"))}");
        }

        void Draw(Renderer renderer)
        {
            renderer.Draw();
            window.Gl.Finish();
        }

        static void Play(World world, int frames) { for (int i = 0; i < frames; i++) world.Step(1 / 30f); }
    }

    /// <summary>Milliseconds that this thread has computed.</summary>
    static double ThreadTime()
    {
        const int threadClock = 3;
        Span<long> time = stackalloc long[2];
        _ = ReadClock(threadClock, ref time[0]);
        return time[0] * 1e3 + time[1] / 1e6;
    }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int ReadClock(int clock, ref long time);
}
