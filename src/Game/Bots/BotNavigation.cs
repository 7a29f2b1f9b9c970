using System.Numerics;
using Engine;
using Engine.Navigation;
using Game.Match;
using Game.Player;

namespace Game.Bots;

/// <summary>Path following for bots. It produces the same stick input as a human player's.</summary>
sealed class BotNavigation(PlayerManager self)
{
    const float WaypointRadius = 1.2f, MaxStuckSeconds = .6f, MaxFall = 1;

    readonly List<Waypoint> path = new(64);
    int next, attempts;
    float stuckTime, sidestepTime, side = 1, ground;
    Vector3 lastPosition, heading, destination;

    public bool HasPath => next < path.Count;
    public bool IsGoingTo(Vector3 target) => HasPath && destination == target;

    /// <summary>Waypoint after the next one, to look at in advance.</summary>
    public Vector3? WaypointAfterNext => next + 1 < path.Count ? path[next + 1].Position : null;
    public Vector3? NextWaypoint => HasPath ? path[next].Position : null;

    public bool GoTo(Vector3 target)
    {
        attempts = 0;
        return FindPath(target, null);
    }

    bool FindPath(Vector3 target, Vector3? around)
    {
        (destination, next, stuckTime, ground) = (target, 1, 0, self.Object.Position.Y);
        if (World.Current.Navigation.FindPath(self.Object.Position, target, path, around)) return true;
        path.Clear();
        return false;
    }

    public void Stop() => path.Clear();

    /// <summary>Horizontal walking direction, or zero at the destination.</summary>
    public Vector3 Direction(out bool jump)
    {
        jump = false;
        var position = self.Object.Position;
        if (self.Mover.Grounded)
        {
            if (HasPath && position.Y < ground - MaxFall) FindPath(destination, null); // the former path may lead up a wall
            ground = position.Y;
        }
        while (HasPath && Horizontal(path[next].Position - position).Length() < WaypointRadius) next++;
        if (!HasPath)
        {
            path.Clear();
            return heading = default;
        }
        float time = World.Current.FrameTime;
        if (IsStuck(position, time) && !AvoidObstacle(position, out jump)) return heading = default;
        var ahead = Vector3.Normalize(Horizontal(path[next].Position - position) + new Vector3(1e-6f, 0, 0));
        if (sidestepTime > 0)
        {
            sidestepTime -= time;
            var sidestep = Vector3.Normalize(ahead + new Vector3(ahead.Z, 0, -ahead.X) * 1.4f * side);
            if (World.Current.Navigation.Reachable(position + sidestep * 1.6f)) ahead = sidestep; // there may be water
        }
        // Smooths the path around corners.
        heading += (ahead - heading) * Smoothing.Share(15.5f, time);
        return heading;
    }

    bool IsStuck(Vector3 position, float time)
    {
        bool isSlow = Horizontal(position - lastPosition).Length() < 1.2f * time;
        lastPosition = position;
        stuckTime = isSlow ? stuckTime + time : Math.Max(0, stuckTime - 2 * time);
        if (stuckTime < MaxStuckSeconds) return false;
        stuckTime = 0;
        return true;
    }

    /// <summary>
    /// Avoids an obstacle: first to the right, then by jumping, then on another path. At other players it doesn't jump, but takes another
    /// path sooner: the passage may be too narrow for two. False when it gives up.
    /// </summary>
    bool AvoidObstacle(Vector3 position, out bool jump)
    {
        bool isPlayer = IsPlayerInWay(position);
        jump = ++attempts == 2 && !isPlayer;
        side = attempts == 3 ? -1 : 1;
        sidestepTime = .35f + .15f * attempts;
        if (attempts < (isPlayer ? 2 : 4)) return true;
        sidestepTime = 0;
        var obstacle = position + Vector3.Normalize(Horizontal(path[next].Position - position)) * 1.8f;
        path.Clear();
        return attempts <= 4 && FindPath(destination, obstacle) && HasPath;
    }

    bool IsPlayerInWay(Vector3 position)
    {
        foreach (var other in GameManager.Instance!.Players)
            if (other != self && other.Exists() && other.IsAlive() && Vector3.Distance(other.Object.Position, position) < 2) return true;
        return false;
    }

    static Vector3 Horizontal(Vector3 v) => v with { Y = 0 };

    /// <summary>Stick input for a direction, independent of where the body faces.</summary>
    public Vector2 StickInput(Vector3 direction) =>
        new(Vector3.Dot(direction, self.Object.Right), Vector3.Dot(direction, self.Object.Forward));
}
