using System.Numerics;
using Engine;
using Engine.Interface;
using Game.Core;
using Game.Control.Cameras;

namespace Game.Hud;

/// <summary>In the top view, shows where the player is and looks while a roof, bridge or awning hides them.</summary>
public sealed class HiddenPlayerMark : HudPart
{
    const float Size = 30, FadeRate = 12;

    readonly Picture mark = new Picture("map/self").At(.5f, .5f, width: Size, height: Size).Faded(0);

    protected override Element Layout() => new Element().Fill().With(mark);

    protected override void OnLateFrame()
    {
        float target = IsTopView && Player.IsAlive() && IsHidden() ? 1 : 0;
        mark.Alpha += (target - mark.Alpha) * (1 - MathF.Exp(-FadeRate * World.RealFrameTime));
        if (mark.Alpha > .01f) mark.LocalPosition = new(PlayerOnScreen, 0);
    }

    bool IsHidden()
    {
        if (CameraManager.Instance is not { } cameras) return false;
        var camera = cameras.MainCamera.Object.Position;
        return IsBelowRoof(Player.Head, camera) && IsBelowRoof(Player.Chest, camera);
    }

    /// <summary>Ignores leaves, which fade out.</summary>
    static bool IsBelowRoof(Vector3 point, Vector3 camera)
    {
        var way = camera - point;
        return World.Physics.RayCastObstacles(point, Vector3.Normalize(way), way.Length(), GameLayers.Solid, out _);
    }
}
