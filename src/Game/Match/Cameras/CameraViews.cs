using System.Numerics;
using Engine;
using Game.Core;
using Game.Player;

namespace Game.Match.Cameras;

/// <summary>A camera's place and how much it sees.</summary>
public readonly record struct CameraView(Pose Pose, float FieldOfView);

/// <summary>Where the camera of each mode is, for a player who stands there and looks that way.</summary>
static class CameraViews
{
    static readonly Vector3 shoulder = new(1.35f, .2f, -5.2f);
    const float FromWall = .4f, Flattest = .25f;
    const float TopHeight = 31, TopBehind = 19;

    public static CameraView Of(CameraMode mode, PlayerManager player) => mode switch
    {
        CameraMode.FPS => new(new(player.Eye, player.PlayerRotation.View), 65),
        CameraMode.ThirdPerson => new(Behind(player.Eye + new Vector3(0, .55f, 0), player.PlayerRotation.View, shoulder, player), 56),
        _ => new(Above(player.Object.Position, player.PlayerRotation.Yaw), 44),
    };

    /// <summary>Away from a point, but never through a wall.</summary>
    public static Pose Behind(Vector3 about, Quaternion view, Vector3 offset, PlayerManager player)
    {
        var way = Vector3.Transform(offset, view);
        float length = way.Length();
        way /= length;
        if (World.Current.Physics.Ray(about, way, length + FromWall / Flattest, GameLayers.Solid, out var wall, player.Object))
        {
            // So far from the wall itself: who comes to it at a flat angle has to stop earlier.
            float back = FromWall / Math.Max(Flattest, -Vector3.Dot(way, wall.Normal));
            length = Math.Clamp(wall.Distance - back, Math.Min(FromWall, length), length);
        }
        return new(about + way * length, view);
    }

    public static Pose Above(Vector3 place, float yaw)
    {
        var turned = Turn.Yaw(yaw);
        var centre = place + turned.Forward() * 5;
        var eye = centre + new Vector3(0, TopHeight, 0) - turned.Forward() * TopBehind;
        return new(eye, Turn.Towards(centre - eye));
    }
}
