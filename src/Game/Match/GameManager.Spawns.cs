using System.Numerics;
using Engine;
using Game.Core;

namespace Game.Match;

/// <summary>Spawn points. Each device places its own players, so no messages are needed.</summary>
public sealed partial class GameManager
{
    Vector3[] SpawnPointsOf(int team) => team switch { 1 => Plan.TeamOneSpawns, 2 => Plan.TeamTwoSpawns, _ => Plan.FreeSpawns };

    /// <inheritdoc/>
    /// <remarks>All devices shuffle the points in the same way, so that no two players share one.</remarks>
    public override Vector3 SpawnPointOfRound(int spawnIndex, int team)
    {
        const int maxRounds = 10_007;
        var points = SpawnPointsOf(team);
        int[] order = [.. Enumerable.Range(0, points.Length)];
        new Random(matchNumber * maxRounds + State.Round).Shuffle(order);
        return points[order[spawnIndex % order.Length]];
    }

    /// <inheritdoc/>
    public override Vector3 FreeSpawnPoint(int team)
    {
        var points = SpawnPointsOf(team);
        var point = points[World.Random.Next(points.Length)];
        for (int attempts = 0; attempts <= points.Length && !IsFree(point); attempts++) point = points[World.Random.Next(points.Length)];
        return point;
    }

    bool IsFree(Vector3 point)
    {
        foreach (var player in Players)
            if (player.Exists() && Vector3.Distance(player.Object.Position, point) < GameValues.SpawnDistance) return false;
        return true;
    }
}
