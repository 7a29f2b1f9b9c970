using System.Numerics;
using Engine;
using Game.Core;
using Game.Match;
using Game.Player;
using Game.Weapons.Explosives;

namespace Benchmarks;

/// <summary>Compares the players shown on each device with their real positions.</summary>
sealed class PositionAccuracy
{
    /// <summary>Distance between two samples that nobody can walk: the player has respawned.</summary>
    const float RespawnDistance = 3;

    /// <summary>Stored positions of each player: three seconds.</summary>
    const int StoredPositions = 60;

    readonly Dictionary<int, List<Vector3>> paths = [];
    int shownHits, confirmedHits;

    /// <summary>Distance of the shown players from their real path, and from their current position.</summary>
    public Spread FromPath { get; } = new();
    public Spread FromCurrentPosition { get; } = new();

    /// <summary>Share of the hits shown to shooters that also hurt the victim.</summary>
    public double ConfirmedHits => (double)confirmedHits / Math.Max(1, shownHits);

    /// <summary>Counts the hits of a match.</summary>
    public void Follow(GameManager match) => match.PlayerJoined += player => player.DamageHandler.Hit += hit =>
    {
        bool isExplosion = hit.WeaponId == WeaponIds.ArenaExplosion || Explosive.Of(hit.WeaponId) is not null;
        if (isExplosion || !hit.Shooter.Exists() || hit.Shooter.IsOwned == player.IsOwned) return;
        if (player.IsOwned) confirmedHits++; else shownHits++;
    };

    /// <summary>Compares all positions. Called 20 times a second.</summary>
    public void TakeSample(IReadOnlyList<Device> devices)
    {
        foreach (var device in devices) Each(device, static p => p.IsOwned, (id, position) =>
        {
            if (!paths.TryGetValue(id, out var path)) paths[id] = path = [];
            if (path.Count == StoredPositions) path.RemoveAt(0);
            path.Add(position);
        });
        foreach (var device in devices) Each(device, static p => !p.IsOwned, (id, position) =>
        {
            if (!paths.TryGetValue(id, out var path)) return;
            FromPath.Add(Enumerable.Range(0, path.Count).Min(i => Distance(position, path[i], path[Math.Max(0, i - 1)])));
            FromCurrentPosition.Add(Vector3.Distance(position, path[^1]));
        });
    }

    static void Each(Device device, Func<PlayerManager, bool> filter, Action<int, Vector3> action)
    {
        using var visit = device.World.Enter();
        if (GameManager.Instance is not { IsFrozen: false, IsBetweenRounds: false } match) return;
        foreach (var player in match.Players) if (player.IsAlive() && filter(player)) action(player.PlayerId.Id, player.Object.Position);
    }

    /// <summary>Returns the distance of a position from the line between two others.</summary>
    static float Distance(Vector3 position, Vector3 a, Vector3 b)
    {
        var line = b - a;
        float length = line.LengthSquared();
        if (length is < 1e-6f or > RespawnDistance * RespawnDistance) return Vector3.Distance(position, a);
        return Vector3.Distance(position, a + line * Math.Clamp(Vector3.Dot(position - a, line) / length, 0, 1));
    }
}
