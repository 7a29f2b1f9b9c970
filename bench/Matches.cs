/*
 * Builds a seeded world, applies the match settings and loads an arena, but doesn't step it;
 * callers do that, and enter the world again themselves, since the visit ends when Begin returns.
 */
using Engine;
using Game;
using Game.Core;
using Game.Modes;
using Game.Online;

namespace Benchmarks;

/// <summary>Starts matches in which bots control all players.</summary>
static class Matches
{
    public static World Begin(int seed, string mode = "DeathMatch", int roundSeconds = 600, string arena = "RuinKorrid",
        Action? prepare = null, int bots = MatchLimits.MaxBots)
    {
        var world = new World { Random = new Random(seed) };
        world.Log.Sink = (level, text) => { if (level == "error") Console.WriteLine(text); };
        using var visit = world.Enter();
        GameRoot.Build(world);
        MatchSettings.Current.Mode = GameMode.Of(mode)!;
        PlayerSpawner.IsLocalPlayerAutomated = true;
        // Runs once the game is built but before the arena loads. Bot count and round length set
        // here are overwritten by Load.
        prepare?.Invoke();
        Load(world, roundSeconds, arena, bots);
        return world;
    }

    public static void Load(World world, int roundSeconds, string arena = "RuinKorrid", int bots = MatchLimits.MaxBots)
    {
        using var visit = world.Enter();
        (MatchSettings.Current.BotCount, MatchSettings.Current.RoundSeconds) = (bots, roundSeconds);
        world.LoadScene(arena);
    }
}
