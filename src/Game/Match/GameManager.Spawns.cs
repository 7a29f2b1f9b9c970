using System.Numerics;
using Engine;
using Game.Core;

namespace Game.Match;

/// <summary>Where players begin. Each device places its own, so no message is needed.</summary>
public sealed partial class GameManager
{
    Vector3[] SpawnPointsOf(int team) => team switch { 1 => Plan.TeamOneSpawns, 2 => Plan.TeamTwoSpawns, _ => Plan.FreeSpawns };

    /// <summary>
    /// At the start of the round. All clients shuffle the points in the same way, and seats are unique, so nobody shares one.
    /// </summary>
    public override Vector3 SpawnPointOfRound(int seat, int team)
    {
        const int mostRounds = 10_007;
        var points = SpawnPointsOf(team);
        int[] order = [.. Enumerable.Range(0, points.Length)];
        new Random(number * mostRounds + State.Round).Shuffle(order);
        return points[order[seat % order.Length]];
    }

    /// <summary>During the round: a random point with nobody near it, if one is found.</summary>
    public override Vector3 FreeSpawnPoint(int team)
    {
        var points = SpawnPointsOf(team);
        var point = points[World.Random.Next(points.Length)];
        for (int tries = 0; tries <= points.Length && !IsFree(point); tries++) point = points[World.Random.Next(points.Length)];
        return point;
    }

    bool IsFree(Vector3 point)
    {
        foreach (var player in Players)
            if (player.Exists() && Vector3.Distance(player.Object.Position, point) < GameValues.SpawnDistance) return false;
        return true;
    }
}
