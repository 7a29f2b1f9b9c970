using System.Numerics;
using Engine;
using Game.Modes;
using Game.Player;

namespace Game.Control.Cameras;

/// <summary>A camera's place and how much it sees.</summary>
public readonly record struct CameraView(Pose Pose, float FieldOfView);

/// <summary>Where the camera of each mode is, for a player who stands there and looks that way.</summary>
static class CameraViews
{
    static readonly Vector3 shoulderOffset = new(1.35f, .2f, -5.2f);
    const float PortraitOffset = .75f;                                // or he would stand outside an upright window
    const float TopHeight = 31, TopBehind = 19;

    public static CameraView Of(CameraMode mode, PlayerManager player, CameraArm arm, float aspect = 2) => mode switch
    {
        CameraMode.FPS => new(new(player.Eye, player.PlayerRotation.View), 65),
        CameraMode.ThirdPerson =>
            new(arm.PlaceCamera(player.Eye, player.Eye + new Vector3(0, .55f, 0), player.PlayerRotation.View,
                aspect < 1 ? shoulderOffset with { X = PortraitOffset } : shoulderOffset, player.Object), 56),
        _ => TopView(player.Object.Position, player.PlayerRotation.Yaw),
    };

    public static CameraView TopView(Vector3 place, float yaw)
    {
        var turned = Rotations.Yaw(yaw);
        var centre = place + turned.Forward() * 5;
        var eye = centre + new Vector3(0, TopHeight, 0) - turned.Forward() * TopBehind;
        return new(new(eye, Rotations.Towards(centre - eye)), 44);
    }
}
