using System.Numerics;
using Engine;
using Game.Core;
using Game.Player;
using Game.Weapons.Explosives;
using Game.Weapons.Guns;
using Game.Weapons.Scenery;

namespace Game.Weapons;

/// <summary>Aim and muzzle position of a player in every camera mode.</summary>
public sealed class PlayerAim : Component
{
    /// <summary>
    /// Units by which a melee attack is lower than a shot if it hits a target there. Players who run duck a little, so a level shot passes
    /// over them.
    /// </summary>
    const float MeleeBelowShot = .2f;

    PlayerManager player = null!;

    public required HeldGun HeldGun { get; init; }

    /// <summary>The weapon in the hands of the local player, while their camera shows it instead of their body.</summary>
    public ViewModel? ViewModel { get; set; }

    /// <summary>Position of the third-person camera relative to the eyes, in the direction of view.</summary>
    public Vector3 CameraOffset { get; set; }

    /// <summary>Camera mode of the local player. Null for all others.</summary>
    public CameraMode? CameraMode { get; set; }

    /// <summary>True while the camera shows this player's first-person view.</summary>
    public bool IsFirstPerson => CameraMode == Weapons.CameraMode.FPS;

    public Vector3 Muzzle => ViewModel.Exists() ? ViewModel.Muzzle : HeldGun.Muzzle;

    protected override void OnCreated() => player = Find<PlayerManager>()!;

    /// <summary>Origin and direction of the next shot. Obstacles between the eyes and the crosshair's target stop it.</summary>
    public (Vector3 Origin, Vector3 Direction) ShotRay
    {
        get
        {
            Vector3 eye = player.Eye, lower = eye - Vector3.UnitY * MeleeBelowShot;
            var direction = Vector3.Normalize(CameraMode switch
            {
                Weapons.CameraMode.ThirdPerson => PointUnderCrosshair(eye, player.PlayerRotation.View) - eye,
                Weapons.CameraMode.TopView => TopViewMark.Point - eye,
                _ => player.PlayerRotation.Forward,
            });
            bool isLower = player.WeaponManager is { Gun.Handling.IsMelee: true, CurrentWeapon: { } blade }
                && IsTargetWithin(blade.Parameters.Range, lower, direction);
            return (isLower ? lower : eye, direction);
        }
    }

    /// <summary>Point marked by the crosshair in top view, and whether it is an opponent or a barrel.</summary>
    public (Vector3 Point, bool IsTarget) TopViewMark => TopViewAim.Find(player);

    /// <summary>
    /// Pitch and yaw in degrees that other devices show: the gun and its laser sight point to the crosshair's target, whatever the camera.
    /// </summary>
    internal (float Pitch, float Yaw) ShownView
    {
        get
        {
            const float nearest = 8;                              // for nearer targets, the body would turn far to the side
            var (rotation, eye) = (player.PlayerRotation, player.Eye);
            var direction = rotation.SteadyView.Forward();
            if (CameraMode == Weapons.CameraMode.ThirdPerson)
            {
                var path = PointUnderCrosshair(eye, rotation.SteadyView) - eye;
                direction = path + direction * Math.Max(0, nearest - path.Length());
            }
            else if (CameraMode == Weapons.CameraMode.TopView && TopViewMark is (var target, true)) direction = target - eye;
            else return (rotation.Pitch, rotation.Yaw);
            var angles = Rotations.Angles(Rotations.Towards(direction));
            return (angles.X, angles.Y);
        }
    }

    /// <summary>Throwing direction: towards the crosshair. In top view, the throw also lands there.</summary>
    public Vector3 ThrowDirection
    {
        get
        {
            if (CameraMode == Weapons.CameraMode.TopView && ThrowController.DirectionTo(player.Eye, TopViewMark.Point) is { } arc)
                return arc;
            const float distance = ThrowController.CoverDistance;
            var (eye, direction) = ShotRay;
            var ahead = player.PlayerRotation.Forward;
            // The crosshair over the shoulder may be on a corner right beside the player, who looks past it.
            return Projectile.IsFartherFree(eye, ahead * distance, eye, direction * distance) && !IsTargetWithin(distance, eye, direction)
                ? ahead : direction;
        }
    }

    bool IsTargetWithin(float distance, Vector3 eye, Vector3 direction) =>
        World.Physics.RayCast(eye, direction, distance, GameLayers.Shootable, out var hit, Object)
        && (PlayerManager.Of(hit.Object) is not null || hit.Object.Find<ExplosiveBarrel>() is not null);

    /// <summary>Point under the third-person crosshair. The search starts next to the player, so it ignores what is behind them.</summary>
    public Vector3 PointUnderCrosshair(Vector3 eye, Quaternion view)
    {
        const float start = .6f, range = 300, pointBlank = 4;
        var forward = view.Forward();
        Vector3 beside = eye + Vector3.Transform(CameraOffset with { Z = 0 }, view), from = beside + forward * start;
        // An opponent who touches the player, such as on stairs, can begin before the start.
        bool hasHit = World.Physics.RayCast(beside, forward, start, GameLayers.Bodies, out var hit, Object)
            || World.Physics.RayCast(from, forward, range, GameLayers.Shootable, out hit, Object);
        var point = hasHit ? hit.Point : from + forward * range;
        if (hasHit && PlayerManager.Of(hit.Object) is not null) return point;
        // The eyes are beside the camera, so a player who isn't under the crosshair may be in the way. The shot passes them as closely as
        // the crosshair, except right in front of the shooter.
        var path = point - eye;
        float length = path.Length();
        return World.Physics.RayCast(eye, path / length, length, GameLayers.Shootable, out var obstacle, Object)
            && obstacle.Distance > pointBlank && PlayerManager.Of(obstacle.Object) is { } other
            ? from + forward * Vector3.Dot(other.Chest - from, forward) : point;
    }
}
