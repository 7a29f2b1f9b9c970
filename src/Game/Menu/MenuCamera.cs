using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Interface;

namespace Game.Menu;

/// <summary>
/// A camera view, relative to the fighter: position, height of the point it looks at, and rotation around the fighter.
/// </summary>
/// <param name="CoveredShare">Share of a portrait window that lists cover from below.</param>
public readonly record struct MenuView(float Side, float Height, float Distance, float TargetHeight, float Yaw = 0, float CoveredShare = 0)
{
    public static readonly MenuView Home = new(-1, 2.7f, 7.2f, 2.45f, CoveredShare: .4f), Gun = new(-.45f, 3, 5, 2.6f, CoveredShare: .4f),
        Body = new(-.35f, 2.3f, 8.2f, 1.95f, CoveredShare: .3f), Roofs = new(0, 6, 14, 11.2f, -60);

    /// <summary>Interpolates towards another view.</summary>
    public MenuView Towards(in MenuView to, float share) => new(Side + (to.Side - Side) * share, Height + (to.Height - Height) * share,
        Distance + (to.Distance - Distance) * share, TargetHeight + (to.TargetHeight - TargetHeight) * share, Yaw + (to.Yaw - Yaw) * share,
        CoveredShare + (to.CoveredShare - CoveredShare) * share);
}

/// <summary>Moves smoothly to the view of the current page, with a slight sway.</summary>
public sealed class MenuCamera(Vector3 fighterPosition, float heading) : Singleton<MenuCamera>
{
    const float FollowRate = 7;

    /// <summary>Extra distance in a portrait window, where the fighter is centred.</summary>
    const float PortraitDistance = .8f;

    /// <summary>Half the visible height at a distance of 1.</summary>
    const float HalfHeightPerUnit = .344f;

    /// <summary>Limits of the pitch. Lower values would put the camera below the ground.</summary>
    const float MinPitch = -12, MaxPitch = 55;

    MenuView current;
    bool isMoving;

    /// <summary>The view to move to. The first one applies immediately.</summary>
    public MenuView View
    {
        get;
        set
        {
            field = value;
            if (isMoving) return;
            current = value;
            Follow();
        }
    }

    /// <summary>Vertical angle in degrees, set by the player. Positive values look down from above.</summary>
    public float Pitch { get; set => field = Math.Clamp(value, MinPitch, MaxPitch); }

    protected override void OnCreated() => View = MenuView.Home;

    protected override void OnLateFrame()
    {
        isMoving = true;
        current = current.Towards(View, Smoothing.Share(FollowRate, World.RealFrameTime));
        Follow();
    }

    void Follow()
    {
        float t = (float)World.RealTime;
        var rotation = Rotations.Yaw(heading + 172 + current.Yaw + 3 * MathF.Sin(t * .11f));
        var (side, distance, targetHeight) = (current.Side, current.Distance, current.TargetHeight);
        if (MenuUi.IsPortrait)
        {
            (side, distance) = (0, (distance + PortraitDistance) / (1 - .65f * current.CoveredShare));
            targetHeight -= current.CoveredShare * distance * HalfHeightPerUnit;
        }
        var position = fighterPosition + Vector3.Transform(new(side, current.Height + .05f * MathF.Sin(t * .17f), -distance), rotation);
        var camera = Find<Camera>()!;
        camera.TargetDistance = distance;
        // Until the arena is built, the camera draws nothing but the fighter, who isn't below the roofs.
        camera.Enabled = World.Drawing.ShowsScene || View != MenuView.Roofs;
        var target = fighterPosition + Vector3.Transform(new(side, targetHeight, 0), rotation);
        position = target + Vector3.Transform(position - target, Quaternion.CreateFromAxisAngle(Vector3.Transform(Vector3.UnitX, rotation),
            Pitch * Rotations.Degree));
        Object.SetPose(position, Rotations.Towards(target - position));
    }
}
