using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Core;
using Game.Modes;
using Game.Player;
using Game.Weapons.Guns;

namespace Game.Weapons;

/// <summary>Aim and muzzle position of a player in every camera mode.</summary>
public sealed class PlayerAim : Component
{
    /// <summary>Degrees of horizontal aim assist in top view, where players can't aim up or down.</summary>
    const float TopViewAimAssist = 5;

    PlayerManager player = null!;
    Camera? camera;
    ViewModel? viewModel;

    public required HeldGun HeldGun { get; init; }

    /// <summary>Camera mode of the local player. Null for all others.</summary>
    public CameraMode? CameraMode { get; set; }

    /// <summary>True while the camera shows this player's first-person view.</summary>
    public bool IsFirstPerson => CameraMode == Modes.CameraMode.FPS;

    public Vector3 Muzzle => IsFirstPerson && viewModel.Exists() ? viewModel.Muzzle : HeldGun.Muzzle;

    /// <summary>Aims through the camera of this device.</summary>
    public void UseCamera(Camera mainCamera, ViewModel weapon) => (camera, viewModel) = (mainCamera, weapon);

    protected override void OnCreated() => player = Find<PlayerManager>()!;

    /// <summary>Origin and direction of the next shot. Obstacles between the eyes and the crosshair's target stop it.</summary>
    public (Vector3 Origin, Vector3 Direction) ShotRay
    {
        get
        {
            var eye = player.Eye;
            return (eye, CameraMode switch
            {
                Modes.CameraMode.ThirdPerson when camera.Exists() => Vector3.Normalize(PointUnderCrosshair(camera.Object, eye) - eye),
                Modes.CameraMode.TopView => TopViewDirection(eye),
                _ => player.PlayerRotation.Forward,
            });
        }
    }

    /// <summary>Throwing direction. Level in top view, where pitch isn't visible.</summary>
    public Vector3 ThrowDirection => CameraMode == Modes.CameraMode.TopView
        ? Rotations.Yaw(player.PlayerRotation.Yaw).Forward() : player.PlayerRotation.Forward;

    /// <summary>Point under the third-person crosshair. The search starts next to the player, so it ignores what is behind them.</summary>
    Vector3 PointUnderCrosshair(SceneObject camera, Vector3 eye)
    {
        var forward = camera.Forward;
        var from = camera.Position + forward * Math.Max(0, Vector3.Dot(eye - camera.Position, forward) + .6f);
        return World.Physics.RayCast(from, forward, 300, GameLayers.Shootable, out var hit, Object) ? hit.Point : from + forward * 300;
    }

    /// <summary>Direction along the ground, or towards an opponent near it.</summary>
    Vector3 TopViewDirection(Vector3 eye)
    {
        var forward = Rotations.Yaw(player.PlayerRotation.Yaw).Forward();
        float nearest = float.MaxValue;
        var best = forward;
        foreach (var other in MatchBase.Instance!.Players)
        {
            if (other == player || !other.Exists() || !other.IsAlive() || !player.IsOpponentOf(other)) continue;
            var offset = other.Chest - eye;
            float distance = (offset with { Y = 0 }).Length();
            float angle = MathF.Abs(Rotations.Wrap(Rotations.Angles(Rotations.Towards(offset)).Y - player.PlayerRotation.Yaw));
            if (angle > TopViewAimAssist || distance > nearest || World.Physics.Blocked(eye, other.Chest, GameLayers.Opaque)) continue;
            nearest = distance;
            best = Vector3.Normalize(offset);
        }
        return best;
    }
}
