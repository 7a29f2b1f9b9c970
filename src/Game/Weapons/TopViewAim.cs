using System.Numerics;
using Engine;
using Engine.Physics;
using Game.Core;
using Game.Match;
using Game.Player;
using Game.Weapons.Scenery;

namespace Game.Weapons;

/// <summary>
/// Aim in top view, where players can't look up or down. The crosshair marks an opponent near the line of sight, else a barrel, else the
/// ground ahead. Shots and throws go there.
/// </summary>
static class TopViewAim
{
    /// <summary>
    /// Horizontal distance from the line of sight within which a target is marked. It is slightly more than half the width of a body, so
    /// that duels against players in first person are even.
    /// </summary>
    const float AimAssist = .52f;

    /// <summary>Distance within which barrels and the ground are visible.</summary>
    const float VisibleDistance = 22;

    const float MaxDrop = 30;

    /// <summary>Returns the marked point, and whether it is an opponent or a barrel.</summary>
    public static (Vector3 Point, bool IsTarget) Find(PlayerManager player) =>
        NearestOpponent(player) is { } opponent ? (opponent, true) : NearestBarrel(player) is { } barrel ? (barrel, true)
            : (GroundAhead(player), false);

    static Vector3? NearestOpponent(PlayerManager player)
    {
        float nearest = float.MaxValue;
        Vector3? best = null;
        foreach (var other in GameManager.Instance!.Players)
        {
            if (other == player || !other.Exists() || !other.IsAlive() || !player.IsOpponentOf(other)) continue;
            if (DistanceAhead(player, other.Chest) is not { } distance || distance >= nearest || other.IsHiddenBySmokeFrom(player)
                || other.FindVisiblePart(player.Eye) is not { } part) continue;
            (nearest, best) = (distance, other.PositionOf(part));
        }
        return best;
    }

    static Vector3? NearestBarrel(PlayerManager player)
    {
        float nearest = VisibleDistance;
        Vector3? best = null;
        if (BarrelManager.Instance is not { } manager) return null;
        for (int i = 0; i < manager.Barrels.Count; i++)
        {
            var barrel = manager.Barrels[i];
            if (barrel.HasExploded || DistanceAhead(player, barrel.Object.Position) is not { } distance || distance >= nearest
                || FindVisiblePart(barrel, player.Eye) is not { } part) continue;
            (nearest, best) = (distance, part);
        }
        return best;
    }

    /// <summary>Centre of a barrel, or its upper part behind low cover.</summary>
    static Vector3? FindVisiblePart(ExplosiveBarrel barrel, Vector3 eye)
    {
        foreach (float height in (ReadOnlySpan<float>)[1, 1.8f])
            if (barrel.Object.Position + Vector3.UnitY * height is var part && Hits(eye, part, out var hit) && hit.Object == barrel.Object)
                return part;
        return null;
    }

    /// <summary>Horizontal distance of a point near the line of sight, or null if it is elsewhere.</summary>
    static float? DistanceAhead(PlayerManager player, Vector3 point)
    {
        var offset = point - player.Eye;
        float distance = Vector3.Dot(offset, Rotations.Yaw(player.PlayerRotation.Yaw).Forward());
        return distance > 0 && MathF.Abs(Vector3.Dot(offset, player.Object.Right)) <= AimAssist ? distance : null;
    }

    /// <summary>Point on the ground at the edge of the visible area, or on what is in the way.</summary>
    static Vector3 GroundAhead(PlayerManager player)
    {
        var (eye, end) = (player.Eye, player.Eye + Rotations.Yaw(player.PlayerRotation.Yaw).Forward() * VisibleDistance);
        if (Hits(eye, end, out var wall)) return wall.Point;
        var ground = Hits(end, end - Vector3.UnitY * MaxDrop, out var floor) ? floor.Point : end;
        return Hits(eye, ground, out var obstacle) ? obstacle.Point : ground;
    }

    static bool Hits(Vector3 from, Vector3 to, out RayHit hit)
    {
        const float margin = .3f;
        var path = to - from;
        float length = path.Length();
        return World.Current.Physics.RayCast(from, path / length, length + margin, GameLayers.Solid, out hit);
    }
}
