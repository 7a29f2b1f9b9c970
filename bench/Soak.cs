using System.Numerics;
using Engine;
using Game.Match;

namespace Benchmarks;

/// <summary>
/// Fifty matches in a row in one world. It prints what would creep in unseen: memory that grows, bots that stand still, players
/// outside the arena, and one who does all the killing.
/// </summary>
static class Soak
{
    const int Matches = 50, Seconds = 120;
    static readonly GameMode[] modes = [GameMode.DeathMatch, GameMode.TeamdeathMatch, GameMode.HardcoreMode, GameMode.SurvivalMatch];

    public static void Run()
    {
        var world = Benchmarks.Matches.Begin(seed: 1, roundSeconds: 60);
        var kills = new Dictionary<int, int>();
        for (int match = 1; match <= Matches; match++)
        {
            using (world.Enter()) GameModeManager.Instance!.GameMode = modes[match % modes.Length];
            Benchmarks.Matches.Load(world, roundSeconds: 60);
            var (stillest, outside) = Play(world, kills);
            if (match % 5 == 0) Console.WriteLine($"match {match,2}: {GC.GetTotalMemory(true) / 1e6,5:F1} MB, {world.CountObjects()} objects, {world.Routines.Live} routines, "
                + $"longest still {stillest:F1} s, {outside} frames outside, {world.Log.ErrorCount} errors");
        }
        Console.WriteLine("kills by player: " + string.Join(", ", kills.OrderBy(k => k.Key).Select(k => $"{k.Key}: {k.Value}")));
    }

    static (double Stillest, int Outside) Play(World world, Dictionary<int, int> kills)
    {
        var last = new Dictionary<int, (Vector3 Place, double Since)>();
        double stillest = 0;
        int outside = 0;
        for (double end = world.Time + Seconds; world.Time < end;)
        {
            world.Step(World.PhysicsStep);
            using var visit = world.Enter();
            if (GameManager.Instance is not { } match) continue;
            foreach (var player in match.Players)
            {
                var place = player.Object.Position;
                if (MathF.Abs(place.X) > match.Plan.HalfSize.X + 2 || MathF.Abs(place.Z) > match.Plan.HalfSize.Y + 6 || place.Y < -2) outside++;
                bool rests = !player.IsAlive() || match.IsFrozen || match.IsBetweenRounds;
                if (rests || !last.TryGetValue(player.PlayerId.Id, out var before) || Vector3.Distance(before.Place, place) > 1) last[player.PlayerId.Id] = (place, world.Time);
                else stillest = Math.Max(stillest, world.Time - before.Since);
            }
        }
        using (world.Enter()) foreach (var player in GameManager.Instance!.Players) kills[player.PlayerId.Id] = kills.GetValueOrDefault(player.PlayerId.Id) + player.PlayerMissionProgress.NoOfKills;
        return (stillest, outside);
    }
}
