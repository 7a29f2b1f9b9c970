/*
 * Times single steps of a bot match that has no renderer, first with the bots playing and then, in
 * the same world, with their brains disabled and their input reset.
 */
using Game.Match;

namespace Benchmarks;

/// <summary>Measures a frame of a match with eight players, without drawing.</summary>
static class MatchBench
{
    public static void Run()
    {
        var world = Matches.Begin(seed: 1);
        world.Drawing.HasRenderer = false;
        for (int i = 0; i < 900; i++) world.Step(1 / 60f);
        var frame = new Timing("a frame of a match of eight, 60 a second");
        // Read after the 900 warm-up steps; the 60 * 60 timed steps of 1/60 s make the minute that
        // is printed.
        int before = GC.CollectionCount(0);
        for (int i = 0; i < 60 * 60; i++) frame.Time(() => world.Step(1 / 60f));
        frame.Print();
        Console.WriteLine($"{GC.CollectionCount(0) - before} collections in a minute of play");

        using (world.Enter())
            foreach (var player in GameManager.Instance!.Players)
            {
                player.Find<Game.Bots.BotBrain>()!.Enabled = false;
                player.PlayerController.Input = default;
            }
        // Ten seconds to settle, outside the timing.
        for (int i = 0; i < 600; i++) world.Step(1 / 60f);
        var steady = new Timing("the same with all of them standing");
        for (int i = 0; i < 3000; i++) steady.Time(() => world.Step(1 / 60f));
        steady.Print();
    }
}
