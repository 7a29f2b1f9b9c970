/*
 * Steps a seeded bot match through ten seconds of game time, then times 4000 paints of its
 * canvases with no step in between.
 */
using System.Numerics;
using Engine.Interface;

namespace Benchmarks;

/// <summary>Measures layout and drawing commands of the match interface.</summary>
static class InterfaceBench
{
    public static void Run()
    {
        var world = Matches.Begin(seed: 1);
        for (int i = 0; i < 600; i++) world.Step(1 / 60f);
        var list = new DrawList();
        var paint = new Timing("painting all canvases of a match");
        using var visit = world.Enter();
        for (int i = 0; i < 4000; i++)
        {
            // Drops the first 1000 paints as warm-up, leaving 3000 to print.
            if (i == 1000) paint.Clear();
            paint.Time(() => { foreach (var canvas in world.Interface.Canvases) canvas.Paint(list, new Vector2(1280, 720)); });
        }
        paint.Print();
    }
}
