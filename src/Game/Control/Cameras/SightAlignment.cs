using System.Numerics;
using Engine;
using Game.Core;
using Game.Player;

namespace Game.Control.Cameras;

/// <summary>
/// Keeps the crosshair on its target when players over the shoulder begin and stop aiming. The camera is beside their eyes, so the view has
/// to turn. Recoil doesn't count: the view recovers from it.
/// </summary>
sealed class SightAlignment
{
    /// <summary>Distance below which the view turns only for players. For a wall beside the player, it would turn too far.</summary>
    const float NearestThing = 4;

    /// <summary>
    /// Cosine of the angle by which the view turns for an opponent at most. One who touches the player would turn it right round.
    /// </summary>
    const float FarthestTurn = .7f;

    const float BodyWidth = .5f;

    /// <summary>Cosine of the angle within which the player still looks at the same target.</summary>
    const float SameTarget = .9994f;

    /// <summary>Distance at which the eyes and the camera look in the same direction.</summary>
    const float FarAway = 10000;

    /// <summary>Point at which the eyes looked when the player began to aim.</summary>
    Vector3? target;

    /// <summary>Turns the eyes to what is under the crosshair over the shoulder.</summary>
    public void Begin(PlayerManager player)
    {
        var view = player.PlayerRotation.SteadyView;
        var path = player.Aim.PointUnderCrosshair(player.Eye, view) - player.Eye;
        if (path.Length() < NearestThing && !Look(player, Vector3.Normalize(path)).IsPlayer) path = view.Forward() * FarAway;
        target = player.Eye + path;
        player.PlayerRotation.LookTowards(path);
    }

    /// <summary>Keeps the direction of the eyes when the player stops aiming.</summary>
    public void Cancel() => target = null;

    /// <summary>The view over the shoulder whose crosshair is on what the player sees through the sight.</summary>
    public Quaternion ViewOverShoulder(PlayerManager player)
    {
        var view = player.PlayerRotation.SteadyView;
        if (target is not { } point) return view;
        var forward = view.Forward();
        var (distance, isPlayer) = Look(player, forward);
        // Cover may hide the target from the eyes, but not from the camera. Then the view must not turn further with each press.
        float targetDistance = Vector3.Distance(point, player.Eye);
        bool isSameTarget = Vector3.Dot(forward, point - player.Eye) > targetDistance * SameTarget;
        float flat = distance * new Vector2(forward.X, forward.Z).Length(); // on the ground right below, the view would turn round
        if (!isPlayer && (isSameTarget || flat < NearestThing)) distance = Math.Max(targetDistance, NearestThing);
        var turned = ViewWithCentre(forward * distance, player.Aim.CameraOffset);
        bool hasComeNearer = targetDistance > distance + BodyWidth; // an opponent who has run into the line of sight
        return isPlayer && (!isSameTarget || hasComeNearer) && Vector3.Dot(turned.Forward(), forward) < FarthestTurn ? view : turned;
    }

    static (float Distance, bool IsPlayer) Look(PlayerManager player, Vector3 direction)
    {
        const float range = 300;
        return World.Current.Physics.RayCast(player.Eye, direction, range, GameLayers.Shootable, out var hit, player.Object)
            ? (hit.Distance, PlayerManager.Of(hit.Object) is not null) : (range, false);
    }

    /// <summary>View of a camera beside the eyes that shows the end of a path from the eyes in its centre.</summary>
    static Quaternion ViewWithCentre(Vector3 path, Vector3 cameraOffset)
    {
        float flat = new Vector2(path.X, path.Z).Length(), sine = cameraOffset.X / flat;
        if (MathF.Abs(sine) >= 1) return Rotations.Towards(path); // too near to be in the centre of any view
        float ahead = flat * MathF.Sqrt(1 - sine * sine), length = new Vector2(ahead, path.Y).Length();
        float yaw = MathF.Atan2(path.X, path.Z) - MathF.Asin(sine);
        float pitch = MathF.Asin(Math.Clamp(cameraOffset.Y / length, -1, 1)) - MathF.Atan2(path.Y, ahead);
        return Rotations.Euler(pitch / Rotations.Degree, yaw / Rotations.Degree);
    }
}
