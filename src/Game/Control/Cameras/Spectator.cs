using System.Numerics;
using Engine;
using Game.Core;
using Game.Match;
using Game.Modes;
using Game.Player;

namespace Game.Control.Cameras;

/// <summary>Camera of a dead player: first their own body from above, then the players who are alive.</summary>
public sealed class Spectator
{
    public const float DeathCameraTime = 3;

    /// <summary>Minimum distance to the watched player. Nearer, the camera would be inside their body.</summary>
    const float MinDistance = 2.5f;

    readonly List<PlayerManager> living = [];
    readonly CameraArm arm = new() { MinDistance = MinDistance };
    readonly FreeCamera freeCamera = new();
    PlayerManager? target;
    double startedAt;
    float heading, height, overhead;
    bool isNewTarget;

    public PlayerManager? Target => target.IfExists();

    /// <summary>True while the player moves the camera freely in top view.</summary>
    public bool IsFreeCamera => freeCamera.IsActive;

    /// <summary>True while the camera shows the local player's dead body.</summary>
    public bool ShowsOwnBody { get; private set; }

    /// <param name="yaw">Direction in which the player looked.</param>
    internal void Begin(float yaw)
    {
        ShowsOwnBody = true;
        (target, startedAt, heading, overhead, freeCamera.IsActive) = (null, World.Current.Time, yaw, 0, false);
        arm.Reset();
    }

    internal void End() => (target, freeCamera.IsActive, ShowsOwnBody) = (null, false, false);

    public void WatchNextPlayer() => SwitchTarget(1);
    public void WatchPreviousPlayer() => SwitchTarget(-1);

    void SwitchTarget(int step)
    {
        freeCamera.IsActive = false;
        living.Clear();
        foreach (var p in GameManager.Instance!.Players) if (p.Exists() && p.IsAlive()) living.Add(p);
        if (living.Count == 0)
        {
            target = null;
            return;
        }
        int index = !target.Exists() ? -1 : living.IndexOf(target);
        target = living[((index < 0 && step < 0 ? 0 : index) + step + living.Count) % living.Count];
        (isNewTarget, overhead) = (true, 0);
    }

    internal CameraView View(PlayerManager player, CameraMode mode)
    {
        float since = (float)(World.Current.Time - startedAt);
        if (mode != CameraMode.TopView) freeCamera.IsActive = false;
        bool showsBody = since <= DeathCameraTime && player.HasBody;
        if (!showsBody && !freeCamera.IsActive && (!target.Exists() || !target.IsAlive())) SwitchTarget(1);
        var watched = target.IfExists() ?? player;
        ShowsOwnBody = watched == player;
        if (mode == CameraMode.TopView)
        {
            var body = watched.Chest with { Y = watched.Object.Position.Y }; // an explosion may have thrown it
            float wanted = ShowsOwnBody && !freeCamera.IsActive ? .9f : 0;
            overhead += (wanted - overhead) * (1 - MathF.Exp(-3 * World.Current.RealFrameTime));
            var above = freeCamera.View(body, player.PlayerRotation.Yaw, overhead);
            if (freeCamera.IsActive) target = null;
            return above;
        }
        return watched == player ? DeathView(player, since) : FollowView(watched);
    }

    /// <summary>
    /// View of the player's own body. The camera rises within two seconds and drifts sideways. It moves around the body while something is
    /// in the way.
    /// </summary>
    CameraView DeathView(PlayerManager player, float since)
    {
        const float duration = 2, distance = 5, turnRate = 240, gap = 1;
        float progress = Math.Min(1, since / duration), moved = distance * progress * (2 - progress);
        var from = Vector3.Transform(new(since, moved + .5f, -moved - 2), Rotations.Yaw(heading));
        if (World.Current.Physics.RayCast(player.Chest, Vector3.Normalize(from), from.Length() + gap, GameLayers.Solid, out _,
            player.Object))
            heading += turnRate * World.Current.RealFrameTime;
        return ViewFrom(player, player.Chest, from);
    }

    /// <summary>View from behind and high above a player, or as high as a roof allows.</summary>
    CameraView FollowView(PlayerManager watched)
    {
        const float distance = 10, highest = 20, lowest = 3, turnRate = .8f, riseRate = .5f, sinkRate = 3;
        float time = World.Current.RealFrameTime;
        if (isNewTarget)
        {
            (heading, height, isNewTarget) = (watched.PlayerRotation.Yaw, lowest, false);
            arm.Reset();
        }
        heading = Rotations.Wrap(heading + Rotations.Wrap(watched.PlayerRotation.Yaw - heading) * Math.Min(1, turnRate * time));
        float above = World.Current.Physics.RayCastObstacles(watched.Chest, Vector3.UnitY, highest, GameLayers.Solid, out var roof,
            watched.Object) ? Math.Max(lowest, roof.Distance) : highest;
        height += (above - height) * Math.Min(1, (above < height ? sinkRate : riseRate) * time);
        return ViewFrom(watched, watched.Object.Position + new Vector3(0, 2, 0),
            Vector3.Transform(new(0, height, -distance), Rotations.Euler(0, heading)));
    }

    /// <summary>
    /// View of a point near the player's chest. Walls and roofs bring the camera closer, and so do ledges, balconies and awnings, which the
    /// arm ignores. What is still in front of the player isn't drawn.
    /// </summary>
    CameraView ViewFrom(PlayerManager watched, Vector3 centre, Vector3 from)
    {
        const float fieldOfView = 56, gap = .6f;
        var pose = arm.PlaceCamera(watched.Chest, centre, Rotations.Towards(-from), new(0, 0, -from.Length()), watched.Object);
        var path = pose.Position - watched.Chest;
        float length = path.Length();
        if (length <= gap || !World.Current.Physics.RayCast(watched.Chest, path / length, length + gap, GameLayers.Solid, out var ledge,
            watched.Object)) return new(pose, fieldOfView, arm.DistanceInWall);
        float distance = Math.Max(MinDistance, ledge.Distance - gap);
        return new(pose with { Position = watched.Chest + path * (distance / length) }, fieldOfView,
            Math.Clamp(distance - ledge.Distance, 0, distance - gap));
    }
}
