using System.Numerics;
using Engine;
using Game.Match;

namespace Game.Control.Cameras;

/// <summary>From above, a dead player may look about wherever he likes: the stick moves the view, the other one turns it.</summary>
sealed class FreeLook
{
    const float Ahead = 12, SmoothTime = .75f, Turns = 110, Drag = .12f;

    Vector2 place, speed;
    float heading;

    /// <summary>True while the camera moves freely instead of following a player.</summary>
    public bool IsOn { get; set; }

    /// <summary>View from above the watched player, until the spectator moves the stick.</summary>
    public CameraView View(Vector3 watched, float yaw)
    {
        var input = World.Current.Input;
        var push = new Vector2(input.Axis("HudHorizontal"), input.Axis("HudVertical"));
        if (!IsOn)
        {
            if (push == default) return CameraViews.Above(watched, yaw);
            (IsOn, place, speed, heading) = (true, new(watched.X, watched.Z), default, yaw);
        }
        float time = World.Current.RealFrameTime;
        heading = Rotations.Wrap(heading + input.Axis("HudHorizontal1") * Turns * time + (input.UsesTouch ? input.MouseDelta.X * Drag : 0));
        var way = Vector3.Transform(new(push.X, 0, push.Y), Rotations.Yaw(heading)) * Ahead;
        Chase(place + new Vector2(way.X, way.Z), time);
        var half = GameManager.Instance!.Plan.HalfSize;
        place = Vector2.Clamp(place, -half, half);
        return CameraViews.Above(new(place.X, 0, place.Y), heading);
    }

    /// <summary>As a spring that never swings beyond its aim, the same at any frame rate.</summary>
    void Chase(Vector2 aim, float time)
    {
        const float stiff = 2 / SmoothTime;
        Vector2 off = place - aim, pull = (speed + off * stiff) * time;
        float left = MathF.Exp(-stiff * time);
        speed = (speed - pull * stiff) * left;
        place = aim + (off + pull) * left;
    }
}
