using System.Numerics;
using Engine;
using Game.Match;

namespace Game.Control.Cameras;

/// <summary>Top-view camera that dead players can move freely: one stick moves it, the other turns it.</summary>
sealed class FreeCamera
{
    const float StickDistance = 12, SmoothTime = .75f, TurnSpeed = 110, TouchTurn = .12f;

    Vector2 position, speed;
    float height, heading;
    bool mustReleaseStick;

    /// <summary>True while the camera moves freely instead of following a player.</summary>
    public bool IsActive { get; private set; }

    /// <summary>The place that the free camera shows, where the spectator hears from.</summary>
    public SceneObject Focus { get; } = new("free camera");

    /// <summary>Follows players again. A stick or key that is still held, as when players die while running, doesn't move it.</summary>
    public void Stop() => (IsActive, mustReleaseStick) = (false, true);

    /// <summary>View from above the watched player, until the spectator moves the stick.</summary>
    public CameraView View(Vector3 watched, float yaw, float overhead)
    {
        var input = World.Current.Input;
        var stick = new Vector2(input.Axis("MoveHorizontal"), input.Axis("MoveVertical"));
        mustReleaseStick &= stick != default;
        if (!IsActive)
        {
            if (stick == default || mustReleaseStick) return CameraViews.TopView(watched, yaw, overhead);
            (IsActive, position, height, speed, heading) = (true, new(watched.X, watched.Z), watched.Y, default, yaw);
        }
        float time = World.Current.RealFrameTime;
        heading = Rotations.Wrap(heading + input.Axis("LookHorizontal") * TurnSpeed * time + input.TouchDelta.X * TouchTurn);
        var offset = Vector3.Transform(new(stick.X, 0, stick.Y), Rotations.Yaw(heading)) * StickDistance;
        MoveTowards(position + new Vector2(offset.X, offset.Z), time);
        var half = GameManager.Instance!.Plan.HalfSize;
        position = Vector2.Clamp(position, -half, half);
        Focus.Position = new(position.X, height, position.Y);
        return CameraViews.TopView(Focus.Position, heading, overhead);
    }

    /// <summary>Follows the target like a critically damped spring, independently of the frame rate.</summary>
    void MoveTowards(Vector2 target, float time)
    {
        const float stiff = 2 / SmoothTime;
        Vector2 offset = position - target, pull = (speed + offset * stiff) * time;
        float decay = MathF.Exp(-stiff * time);
        speed = (speed - pull * stiff) * decay;
        position = target + (offset + pull) * decay;
    }
}
