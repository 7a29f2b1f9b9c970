using System.Numerics;
using Engine;
using Engine.Drawing;
using Game.Core;
using Game.Modes;
using Game.Player;
using Game.Weapons.Explosives;
using Game.Weapons.Guns;

namespace Game.Weapons;

/// <summary>Aim and muzzle position of a player in every camera mode.</summary>
public sealed class PlayerAim : Component
{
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
                Modes.CameraMode.TopView => Vector3.Normalize(TopViewMark.Point - eye),
                _ => player.PlayerRotation.Forward,
            });
        }
    }

    /// <summary>Point marked by the crosshair in top view, and whether it is an opponent or a barrel.</summary>
    public (Vector3 Point, bool IsTarget) TopViewMark => TopViewAim.Find(player);

    /// <summary>Throwing direction. In top view, the throw lands where the crosshair is.</summary>
    public Vector3 ThrowDirection => CameraMode == Modes.CameraMode.TopView
        && ThrowController.DirectionTo(player.Eye, TopViewMark.Point) is { } direction ? direction : player.PlayerRotation.Forward;

    /// <summary>Point under the third-person crosshair. The search starts next to the player, so it ignores what is behind them.</summary>
    Vector3 PointUnderCrosshair(SceneObject camera, Vector3 eye)
    {
        var forward = camera.Forward;
        var from = camera.Position + forward * Math.Max(0, Vector3.Dot(eye - camera.Position, forward) + .6f);
        return World.Physics.RayCast(from, forward, 300, GameLayers.Shootable, out var hit, Object) ? hit.Point : from + forward * 300;
    }
}
