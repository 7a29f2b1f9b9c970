using System.Numerics;
using Engine;
using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Control.Cameras;
using Game.Weapons.Explosives;

namespace Game.Hud;

/// <summary>In the top view, shows where the player is and looks while a roof, bridge, awning, tree or smoke hides them.</summary>
public sealed class HiddenPlayerMark : HudPart
{
    const float Size = 30, FadeRate = 12;

    readonly Picture mark = new Picture("map/self").At(.5f, .5f, width: Size, height: Size).Faded(0);

    protected override Element Layout() => new Element().Fill().With(mark);

    protected override void OnLateFrame()
    {
        float target = IsTopView && Player.IsAlive() && IsHidden() ? 1 : 0;
        mark.Alpha = Smoothing.Approach(mark.Alpha, target, FadeRate, World.RealFrameTime);
        if (mark.Alpha > .01f) mark.LocalPosition = new(PlayerOnScreen, 0);
    }

    bool IsHidden() => CameraManager.Instance is { MainCamera: var camera }
        && (SmokeCloud.IsAbove(Player.Object.Position) || IsCovered(Player.Head, camera) && IsCovered(Player.Chest, camera));

    static bool IsCovered(Vector3 point, Camera camera)
    {
        const float gap = .05f;                                   // the next ray starts this far behind a surface that isn't drawn
        var eye = camera.Object.Position;
        var (direction, length) = (Vector3.Normalize(point - eye), Vector3.Distance(eye, point));
        float from = 0;
        while (from < length && World.Physics.RayCast(eye + direction * from, direction, length - from, GameLayers.Opaque, out var hit))
        {
            if (IsDrawn(hit.Point)) return true;
            from += hit.Distance + gap;
        }
        return false;

        // Scenery beyond the edge of the arena isn't drawn where it would hide the ground from a camera outside.
        bool IsDrawn(Vector3 place) => !IsCut(place.X, camera.UnobstructedArea.X, eye.X, place.Y)
            && !IsCut(place.Z, camera.UnobstructedArea.Y, eye.Z, place.Y);
        bool IsCut(float place, float edge, float from, float height) => MathF.Abs(place) > edge
            && height * (MathF.Abs(from) - edge) > eye.Y * (MathF.Abs(place) - edge);
    }
}
