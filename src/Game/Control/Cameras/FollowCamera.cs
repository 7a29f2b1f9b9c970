using System.Numerics;
using Engine;
using Game.Player;

namespace Game.Control.Cameras;

/// <summary>
/// Shows a spectator another player from behind and high above, or as high as a roof allows. Beside walls, the camera looks down more
/// steeply. What still hides the player for more than a moment isn't drawn.
/// </summary>
sealed class FollowCamera(PlayerManager watched)
{
    /// <summary>Height above the player and distance behind them. 0 before the first frame.</summary>
    float height, behind;

    float secondsHidden;

    public PlayerManager Watched => watched;

    public CameraView View(float heading)
    {
        const float farthest = 10, nearest = 2, highest = 20, lowest = 3, riseRate = .5f, sinkRate = 3, steepenRate = 5;
        const float patience = .5f, headroom = 1.7f;
        float time = World.Current.RealFrameTime, above = Math.Max(lowest, FreeDistance(Vector3.UnitY * highest));
        height = height == 0 ? above : Smoothing.Approach(height, above, above < height ? sinkRate : riseRate, time);
        float room = farthest;
        while (room > nearest && FreeDistance(PathOf(room)) < PathOf(room).Length()) room -= nearest;
        behind = behind == 0 ? room : Smoothing.Approach(behind, room, room < behind ? steepenRate : riseRate, time);
        var path = PathOf(behind);
        float length = path.Length(), free = FreeDistance(path);
        secondsHidden = free < length ? secondsHidden + time : 0;
        return new(new(Middle + path, Rotations.Towards(-path)), CameraViews.ThirdPersonFieldOfView,
            secondsHidden > patience ? length - Math.Max(free, headroom) : 0);

        Vector3 PathOf(float distance) => Vector3.Transform(new(0, height, -distance), Rotations.Yaw(heading));
    }

    /// <summary>Point that doesn't sway with the player's steps, unlike their chest.</summary>
    Vector3 Middle => watched.Object.Position + new Vector3(0, 2, 0);

    /// <summary>Distance from a player at which a camera on this path sees them.</summary>
    float FreeDistance(Vector3 path) => path.Length() * CameraPath.FreeShare(Middle, path, watched.Object);
}
