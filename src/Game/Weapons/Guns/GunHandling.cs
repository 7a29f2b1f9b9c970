using Game.Core.Tables;

namespace Game.Weapons.Guns;

/// <summary>Handling of one kind of weapon. What all weapons have in common is in <see cref="Gun"/>.</summary>
/// <param name="RefillAt">Fraction of the reload time after which the rounds are in the clip.</param>
/// <param name="Recoil">Vertical recoil per shot, in degrees.</param>
/// <param name="AimFieldOfView">Field of view while aiming, in degrees.</param>
public sealed record GunHandling(float RefillAt, float Recoil, float AimFieldOfView,
    string ReadySound = "reload/bolt",
    string ClipOutSound = "reload/out", string ClipInSound = "reload/in")
{
    /// <summary>True if shots have a muzzle flash and smoke.</summary>
    public bool HasMuzzleFlash { get; init; } = true;

    /// <summary>True if shots eject cartridge cases.</summary>
    public bool EjectsCases { get; init; } = true;

    /// <summary>True if bots don't hear shots.</summary>
    public bool IsSilent { get; init; }

    /// <summary>True for a flamethrower, which emits a flame instead of bullets.</summary>
    public bool IsFlamethrower { get; init; }

    /// <summary>Number of barrels that are loaded one by one, or 0 for a clip.</summary>
    public int Barrels { get; init; }

    /// <summary>True if aiming raises a shield. The player can't shoot meanwhile.</summary>
    public bool HasShield { get; init; }

    /// <summary>True for melee weapons.</summary>
    public bool IsMelee { get; init; }

    static readonly GunHandling rifle = new(.65f, .55f, 42);
    static readonly GunHandling blade = new(1, .3f, 60) { IsMelee = true, HasMuzzleFlash = false, IsSilent = true };

    static readonly Dictionary<WeaponKind, GunHandling> all = new()
    {
        [WeaponKind.Rifle] = rifle,
        [WeaponKind.Generic] = new(.6f, .8f, 48),
        [WeaponKind.Akimbo] = new(.7f, .5f, 52),
        [WeaponKind.Minigun] = new(.7f, .3f, 50),
        [WeaponKind.Shotgun] = new(1, 2.6f, 50),
        [WeaponKind.Blaster] = new(.65f, 1.6f, 46) { EjectsCases = false },
        [WeaponKind.Thumper] = new(.5f, 3.4f, 52) { Barrels = 2, EjectsCases = false },
        [WeaponKind.Sniper] = new(.65f, 2.8f, 16),
        [WeaponKind.Revolver] = new(1, 2.2f, 46) { EjectsCases = false },
        [WeaponKind.Knife] = blade,
        [WeaponKind.Bat] = blade,
        [WeaponKind.Shield] = new(.65f, .7f, 50) { HasShield = true },
        [WeaponKind.Bow] = new(.9f, .4f, 38) { HasMuzzleFlash = false, IsSilent = true },
        [WeaponKind.Crossbow] = new(.7f, .6f, 36) { HasMuzzleFlash = false, IsSilent = true },
        [WeaponKind.Launcher] = new(.5f, 4, 45) { EjectsCases = false },
        [WeaponKind.Flamer] = new(.65f, 0, 55) { HasMuzzleFlash = false, IsFlamethrower = true },
        [WeaponKind.Detonator] = new(.5f, 0, 60) { HasMuzzleFlash = false, IsSilent = true },
    };

    /// <summary>Handling of a weapon kind. Kinds without an entry use the rifle's.</summary>
    public static GunHandling Of(WeaponKind kind) => all.GetValueOrDefault(kind, rifle);
}
