using Engine;
using Game.Match;
using Game.Player;
using Game.Weapons;

namespace Game.Control.Cameras;

/// <summary>Camera of a dead player: first their own body, then the players who are alive.</summary>
public sealed class Spectator
{
    public const float DeathCameraTime = 3;

    /// <summary>Seconds for which the camera stays after the spectated player has died.</summary>
    const float StaySeconds = 1.5f;

    readonly List<PlayerManager> living = [];
    readonly FreeCamera freeCamera = new();
    DeathCamera? deathCamera;
    FollowCamera? followCamera;
    PlayerManager? target;
    double startedAt, sawTargetAliveAt;
    float heading, overhead;

    /// <summary>From behind or from above. Players without a body have no first-person view.</summary>
    public CameraMode CameraMode { get; internal set; } = CameraMode.ThirdPerson;

    public PlayerManager? Target => target.IfExists();

    /// <summary>True while the player moves the camera freely in top view.</summary>
    public bool IsFreeCamera => freeCamera.IsActive;

    /// <summary>What the camera shows: the spectated player, or a place if it moves freely.</summary>
    internal SceneObject? Focus => IsFreeCamera ? freeCamera.Focus : Target.IfExists()?.Object;

    /// <summary>True while the camera shows the local player's dead body.</summary>
    public bool ShowsOwnBody { get; private set; }

    /// <param name="player">The dead player.</param>
    /// <param name="view">View in which they died.</param>
    /// <param name="camera">Camera at the moment of death.</param>
    internal void Begin(PlayerManager player, CameraMode view, Pose camera)
    {
        CameraMode = view == CameraMode.TopView ? view : CameraMode.ThirdPerson;
        ShowsOwnBody = true;
        freeCamera.Stop();
        (target, startedAt, heading, overhead) = (null, World.Current.Time, player.PlayerRotation.Yaw, 0);
        (deathCamera, followCamera) = (new(player, camera, heading), null);
    }

    /// <summary>Keeps showing the body while the picture fades before a respawn, instead of another player for a moment.</summary>
    internal void Stay() => startedAt = World.Current.Time;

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
        overhead = 0;
    }

    internal CameraView View(PlayerManager player, CameraArm arm)
    {
        float since = (float)(World.Current.Time - startedAt);
        if (CameraMode != CameraMode.TopView) freeCamera.Stop();
        bool showsBody = since <= DeathCameraTime && player.HasBody;
        if (target.Exists() && target.IsAlive()) sawTargetAliveAt = World.Current.Time;
        bool showsTarget = target.Exists() && World.Current.Time < sawTargetAliveAt + StaySeconds;
        if (!showsBody && !showsTarget && !freeCamera.IsActive) SwitchTarget(1);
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
        if (ShowsOwnBody && deathCamera is not null) return deathCamera.View();
        if (followCamera?.Watched != watched) (followCamera, heading) = (new(watched), watched.PlayerRotation.Yaw);
        TurnWith(watched);
        return followCamera.View(heading);
    }

    /// <summary>Turns slowly to where the watched player looks.</summary>
    void TurnWith(PlayerManager watched)
    {
        const float rate = .8f;
        heading = Rotations.Wrap(heading + Rotations.Wrap(watched.PlayerRotation.Yaw - heading)
            * Smoothing.Share(rate, World.Current.RealFrameTime));
    }
}
