using System.Numerics;
using Engine;
using Game.Core;
using Game.Player;

namespace Game.Control.Cameras;

/// <summary>
/// Shows a dead player their own body, and more of the ground in front of it than behind it, since most killers are there. The camera
/// moves from where it was to a place behind and above the body. It only looks for another place if the body has been thrown out of view.
/// While something hides the body, it moves faster.
/// </summary>
/// <param name="player">The dead player.</param>
/// <param name="camera">Camera at the moment of death.</param>
/// <param name="heading">Direction in which the player looked.</param>
sealed class DeathCamera(PlayerManager player, Pose camera, float heading)
{
    Vector3? chosen;
    float rate;

    public CameraView View()
    {
        const float moveRate = 2, hiddenRate = 6, turnRate = 5, maxTurn = 160, besideBody = .5f, degreesAboveBody = 10;
        float time = World.Current.RealFrameTime, ease = Smoothing.Share(turnRate, time);
        var body = player.Chest;
        if (chosen is not { } place || !Sees(place)) chosen = place = FindPlace();
        rate += ((Sees(camera.Position) ? moveRate : hiddenRate) - rate) * ease;
        var position = Vector3.Lerp(camera.Position, place, Smoothing.Share(rate, time));
        Vector3 now = Rotations.Angles(camera.Rotation), wanted = Rotations.Angles(Rotations.Towards(body - position));
        wanted.X -= degreesAboveBody;
        if (new Vector2(body.X - position.X, body.Z - position.Z).Length() < besideBody) wanted.Y = now.Y;
        camera = new(position, Rotations.Euler(now.X + (wanted.X - now.X) * ease,
            now.Y + Math.Clamp(Rotations.Wrap(wanted.Y - now.Y) * ease, -maxTurn * time, maxTurn * time)));
        return new(camera, CameraViews.ThirdPersonFieldOfView);
    }

    /// <summary>True if no wall is between the body and a camera at this place.</summary>
    bool Sees(Vector3 place) => CameraPath.FreeShare(player.Chest, place - player.Chest, player.Object) == 1;

    /// <summary>The place behind and above the body, or the nearest one around it with as much room.</summary>
    Vector3 FindPlace()
    {
        const int directions = 12;
        const float clearlyBetter = .1f, detour = .5f;
        var body = player.Chest;
        body.Y = Math.Min(body.Y, player.Object.Position.Y + .8f); // it will fall to the ground
        var (best, mostRoom) = (camera.Position, 0f);
        for (int i = 0; i < directions && mostRoom < 1; i++)
        {
            float turn = (i + 1) / 2 * (i % 2 == 0 ? 360f : -360f) / directions;
            var path = Vector3.Transform(new(2, 5.5f, -7), Rotations.Yaw(heading + turn));
            float room = CameraPath.FreeShare(body, path, player.Object);
            var place = body + path * room;
            if (CameraPath.FreeShare(camera.Position, place - camera.Position, player.Object) < 1) room *= detour;
            if (HasWallBeside(place, body)) room *= detour;
            if (i > directions / 2) room *= detour;               // the body would be out of view while the camera turns round
            if (room > mostRoom + clearlyBetter || room == 1) (best, mostRoom) = (place, room);
        }
        return best;
    }

    /// <summary>True if a wall beside a camera that looks at the body would fill much of the picture.</summary>
    static bool HasWallBeside(Vector3 place, Vector3 body)
    {
        const float ahead = .4f, side = 2;
        var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, body - place) + new Vector3(1e-5f, 0, 0)) * side;
        var middle = Vector3.Lerp(place, body, ahead);
        return World.Current.Physics.Blocked(place, middle + right, GameLayers.Solid)
            || World.Current.Physics.Blocked(place, middle - right, GameLayers.Solid);
    }
}
