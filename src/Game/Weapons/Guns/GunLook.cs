using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Drawing;

namespace Game.Weapons.Guns;

/// <summary>
/// Model of a weapon and how it is held. It points along z. Loaded from "Gun/{weapon id}". With several muzzles, shots alternate between
/// them.
/// </summary>
public sealed record GunLook(Mesh Body, ItemGrip Grip, params Vector3[] Muzzles)
{
    static readonly GunLook none = new(new Mesh([], []), ItemGrip.Rifle, new Vector3(0, 0, .8f));

    /// <summary>Second grip, or null.</summary>
    public ItemGrip? SecondGrip { get; init; }

    /// <summary>Moving parts, with meshes modelled in rest position.</summary>
    public GunPart[] Parts { get; init; } = [];

    /// <summary>Projectile model with its tip at the origin, or null for bullets.</summary>
    public Mesh? Projectile { get; init; }

    /// <summary>Looped sound while the weapon is held.</summary>
    public string? HeldSound { get; init; }

    /// <summary>Height of the sight above the weapon's origin.</summary>
    public float SightHeight { get; init; } = .24f;

    /// <summary>Horizontal offset of the sight, positive to the right.</summary>
    public float SightOffset { get; init; }

    /// <summary>Roll in degrees while aiming, for weapons that would otherwise block the view.</summary>
    public float AimRoll { get; init; }

    /// <summary>Field of view through the scope in degrees, or null without a scope.</summary>
    public float? ScopeFieldOfView { get; init; }

    /// <summary>Position in first person relative to the eyes, when not aiming.</summary>
    public Vector3 HipPosition { get; init; } = new(.32f, -.33f, .92f);

    /// <summary>Offset in first person during a reload. It shows both hands without covering the crosshair.</summary>
    public Vector3 ReloadOffset { get; init; } = new(.03f, .09f, .34f);

    /// <summary>Look of a weapon. Weapons without a model use a placeholder.</summary>
    public static GunLook Of(int weaponId) => Resources.TryLoad<GunLook>("Gun/" + weaponId) ?? Resources.Load<GunLook>("Gun/0") ?? none;
}

/// <summary>A moving part of a weapon, such as a magazine, slide or barrel.</summary>
public sealed record GunPart(Mesh Mesh, PartMotion Motion)
{
    /// <summary>Meshes with 0, 1, 2 and more visible rounds, which replace the mesh.</summary>
    public Mesh[] Loaded { get; init; } = [];

    /// <summary>Fraction of a reload after which the part shows all rounds, such as a new magazine.</summary>
    public float FullFrom { get; init; } = 1;

    internal Mesh MeshFor(in GunState state) => Loaded.Length == 0 ? Mesh
        : state.Motion.IsReload() && state.Progress > FullFrom ? Loaded[^1] : Loaded[Math.Min(state.ClipAmmo, Loaded.Length - 1)];

    /// <summary>Centre and size of a collider that blocks shots, or null.</summary>
    public (Vector3 Middle, Vector3 Size)? ShieldBox { get; init; }
}

/// <summary>Returns a part's offset from its rest position, or null while it is hidden.</summary>
public delegate Pose? PartMotion(in GunState state);

/// <summary>Current state of a weapon, for its moving parts.</summary>
/// <param name="Progress">Progress of the motion, from 0 to 1.</param>
/// <param name="BarrelAngle">Rotation of the barrels, in degrees.</param>
/// <param name="Muzzle">Index of the muzzle that fired last.</param>
public readonly record struct GunState(Motion Motion, float Progress, HandPose Hands, int ClipAmmo, float BarrelAngle, int Muzzle = 0);
