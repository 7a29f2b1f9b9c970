using System.Numerics;
using Engine;
using Game.Player;

namespace Game.Match.Cameras;

/// <summary>What a dead player sees: first his own body from above, then those who live, one after the other.</summary>
public sealed class Spectator
{
    public const float DeadEffectTime = 3;

    readonly List<PlayerManager> living = [];
    readonly CameraArm arm = new();
    readonly FreeLook look = new();
    PlayerManager? target;
    double began;
    float heading;
    Vector3 smooth;
    bool fresh;

    public PlayerManager? Target => target.IfExists();

    /// <summary>He looks about from above, and watches nobody.</summary>
    public bool IsFree => look.IsOn;

    internal void Begin()
    {
        (target, began, look.IsOn) = (null, World.Current.Time, false);
        arm.Reset();
    }

    internal void End() => (target, look.IsOn) = (null, false);

    public void GotoNextSpectatorTarget() => Step(1);
    public void GotoPreviousSpectatorTarget() => Step(-1);

    void Step(int by)
    {
        look.IsOn = false;
        living.Clear();
        foreach (var p in GameManager.Instance!.Players) if (p.Exists() && p.IsAlive()) living.Add(p);
        if (living.Count == 0)
        {
            target = null;
            return;
        }
        int at = !target.Exists() ? -1 : living.IndexOf(target);
        target = living[((at < 0 && by < 0 ? 0 : at) + by + living.Count) % living.Count];
        fresh = true;
    }

    internal CameraView View(PlayerManager player, CameraMode mode)
    {
        float since = (float)(World.Current.Time - began);
        if (mode != CameraMode.TopView) look.IsOn = false;
        if (since > DeadEffectTime && !look.IsOn && (!target.Exists() || !target.IsAlive())) Step(1);
        var watched = target.IfExists() ?? player;
        if (mode == CameraMode.TopView)
        {
            var above = look.View(watched.Object.Position, player.PlayerRotation.Yaw);
            if (look.IsOn) target = null;
            return above;
        }
        return watched == player ? OverBody(player, since) : Behind(watched);
    }

    /// <summary>Back, up and slowly about the body.</summary>
    CameraView OverBody(PlayerManager player, float since)
    {
        float away = 1 - MathF.Exp(-since * 1.8f);
        var body = player.Pose.PlaceOf(Engine.Animation.Bone.Chest) + new Vector3(0, .8f, 0);
        var view = Turn.Euler(14 + 22 * away, player.PlayerRotation.Yaw + since * 14);
        return new(arm.Hold(body, body, view, new(0, .3f, -4 - 5 * away), player.Object), 56);
    }

    CameraView Behind(PlayerManager watched)
    {
        float time = World.Current.RealFrameTime;
        var at = watched.Eye + new Vector3(0, .6f, 0);
        if (fresh)
        {
            (heading, smooth, fresh) = (watched.PlayerRotation.Yaw, at, false);
            arm.Reset();
        }
        heading = Turn.Wrap(heading + Turn.Wrap(watched.PlayerRotation.Yaw - heading) * (1 - MathF.Exp(-3 * time)));
        smooth = Vector3.Lerp(smooth, at, 1 - MathF.Exp(-10 * time));
        return new(arm.Hold(watched.Chest, smooth, Turn.Euler(10, heading), new(.8f, .6f, -8), watched.Object), 56);
    }
}
