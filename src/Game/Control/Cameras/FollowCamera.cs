using System.Numerics;
using Engine;
using Game.Core;
using Game.Player;

namespace Game.Control.Cameras;

/// <summary>
/// Shows a spectator another player from behind and high above, or as high as a roof allows. Beside walls, the camera looks down more
/// steeply.
/// </summary>
sealed class FollowCamera(PlayerManager watched)
{
    /// <summary>Minimum distance to the watched player. Nearer, the camera would be inside their body.</summary>
    const float MinDistance = 2.5f;

    /// <summary>Height above the player, distance behind them, and length of the path to the camera. 0 before the first frame.</summary>
    float height, behind, away;

    float secondsHidden;

    public PlayerManager Watched => watched;

    public CameraView View(float heading)
    {
        const float farthest = 10, nearest = 2, highest = 20, lowest = 3, riseRate = .5f, sinkRate = 3, steepenRate = 5;
        float time = World.Current.RealFrameTime;
        float above = World.Current.Physics.RayCastObstacles(Middle, Vector3.UnitY, highest, GameLayers.Solid, out var roof, watched.Object)
            ? Math.Max(lowest, roof.Distance - CameraPath.WallGap) : highest;
        height = height == 0 ? above : Smoothing.Approach(height, above, above < height ? sinkRate : riseRate, time);
        float room = farthest;
        while (room > nearest && FreeDistance(PathOf(room)) < PathOf(room).Length()) room -= nearest;
        behind = behind == 0 ? room : Smoothing.Approach(behind, room, room < behind ? steepenRate : riseRate, time);
        return ViewAlong(PathOf(behind));

        Vector3 PathOf(float distance) => Vector3.Transform(new(0, height, -distance), Rotations.Yaw(heading));
    }

    /// <summary>
    /// View of a player from the end of a path. What hides the player for a moment is ignored. What hides them longer isn't drawn,
    /// while the camera moves in front of it.
    /// </summary>
    CameraView ViewAlong(Vector3 path)
    {
        const float patience = .5f, approachRate = 2, returnRate = 1.5f, headroom = 1.7f;
        float time = World.Current.RealFrameTime, length = path.Length(), free = FreeDistance(path);
        float wanted = Math.Max(free, MinDistance);
        if (away == 0) away = wanted;
        secondsHidden = free < away ? secondsHidden + time : 0;
        if (free >= away || secondsHidden > patience)
            away = Smoothing.Approach(away, wanted, free < away ? approachRate : returnRate, time);
        away = Math.Min(away, length);
        return new(new(Middle + path * (away / length), Rotations.Towards(-path)), CameraViews.ThirdPersonFieldOfView,
            secondsHidden > patience ? away - Math.Max(free, headroom) : 0);
    }

    /// <summary>Point that doesn't sway with the player's steps, unlike their chest.</summary>
    Vector3 Middle => watched.Object.Position + new Vector3(0, 2, 0);

    /// <summary>Distance from a player at which a camera on this path sees them.</summary>
    float FreeDistance(Vector3 path) => path.Length() * CameraPath.FreeShare(Middle, Middle + path, watched);
}
