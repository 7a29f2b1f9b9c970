using System.Numerics;
using Engine;
using Game.Core;
using Game.Match;
using Game.Modes;
using Game.Player;

namespace Game.Control.Cameras;

/// <summary>What a dead player sees: first his own body from above, then those who live, one after the other.</summary>
public sealed class Spectator
{
    public const float DeadEffectTime = 3;

    readonly List<PlayerManager> living = [];
    readonly CameraArm arm = new();
    readonly FreeLook look = new();
    PlayerManager? target;
    double began;
    float heading, height;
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

    /// <summary>Back and up within two seconds, and slowly sideways, with the body in view.</summary>
    CameraView OverBody(PlayerManager player, float since)
    {
        const float rises = 2, way = 4;
        float part = Math.Min(1, since / rises), moved = way * part * (2 - part);
        var heading = Rotations.Euler(0, player.PlayerRotation.Yaw);
        return Look(player, new Vector3(0, 3, 0), Vector3.Transform(new(since, moved + .5f, -moved - 2), heading));
    }

    /// <summary>Behind and far above, free of the buttons at the lower edge; below a roof, as high as fits.</summary>
    CameraView Behind(PlayerManager watched)
    {
        const float back = 10, highest = 20, lowest = 3, turns = .8f, rises = .5f, sinks = 3;
        float time = World.Current.RealFrameTime;
        if (fresh)
        {
            (heading, height, fresh) = (watched.PlayerRotation.Yaw, lowest, false);
            arm.Reset();
        }
        heading = Rotations.Wrap(heading + Rotations.Wrap(watched.PlayerRotation.Yaw - heading) * Math.Min(1, turns * time));
        float above = World.Current.Physics.RayCast(watched.Chest, Vector3.UnitY, highest, GameLayers.Solid, out var roof, watched.Object)
            ? Math.Max(lowest, roof.Distance) : highest;
        height += (above - height) * Math.Min(1, (above < height ? sinks : rises) * time);
        return Look(watched, new(0, 2, 0), Vector3.Transform(new(0, height, -back), Rotations.Euler(0, heading)));
    }

    /// <summary>At a point above the feet, from somewhere else; nearer where a wall or a roof is in the way.</summary>
    CameraView Look(PlayerManager watched, Vector3 above, Vector3 from) =>
        new(arm.Hold(watched.Chest, watched.Object.Position + above, Rotations.Towards(-from), new(0, 0, -from.Length()), watched.Object),
            56);
}
