/*
 * Times the warm-up of the menu pages, then opens the pages one after another in a single world
 * that shows the menu scene. Each page gets one figure for its first opening and two for the
 * frames that follow, stepping and painting.
 */
using System.Numerics;
using Engine;
using Engine.Interface;
using Game;
using Game.Menu;

namespace Benchmarks;

/// <summary>Measures each menu page when it is first opened, and in each frame afterwards.</summary>
static class MenuBench
{
    static readonly string[] pages = ["HomePage", "NewsPage", "MatchSetupPage", "MissionsPage", "ArmouryPage", "FighterPage",
        "GiftsPage", "ExchangePage",
        "CareerPage", "SettingsPanel", "FriendsPanel"];

    public static void Run()
    {
        var warm = new Timing("opening all pages on another thread");
        warm.Time(static () => MenuWarmUp.OpenAll());
        warm.Print();
        var world = new World { Random = new Random(1) };
        using var visit = world.Enter();
        GameRoot.Build(world);
        world.LoadScene(MenuScene.Name);
        for (int i = 0; i < 120; i++) world.Step(1 / 60f);
        var list = new DrawList();
        var menu = MainMenuManager.Instance!;
        foreach (string page in pages)
        {
            Timing opening = new($"opening {page} for the first time"), frame = new($"{page} in a frame: painting"),
                steps = new($"{page} in a frame: all of the game");
            // Includes one step and one paint, so that work a page puts off until its first frame
            // counts as opening.
            opening.Time(() =>
            {
                menu.Open(page);
                world.Step(1 / 60f);
                Paint();
            });
            opening.Print();
            for (int i = 0; i < 600; i++)
            {
                // Clears both timings together, so each covers the last 400 of the 600 frames.
                if (i == 200) { frame.Clear(); steps.Clear(); }
                // Painting is timed separately below and isn't part of this figure.
                steps.Time(() => world.Step(1 / 60f));
                frame.Time(Paint);
            }
            frame.Print();
            steps.Print();
        }

        void Paint() { foreach (var canvas in world.Interface.Canvases) canvas.Paint(list, new Vector2(1280, 720)); }
    }
}
