using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Drawing;

namespace Game.Guns;

/// <summary>
/// How a weapon looks and is handled, along z with the muzzle ahead. Content offers one as "Gun/" and the weapon's id. Shots
/// leave its muzzles in turn.
/// </summary>
public sealed record GunLook(Mesh Body, Handling Handling, params Vector3[] Muzzles)
{
    static readonly GunLook none = new(new Mesh([], []), Handling.Rifle, new Vector3(0, 0, .8f));

    /// <summary>A second way to hold it; null where there is but one.</summary>
    public Handling? OtherGrip { get; init; }

    /// <summary>What moves on it. Their meshes are built where they sit at rest.</summary>
    public GunPart[] Parts { get; init; } = [];

    /// <summary>What one sees flying, its point at the origin; null for bullets.</summary>
    public Mesh? Missile { get; init; }

    /// <summary>The sound of what turns in it as long as it is held.</summary>
    public string? Hum { get; init; }

    /// <summary>How high above the middle one looks over it.</summary>
    public float SightHeight { get; init; } = .24f;

    /// <summary>How far to the right of the middle that is.</summary>
    public float SightOffset { get; init; }

    /// <summary>Degrees that it leans aside when one aims, where it would stand before what one looks at.</summary>
    public float Lean { get; init; }

    /// <summary>Degrees that one sees through its scope; null when one looks over it.</summary>
    public float? Scope { get; init; }

    /// <summary>Where its owner sees it when he isn't aiming, from his eyes.</summary>
    public Vector3 Hip { get; init; } = new(.32f, -.33f, .92f);

    /// <summary>Stands for a weapon that nobody has modelled.</summary>
    public static GunLook Of(int weaponId) => Resources.Load<GunLook>("Gun/" + weaponId) ?? Resources.Load<GunLook>("Gun/0") ?? none;
}

/// <summary>A part that moves by itself: a magazine, a slide, barrels.</summary>
public sealed record GunPart(Mesh Mesh, PartMotion Motion)
{
    /// <summary>The middle and size of what stops shots; null for a part that doesn't.</summary>
    public (Vector3 Middle, Vector3 Size)? Shield { get; init; }
}

/// <summary>How far a part is off its place at a moment; null while it isn't there.</summary>
public delegate Pose? PartMotion(in GunMoment now);

/// <summary>What is happening to a gun, for the parts that move with it.</summary>
/// <param name="Share">0 to 1 through the motion.</param>
/// <param name="Turned">Degrees that barrels have turned.</param>
public readonly record struct GunMoment(Motion Motion, float Share, HandPose Hands, int Rounds, float Turned);
