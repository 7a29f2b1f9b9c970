using Engine.Animation;
using Game.Core.Tables;

namespace Game.Guns;

/// <summary>What one kind of gun does its own way. Everything else is the same for all, in <see cref="Gun"/>.</summary>
/// <param name="Body">What the upper body does with it.</param>
/// <param name="RefillAt">The share of a reload after which the rounds are in the clip.</param>
/// <param name="Kick">Degrees that a shot throws the view up.</param>
/// <param name="AimFieldOfView">How much one sees through its sight.</param>
public sealed record GunDescription(AnimationSet Body, float RefillAt, float Kick, float AimFieldOfView, string ReadySound = "reload/bolt",
    string OutSound = "reload/out", string InSound = "reload/in")
{
    /// <summary>Shots leave it with fire and smoke.</summary>
    public bool Flashes { get; init; } = true;

    /// <summary>Each shot throws out an empty case.</summary>
    public bool ThrowsCases { get; init; } = true;

    /// <summary>A flame leaves it in place of shots.</summary>
    public bool Sprays { get; init; }

    /// <summary>Aiming draws it; it shoots only when it has been drawn for so many seconds.</summary>
    public float DrawSeconds { get; init; }

    /// <summary>Each is loaded by itself; 0 for what has a clip.</summary>
    public int Barrels { get; init; }

    /// <summary>Whoever aims holds a shield before himself instead, and can't shoot.</summary>
    public bool HasShield => Body == AnimationSet.Shield;

    /// <summary>It strikes no further than an arm reaches.</summary>
    public bool IsMelee => Body == AnimationSet.Blade;

    static readonly GunDescription rifle = new(AnimationSet.Gun, .65f, .55f, 42);
    static readonly GunDescription blade = new(AnimationSet.Blade, 1, .3f, 60) { Flashes = false };

    static readonly Dictionary<WeaponKind, GunDescription> all = new()
    {
        [WeaponKind.Rifle] = rifle,
        [WeaponKind.Generic] = new(AnimationSet.Gun, .6f, .8f, 48),
        [WeaponKind.Akimbo] = new(AnimationSet.Pair, .7f, .5f, 52),
        [WeaponKind.Minigun] = new(AnimationSet.Gun, .7f, .3f, 50),
        [WeaponKind.Shotgun] = new(AnimationSet.Shells, 1, 2.6f, 50),
        [WeaponKind.Blaster] = new(AnimationSet.Gun, .65f, 1.6f, 46) { ThrowsCases = false },
        [WeaponKind.Thumper] = new(AnimationSet.Gun, .5f, 3.4f, 52) { Barrels = 2 },
        [WeaponKind.Sniper] = new(AnimationSet.Gun, .65f, 2.8f, 16),
        [WeaponKind.Revolver] = new(AnimationSet.Shells, 1, 2.2f, 46),
        [WeaponKind.Knife] = blade,
        [WeaponKind.Bat] = blade,
        [WeaponKind.Shield] = new(AnimationSet.Shield, .65f, .7f, 50),
        [WeaponKind.Bow] = new(AnimationSet.Gun, .9f, .4f, 38) { Flashes = false, DrawSeconds = .35f },
        [WeaponKind.Crossbow] = new(AnimationSet.Gun, .7f, .6f, 36) { Flashes = false },
        [WeaponKind.Launcher] = new(AnimationSet.Gun, .5f, 4, 45) { ThrowsCases = false },
        [WeaponKind.Flamer] = new(AnimationSet.Gun, .65f, 0, 55) { Flashes = false, Sprays = true },
        [WeaponKind.Detonator] = new(AnimationSet.Gun, .5f, 0, 60) { Flashes = false },
    };

    /// <summary>A kind without a description of its own is handled like a rifle.</summary>
    public static GunDescription Of(WeaponKind kind) => all.GetValueOrDefault(kind, rifle);
}
