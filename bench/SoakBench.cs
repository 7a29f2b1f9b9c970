using System.Numerics;
using Engine;
using Game.Match;
using Game.Modes;
using Game.Player;

namespace Benchmarks;

/// <summary>
/// Plays fifty matches of ten minutes in one world, in all arenas and modes, to find slow changes: growing memory, bots that stand still,
/// players outside the arena, and players who get all the kills. Also prints the number of cached objects, since memory grows with them: a
/// third of a megabyte for each new outfit of a bot.
/// </summary>
static class SoakBench
{
    const int Count = 50, Seconds = 600, RoundSeconds = 240;

    public static void Run()
    {
        var world = Matches.Begin(seed: 1, roundSeconds: RoundSeconds);
        var kills = new SortedDictionary<int, int>();
        using (world.Enter()) PlayerLife.AnyPlayerDied += death =>
        {
            if (death.Killer.Exists()) kills[death.Killer.PlayerId.Id] = kills.GetValueOrDefault(death.Killer.PlayerId.Id) + 1;
        };
        for (int match = 1; match <= Count; match++)
        {
            using (world.Enter()) MatchSettings.Current.Mode = GameMode.Of(GameMode.All[match % GameMode.All.Length].Id)!;
            Matches.Load(world, RoundSeconds, ArenaPlan.Names[match % ArenaPlan.Names.Length]);
            var (stillest, outside) = Play(world);
            if (match % 5 != 0) continue;
            Console.WriteLine($"match {match,2}: {GC.GetTotalMemory(true) / 1e6,5:F1} MB, {Resources.Count} resources, "
                + $"{world.CountObjects()} objects, {world.Coroutines.Count} routines, longest still {stillest:F1} s, "
                + $"{outside} frames outside, {world.Log.ErrorCount} errors");
        }
        Console.WriteLine("kills by player: " + string.Join(", ", kills.Select(k => $"{k.Key}: {k.Value}")));
    }

    static (double Stillest, int Outside) Play(World world)
    {
        var last = new Dictionary<int, (Vector3 Position, double Since)>();
        double stillest = 0;
        int outside = 0;
        for (double end = world.Time + Seconds; world.Time < end;)
        {
            world.Step(World.PhysicsStep);
            using var visit = world.Enter();
            if (GameManager.Instance is not { } match) continue;
            foreach (var player in match.Players)
            {
                var (id, position) = (player.PlayerId.Id, player.Object.Position);
                if (IsOutside(position, match.Plan.HalfSize)) outside++;
                bool rests = !player.IsAlive() || match.IsFrozen || match.IsBetweenRounds;
                if (rests || !last.TryGetValue(id, out var before) || Vector3.Distance(before.Position, position) > 1)
                    last[id] = (position, world.Time);
                else stillest = Math.Max(stillest, world.Time - before.Since);
            }
        }
        return (stillest, outside);
    }

    /// <summary>The area behind the gate is part of the arena for players who have won.</summary>
    static bool IsOutside(Vector3 position, Vector2 half) =>
        MathF.Abs(position.X) > half.X + 2 || MathF.Abs(position.Z) > half.Y + 6 || position.Y < -2;
}
