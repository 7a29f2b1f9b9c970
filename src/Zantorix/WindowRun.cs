/*
 * Runs a session in a desktop window, from opening it to saving where it was. The public Play
 * starts the session's preparation in the background and calls the private one, which builds the
 * window and renderer meanwhile and then waits for the preparation. From then on RunFrame advances
 * and draws the game, called by the loop and by the window's own FrameRequested. Its clock, last
 * and warmUp are locals of Play that all its calls share. Sessions on the game clock leave the
 * player's saved window settings alone.
 */
using System.Diagnostics;
using Engine.Desktop;
using Engine.Desktop.Input;
using Engine.Desktop.Interface;
using Engine.Desktop.Rendering;
using Engine.Desktop.Sound;
using Game;
using Game.Core;
using Game.Core.Saved;
using Game.Services;

namespace Zantorix;

/// <summary>Runs the game in a window.</summary>
static class WindowRun
{
    /// <summary>
    /// Seconds per frame on the game clock. With options.Live it is the shortest time between
    /// frames instead, and the measured time is used.
    /// </summary>
    const float GameClockFrame = 1 / 30f;

    /// <summary>Milliseconds between two frames while the window is minimised. Online matches go on, but nothing is drawn.</summary>
    const int MinimizedFrame = 15;

    /// <summary>
    /// Opens the window on this thread, which the operating system requires, and loads the game in the background at the same time.
    /// </summary>
    public static void Play(Session session)
    {
        var preparing = Task.Run(session.Prepare);
        // WaitAny doesn't throw when the task has failed, so an exception from the window code
        // isn't replaced by one from the preparation.
        try { Play(session, preparing); }
        finally { Task.WaitAny(preparing); }                      // nothing else may use the session when it is closed
    }

    static void Play(Session session, Task preparing)
    {
        var (options, world) = (session.Options, session.World);
        // Stays hidden until Show below, when the saved place and size have been applied.
        using var window = new DesktopWindow("Zantorix", options.Size ?? (session.UsesGameClock ? (1280, 720) : null), isHidden: true);
        using (var icon = typeof(WindowRun).Assembly.GetManifestResourceStream("icon")!) window.SetIcon(icon);
        var level = options.Quality ?? (session.UsesGameClock ? QualityLevel.Low : null);
        var renderer = new Renderer(window, world, level) { Interface = new InterfacePass(window.Gl) };
        // Rethrows a failed preparation as its own exception, not as an AggregateException.
        preparing.GetAwaiter().GetResult();
        using var sound = session.PlaysSound ? new SoundDevice(world) : null;
        var input = new InputDevices(window, world) { IgnoresFocus = session.UsesGameClock };
        if (session.UsesGameClock) window.VerticalSync = false;
        using (world.Enter())
        {
            if (!session.UsesGameClock) RestoreWindow(window, DataManager.Instance!.Device, options.Size is not null);
            Browser.System = DesktopWindow.Open;
            Clipboard.System = DesktopWindow.Copy;
            Locale.System = new(DesktopWindow.Locale.Language, DesktopWindow.Locale.Country);
        }
        window.Show();
        DeveloperOverlay.AddTo(world, renderer, session.Report, options.Overlay);
        using var endOfRun = new CancellationTokenSource();
        Thread? warmUp = null;
        var clock = Stopwatch.StartNew();
        double last = 0;
        // Both callers of RunFrame share last, so time spent in a requested frame isn't counted
        // again by the next one in the loop.
        window.FrameRequested += RunFrame;
        while (!window.Closed && !session.IsOver)
        {
            window.PumpEvents();
            RunFrame();
        }
        // Counterpart of RestoreWindow. A size given in the options isn't saved as the player's
        // own, and a full-screen or maximised window leaves the stored normal size as it was.
        if (!session.UsesGameClock && !window.IsMinimized && options.Size is null) using (world.Enter())
        {
            var device = DataManager.Instance!.Device;
            (device.DisplayX, device.DisplayY) = window.DisplayCorner;
            if (!window.FullScreen) device.WindowIsMaximized = window.IsMaximized;
            if (!window.FullScreen && !window.IsMaximized) (device.WindowWidth, device.WindowHeight) = window.Size;
        }
        // Cancel comes before Join, so the thread has been told to stop when the wait begins. Join
        // comes before the token source, sound and window are disposed at the end of this method.
        endOfRun.Cancel();
        warmUp?.Join();

        void RunFrame()
        {
            double now = clock.Elapsed.TotalSeconds;
            // With last = 2 and now = 2.01, the wait is 2 + .033 - 2.01, about .023 seconds. A
            // late frame gives a negative number and doesn't sleep.
            if (session.UsesGameClock && options.Live && last + GameClockFrame - now is > 0 and var wait)
            {
                Thread.Sleep(TimeSpan.FromSeconds(wait));
                now = clock.Elapsed.TotalSeconds;
            }
            float frame = session.UsesGameClock && !options.Live ? GameClockFrame : (float)(now - last);
            last = now;
            session.BeforeFrame();
            session.Report.Step(frame);
            input.Update();
            world.Sound.MusicMuted = window.IsMinimized;
            sound?.Update();
            // The step above has already run, so skipping a drawing doesn't slow the game.
            if (session.UsesGameClock && !session.ShouldDraw) return;
            if (!session.UsesGameClock && window.IsMinimized)
            {
                Thread.Sleep(MinimizedFrame);                     // vertical sync doesn't wait for invisible windows
                return;
            }
            renderer.Draw();
            session.Report.AddDrawnFrame(renderer.DrawCalls, renderer.Timings.Total);
            while (session.NextScreenshot() is { } file) renderer.SaveScreenshot(file);
            renderer.SaveRequestedScreenshots();
            window.Swap();
            // IsFirstSceneFrame stands first because it also records times and starts the
            // background loading, which game clock sessions need too.
            if (IsFirstSceneFrame(session, world) && !session.UsesGameClock) warmUp = MenuWarmUp.Start(endOfRun.Token);
        }
    }

    /// <summary>Restores the display and size of the window and full screen, and applies changes of that setting.</summary>
    static void RestoreWindow(DesktopWindow window, DeviceData device, bool hasSize)
    {
        // Without a stored display the window stays where it opened, and a stored width of 0 keeps
        // its present size.
        if (!hasSize && device is { DisplayX: { } x, DisplayY: { } y })
            window.Place((x, y), device.WindowWidth > 0 ? (device.WindowWidth, device.WindowHeight) : window.Size);
        if (!hasSize && device.WindowIsMaximized) window.Maximize();
        var setting = device.GameSettings.FullScreen;
        window.FullScreen = setting;
        setting.Changed += () => window.FullScreen = setting;
        window.FullScreenKeyPressed += () => setting.Current = !setting;
        window.FullScreenChanged += () => setting.Current = window.FullScreen;
    }

    /// <summary>
    /// Starts the remaining loading after the first frame. Returns true when a scene has been drawn for the first time.
    /// </summary>
    static bool IsFirstSceneFrame(Session session, Engine.World world)
    {
        // Zero means that no frame has been drawn yet, so the loading starts once.
        if (session.Report.FirstFrameAt == 0)
        {
            session.Report.FirstFrameAt = SecondsSinceStart;
            session.Report.FirstFrameCpu = Environment.CpuUsage.TotalTime.TotalSeconds;
            session.LoadInBackground();
        }
        if (session.Report.FirstSceneAt > 0 || !world.Drawing.IsSceneReady) return false;
        session.Report.FirstSceneAt = SecondsSinceStart;
        return true;
    }

    /// <summary>Seconds since the process was started.</summary>
    static double SecondsSinceStart => (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalSeconds;
}
