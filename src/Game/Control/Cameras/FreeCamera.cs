using System.Numerics;
using Engine;
using Game.Match;

namespace Game.Control.Cameras;

/// <summary>From above, a dead player may look about wherever he likes: the stick moves the view, the other one turns it.</summary>
sealed class FreeCamera
{
    const float StickDistance = 12, SmoothTime = .75f, TurnSpeed = 110, TouchTurn = .12f;

    Vector2 position, speed;
    float heading;

    /// <summary>True while the camera moves freely instead of following a player.</summary>
    public bool IsActive { get; set; }

    /// <summary>View from above the watched player, until the spectator moves the stick.</summary>
    public CameraView View(Vector3 watched, float yaw)
    {
        var input = World.Current.Input;
        var push = new Vector2(input.Axis("HudHorizontal"), input.Axis("HudVertical"));
        if (!IsActive)
        {
            if (push == default) return CameraViews.TopView(watched, yaw);
            (IsActive, position, speed, heading) = (true, new(watched.X, watched.Z), default, yaw);
        }
        float time = World.Current.RealFrameTime;
        heading = Rotations.Wrap(heading + input.Axis("HudHorizontal1") * TurnSpeed * time + (input.UsesTouch
            ? input.MouseDelta.X * TouchTurn : 0));
        var way = Vector3.Transform(new(push.X, 0, push.Y), Rotations.Yaw(heading)) * StickDistance;
        MoveTowards(position + new Vector2(way.X, way.Z), time);
        var half = GameManager.Instance!.Plan.HalfSize;
        position = Vector2.Clamp(position, -half, half);
        return CameraViews.TopView(new(position.X, 0, position.Y), heading);
    }

    /// <summary>As a spring that never swings beyond its aim, the same at any frame rate.</summary>
    void MoveTowards(Vector2 aim, float time)
    {
        const float stiff = 2 / SmoothTime;
        Vector2 off = position - aim, pull = (speed + off * stiff) * time;
        float left = MathF.Exp(-stiff * time);
        speed = (speed - pull * stiff) * left;
        position = aim + (off + pull) * left;
    }
}
