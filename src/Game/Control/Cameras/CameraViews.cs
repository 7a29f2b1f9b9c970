using System.Numerics;
using Engine;
using Game.Player;
using Game.Player.Movement;
using Game.Weapons;

namespace Game.Control.Cameras;

/// <summary>Pose and field of view in degrees of a camera, and the distance in front of it that isn't drawn.</summary>
public readonly record struct CameraView(Pose Pose, float FieldOfView, float Hidden = 0);

/// <summary>Position and field of view of the camera in each view.</summary>
static class CameraViews
{
    /// <summary>Field of view in first person when not aiming, in degrees.</summary>
    const float FirstPersonFieldOfView = 65;

    /// <summary>Field of view over the shoulder and for spectators, in degrees.</summary>
    public const float ThirdPersonFieldOfView = 56;

    const float PortraitOffset = .75f;                            // keeps the player visible in portrait windows
    const float TopHeight = 31, TopBehind = 19;

    public static CameraView Of(CameraMode mode, PlayerManager player, CameraArm arm, float aspect = 2) => mode switch
    {
        CameraMode.FPS => new(new(player.Eye, player.PlayerRotation.View), FirstPersonFieldOfView),
        CameraMode.ThirdPerson => new(OverShoulder(player, player.PlayerRotation.View, arm, aspect), ThirdPersonFieldOfView),
        _ => TopView(player.Object.Position with { Y = arm.FollowGround(player) }, player.PlayerRotation.Yaw),
    };

    public static Pose OverShoulder(PlayerManager player, Quaternion view, CameraArm arm, float aspect) =>
        arm.PlaceCamera(player.Eye, view,
            PlayerRotation.CameraOffset with { X = aspect < 1 ? PortraitOffset : PlayerRotation.CameraOffset.X }, player.Object);

    /// <param name="overhead">0 for the usual view. Near 1, the camera is lower and right above the position, where it sees more.</param>
    public static CameraView TopView(Vector3 position, float yaw, float overhead = 0)
    {
        var forward = Rotations.Yaw(yaw).Forward() * (1 - overhead);
        var centre = position + forward * 5;
        var eye = centre + new Vector3(0, TopHeight * (1 - overhead * .35f), 0) - forward * TopBehind;
        return new(new(eye, Rotations.Towards(centre - eye)), 44);
    }
}
