namespace Game.Core.Tables;

/// <summary>Inventory slot of a weapon. Found weapons can't be bought; they are carried in addition until used up.</summary>
public enum WeaponCategory { None, Primary, Secondary, Explosive, PremiumPrimary, PremiumSecondary, Found }

/// <summary>Handling and projectile type of a weapon.</summary>
public enum WeaponKind
{
    Rifle, Generic, Akimbo, Minigun, Shotgun, Blaster, Thumper, Sniper, Revolver, Knife, Bat, Shield, Bow, Crossbow, Thrown,
    Launcher, Detonator, Flamer, Medkit,
}

/// <summary>Parameters of a weapon at one upgrade level, with the upgrade's price in gold and its duration in minutes.</summary>
/// <param name="Damage">Damage per pellet, in tenths of a health point.</param>
/// <param name="Ammo">Total rounds at the start of a life, including the first clip.</param>
/// <param name="FireSeconds">Seconds between two shots.</param>
/// <param name="ReloadSeconds">Reload time of the clip, or of each round if they are loaded one by one.</param>
/// <param name="DrawSeconds">Seconds that a bow must be drawn before each shot.</param>
public sealed record WeaponParameters(int Price, int Minutes, float Damage, int ClipSize, int Ammo,
    float FireSeconds, float ReloadSeconds, float HipSpread, float AimSpread, float Range, bool ShellByShell = false, float DrawSeconds = 0)
{
    /// <summary>Seconds to kill two opponents in a row. Bots compare guns by it.</summary>
    public float KillTime { get; init; }

    /// <summary>Average seconds to kill a player. Shown as power in the menu.</summary>
    public float AverageKillTime { get; init; }

    /// <summary>
    /// Seconds to reload as many rounds as the magazine holds without upgrades. Shown in the menu, where a larger magazine must not look
    /// slower.
    /// </summary>
    public float ReloadTime { get; init; }

    /// <summary>False for melee weapons, which have neither accuracy nor a magazine to compare.</summary>
    public bool CanReload => Ammo > ClipSize;

    /// <summary>Seconds to load a number of rounds.</summary>
    public float SecondsToReload(int rounds) => ReloadSeconds * (ShellByShell ? rounds : 1);

    /// <summary>Seconds from the first to the last of some shots, including reloads, which begin when the gun could fire again.</summary>
    public float SecondsToFire(int shots) => SecondsToFire(shots, SecondsToReload(ClipSize));

    internal float SecondsToFire(int shots, float reload) => shots == int.MaxValue ? float.PositiveInfinity
        : (shots - 1) * FireSeconds + (shots - 1) / ClipSize * (reload + DrawSeconds);

    /// <summary>Shots a second. Weapons with a single round reload between them.</summary>
    public float FireRate => 1 / SecondsToFire(2);
}

/// <summary>A row of the weapon table.</summary>
/// <param name="GunClass">Term for the weapon class.</param>
/// <param name="RequiredLevel">Minimum player level to buy it.</param>
/// <param name="DeathImpactForce">Ragdoll impulse for a death by this weapon.</param>
/// <param name="Description">Short description of the weapon's strengths.</param>
public sealed record WeaponData(int WeaponId, string Name, WeaponKind Kind, WeaponCategory WeaponCategory, string GunClass,
    int Pellets, int UnlockPrice, int RentPrice, int RequiredLevel, short DeathImpactForce, string FireSound,
    string Description,
    WeaponParameters DefaultParameters, WeaponParameters[] Upgrades)
{
    /// <summary>Placeholder for unknown weapons.</summary>
    public static readonly WeaponData None = new(-1, "", WeaponKind.Rifle, WeaponCategory.None, "", 1, 0, 0, 0, 0, "", "",
        new(0, 0, 0, 0, 0, 1, 1, 0, 0, 0), []);

    /// <summary>Damage of all pellets of a shot, in tenths and without upgrades.</summary>
    public float ShotDamage => DefaultParameters.Damage * Pellets;

    /// <summary>Price of one unit of a consumable.</summary>
    public int AmmoPrice => UnlockPrice;

    /// <summary>Parameters at an upgrade level. -1 is a weapon without upgrades.</summary>
    public WeaponParameters At(int level) => (uint)level < (uint)Upgrades.Length ? Upgrades[level] : DefaultParameters;
}
