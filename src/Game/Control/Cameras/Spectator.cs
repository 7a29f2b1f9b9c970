using System.Numerics;
using Engine;
using Game.Core;
using Game.Match;
using Game.Player;
using Game.Weapons;

namespace Game.Control.Cameras;

/// <summary>Camera of a dead player: first their own body, then the players who are alive.</summary>
public sealed class Spectator
{
    public const float DeathCameraTime = 3;

    const float FieldOfView = 56;

    /// <summary>Minimum distance to the watched player. Nearer, the camera would be inside their body.</summary>
    const float MinDistance = 2.5f;

    /// <summary>Distance that the camera keeps from walls and roofs.</summary>
    const float WallGap = .6f;

    readonly List<PlayerManager> living = [];
    readonly FreeCamera freeCamera = new();
    PlayerManager? target;
    double startedAt;
    float heading, height, behind, away, overhead, secondsHidden;
    bool isNewTarget;

    /// <summary>The camera that shows the player's own body, the place to which it moves, and how fast it approaches that.</summary>
    Pose deathCamera;
    Vector3? deathPlace;
    float deathRate;

    /// <summary>From behind or from above. Players without a body have no first-person view.</summary>
    public CameraMode CameraMode { get; internal set; } = CameraMode.ThirdPerson;

    public PlayerManager? Target => target.IfExists();

    /// <summary>True while the player moves the camera freely in top view.</summary>
    public bool IsFreeCamera => freeCamera.IsActive;

    /// <summary>True while the camera shows the local player's dead body.</summary>
    public bool ShowsOwnBody { get; private set; }

    /// <param name="view">View in which the player died.</param>
    /// <param name="yaw">Direction in which the player looked.</param>
    /// <param name="camera">Camera at the moment of death.</param>
    internal void Begin(CameraMode view, float yaw, Pose camera)
    {
        CameraMode = view == CameraMode.TopView ? view : CameraMode.ThirdPerson;
        ShowsOwnBody = true;
        freeCamera.Stop();
        (target, startedAt, heading, overhead) = (null, World.Current.Time, yaw, 0);
        (deathCamera, deathPlace, deathRate) = (camera, null, 0);
    }

    internal void End()
    {
        freeCamera.Stop();
        (target, ShowsOwnBody) = (null, false);
    }

    public void WatchNextPlayer() => Watch(1);
    public void WatchPreviousPlayer() => Watch(-1);

    void Watch(int step)
    {
        freeCamera.Stop();
        SwitchTarget(step);
    }

    void SwitchTarget(int step)
    {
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

    internal CameraView View(PlayerManager player, CameraArm arm)
    {
        float since = (float)(World.Current.Time - startedAt);
        if (CameraMode != CameraMode.TopView) freeCamera.Stop();
        bool showsBody = since <= DeathCameraTime && player.HasBody;
        if (!showsBody && !freeCamera.IsActive && (!target.Exists() || !target.IsAlive())) SwitchTarget(1);
        var watched = target.IfExists() ?? player;
        ShowsOwnBody = watched == player;
        if (CameraMode == CameraMode.TopView)
        {
            var body = watched.Chest with { Y = arm.FollowGround(watched) }; // an explosion may have thrown it
            float wanted = ShowsOwnBody && !freeCamera.IsActive ? .9f : 0;
            overhead = Smoothing.Approach(overhead, wanted, 3, World.Current.RealFrameTime);
            if (!ShowsOwnBody) TurnWith(watched);
            var above = freeCamera.View(body, heading, overhead);
            if (freeCamera.IsActive) target = null;
            return above;
        }
        return watched == player ? DeathView(player) : FollowView(watched);
    }

    /// <summary>Turns slowly to where the watched player looks.</summary>
    void TurnWith(PlayerManager watched)
    {
        const float rate = .8f;
        heading = Rotations.Wrap(heading + Rotations.Wrap(watched.PlayerRotation.Yaw - heading)
            * Smoothing.Share(rate, World.Current.RealFrameTime));
    }

    /// <summary>
    /// View of the player's own body. The camera moves from where it was to a place behind and above the body. It only looks for another
    /// place if the body has been thrown out of view. While something hides the body, it moves faster.
    /// </summary>
    CameraView DeathView(PlayerManager player)
    {
        const float moveRate = 2, hiddenRate = 6, turnRate = 5, maxTurn = 160, patience = .1f, besideBody = .5f;
        float time = World.Current.RealFrameTime, ease = Smoothing.Share(turnRate, time);
        var body = player.Chest;
        secondsHidden = deathPlace is { } aim && RoomTowards(aim, body, player) < 1 ? secondsHidden + time : 0;
        if (deathPlace is null || secondsHidden > patience) (deathPlace, secondsHidden) = (FindDeathPlace(player), 0);
        deathRate += ((RoomTowards(deathCamera.Position, body, player) < 1 ? hiddenRate : moveRate) - deathRate) * ease;
        var position = Vector3.Lerp(deathCamera.Position, deathPlace.Value, Smoothing.Share(deathRate, time));
        Vector3 now = Rotations.Angles(deathCamera.Rotation), wanted = Rotations.Angles(Rotations.Towards(body - position));
        if (new Vector2(body.X - position.X, body.Z - position.Z).Length() < besideBody) wanted.Y = now.Y;
        deathCamera = new(position, Rotations.Euler(now.X + (wanted.X - now.X) * ease,
            now.Y + Math.Clamp(Rotations.Wrap(wanted.Y - now.Y) * ease, -maxTurn * time, maxTurn * time)));
        return new(deathCamera, FieldOfView);
    }

    /// <summary>The place behind and above the body, or the nearest one around it with as much room.</summary>
    Vector3 FindDeathPlace(PlayerManager player)
    {
        const int directions = 12;
        const float clearlyBetter = .1f, detour = .5f;
        var body = player.Chest;
        body.Y = Math.Min(body.Y, player.Object.Position.Y + .8f); // it will fall to the ground
        var (best, mostRoom) = (deathCamera.Position, 0f);
        for (int i = 0; i < directions && mostRoom < 1; i++)
        {
            float turn = (i + 1) / 2 * (i % 2 == 0 ? 360f : -360f) / directions;
            var path = Vector3.Transform(new(2, 5.5f, -7), Rotations.Yaw(heading + turn));
            float room = RoomTowards(body + path, body, player);
            var place = body + path * room;
            if (RoomTowards(place, deathCamera.Position, player) < 1) room *= detour;
            if (HasWallBeside(place, body)) room *= detour;
            if (i > directions / 2) room *= detour;               // the body would be out of view while the camera turns round
            if (room > mostRoom + clearlyBetter || room == 1) (best, mostRoom) = (place, room);
        }
        return best;
    }

    /// <summary>True if a wall beside a camera that looks at the body would fill much of the picture.</summary>
    static bool HasWallBeside(Vector3 place, Vector3 body)
    {
        const float ahead = .4f, side = 2;
        var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, body - place) + new Vector3(1e-5f, 0, 0)) * side;
        var middle = Vector3.Lerp(place, body, ahead);
        return World.Current.Physics.Blocked(place, middle + right, GameLayers.Solid)
            || World.Current.Physics.Blocked(place, middle - right, GameLayers.Solid);
    }

    /// <summary>Fraction of a straight path that the camera can move without touching anything.</summary>
    static float RoomTowards(Vector3 end, Vector3 start, PlayerManager player)
    {
        var path = end - start;
        float length = path.Length();
        if (length <= WallGap) return 1;
        return World.Current.Physics.RayCast(start, path / length, length + WallGap, GameLayers.Solid, out var hit, player.Object)
            ? Math.Clamp((hit.Distance - WallGap) / length, 0, 1) : 1;
    }

    /// <summary>
    /// View from behind and high above a player, or as high as a roof allows. Beside walls, the camera looks down more steeply.
    /// </summary>
    CameraView FollowView(PlayerManager watched)
    {
        const float farthest = 10, nearest = 2, highest = 20, lowest = 3, riseRate = .5f, sinkRate = 3, steepenRate = 5;
        float time = World.Current.RealFrameTime;
        if (isNewTarget) (heading, height, behind) = (watched.PlayerRotation.Yaw, lowest, nearest);
        TurnWith(watched);
        float above = World.Current.Physics.RayCastObstacles(MiddleOf(watched), Vector3.UnitY, highest, GameLayers.Solid, out var roof,
            watched.Object) ? Math.Max(lowest, roof.Distance - WallGap) : highest;
        height = Smoothing.Approach(height, above, above < height ? sinkRate : riseRate, time);
        float room = farthest;
        while (room > nearest && FreeDistance(watched, PathOf(room)) < PathOf(room).Length()) room -= nearest;
        behind = Smoothing.Approach(behind, room, room < behind ? steepenRate : riseRate, time);
        return ViewAlong(watched, PathOf(behind));

        Vector3 PathOf(float distance) => Vector3.Transform(new(0, height, -distance), Rotations.Yaw(heading));
    }

    /// <summary>
    /// View of a player from the end of a path. What hides the player for a moment is ignored. What hides them longer isn't drawn,
    /// while the camera moves in front of it.
    /// </summary>
    CameraView ViewAlong(PlayerManager watched, Vector3 path)
    {
        const float patience = .5f, approachRate = 2, returnRate = 1.5f, headroom = 1.7f;
        float time = World.Current.RealFrameTime, length = path.Length(), free = FreeDistance(watched, path);
        float wanted = Math.Max(free, MinDistance);
        if (isNewTarget) (away, secondsHidden, isNewTarget) = (wanted, 0, false);
        secondsHidden = free < away ? secondsHidden + time : 0;
        if (free >= away || secondsHidden > patience)
            away = Smoothing.Approach(away, wanted, free < away ? approachRate : returnRate, time);
        away = Math.Min(away, length);
        return new(new(MiddleOf(watched) + path * (away / length), Rotations.Towards(-path)), FieldOfView,
            secondsHidden > patience ? away - Math.Max(free, headroom) : 0);
    }

    /// <summary>Point that doesn't sway with the player's steps, unlike their chest.</summary>
    static Vector3 MiddleOf(PlayerManager watched) => watched.Object.Position + new Vector3(0, 2, 0);

    /// <summary>Distance from a player at which a camera on this path sees them.</summary>
    static float FreeDistance(PlayerManager watched, Vector3 path) =>
        path.Length() * RoomTowards(MiddleOf(watched) + path, MiddleOf(watched), watched);
}
