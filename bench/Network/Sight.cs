using System.Numerics;
using Engine;
using Game.Match;
using Game.Player;

namespace Benchmarks;

/// <summary>Compares the players shown on each device with their real positions.</summary>
sealed class Sight
{
    /// <summary>Distance between two samples that nobody can walk: the player has respawned.</summary>
    const float Leap = 3;

    /// <summary>Stored positions of each player: three seconds.</summary>
    const int Remembered = 60;

    readonly Dictionary<int, List<Vector3>> ways = [];
    int seen, counted;

    /// <summary>Distance of the shown players from their real path, and from their current position.</summary>
    public Spread FromPath { get; } = new();
    public Spread FromCurrentPosition { get; } = new();

    /// <summary>Share of the hits shown to shooters that also hurt the victim.</summary>
    public double HitsThatCount => (double)counted / Math.Max(1, seen);

    public void Follow(GameManager match) => match.PlayerJoined += player => player.DamageHandler.Hit += hit =>
    {
        if (hit.DamageType != DamageType.Bullet || !hit.Shooter.Exists() || hit.Shooter.IsOwned == player.IsOwned) return;
        if (player.IsOwned) counted++; else seen++;
    };

    /// <summary>Takes a sample. Called 20 times a second.</summary>
    public void Look(IReadOnlyList<Device> devices)
    {
        foreach (var device in devices) Each(device, static p => p.IsOwned, (id, place) =>
        {
            if (!ways.TryGetValue(id, out var way)) ways[id] = way = [];
            if (way.Count == Remembered) way.RemoveAt(0);
            way.Add(place);
        });
        foreach (var device in devices) Each(device, static p => !p.IsOwned, (id, place) =>
        {
            if (!ways.TryGetValue(id, out var way)) return;
            FromPath.Add(Enumerable.Range(0, way.Count).Min(i => Distance(place, way[i], way[Math.Max(0, i - 1)])));
            FromCurrentPosition.Add(Vector3.Distance(place, way[^1]));
        });
    }

    static void Each(Device device, Func<PlayerManager, bool> which, Action<int, Vector3> act)
    {
        using var visit = device.World.Enter();
        if (GameManager.Instance is not { IsFrozen: false, IsBetweenRounds: false } match) return;
        foreach (var player in match.Players) if (player.IsAlive() && which(player)) act(player.PlayerId.Id, player.Object.Position);
    }

    static float Distance(Vector3 place, Vector3 a, Vector3 b)
    {
        var way = b - a;
        float length = way.LengthSquared();
        if (length is < 1e-6f or > Leap * Leap) return Vector3.Distance(place, a);
        return Vector3.Distance(place, a + way * Math.Clamp(Vector3.Dot(place - a, way) / length, 0, 1));
    }
}
