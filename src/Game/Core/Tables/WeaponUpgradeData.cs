namespace Game.Core.Tables;

/// <summary>Which slot a weapon takes. What is found can't be bought: it is carried beside the others until it is used up.</summary>
public enum WeaponCategory { None, Primary, Secondary, Explosive, PremiumPrimary, PremiumSecondary, Found }

/// <summary>How a weapon is handled, and what it sends.</summary>
public enum WeaponKind
{
    Rifle, Generic, Akimbo, Minigun, Shotgun, Blaster, Thumper, Sniper, Revolver, Knife, Bat, Shield, Bow, Crossbow, Thrown,
    Launcher, Detonator, Flamer, Medkit,
}

/// <summary>What a weapon can do at one upgrade level, and what reaching that level costs: gold and minutes.</summary>
/// <param name="Damage">In tenths of a health point, of each pellet.</param>
/// <param name="DefaultAmmo">All rounds that a life begins with, the first clip included.</param>
/// <param name="FireSeconds">From one shot to the next.</param>
/// <param name="ReloadSeconds">For the clip, or for each round of a weapon that is loaded one by one.</param>
public sealed record WeaponUpgradeParameters(int Price, int Minutes, float Damage, int Clipsize, int DefaultAmmo,
    float FireSeconds, float ReloadSeconds, float SpreadNormal, float SpreadAim, float Range)
{
    /// <summary>Seconds to kill two opponents in a row: the less, the longer the menu's power bar.</summary>
    public float KillTime { get; init; }

    /// <summary>As the menu's bars count them.</summary>
    public float FireRate => Math.Min(DataManager.FireRateAbsolute, 9 / FireSeconds);
    public float ReloadSpeed => Math.Min(DataManager.ReloadSpeedAbsolute, 2 / ReloadSeconds);
}

/// <summary>A weapon's row.</summary>
/// <param name="GunClass">The term for its class.</param>
/// <param name="FixedLevel">The player's level from which it can be bought.</param>
/// <param name="DeathImpactForce">How hard a death by it throws the body.</param>
/// <param name="Purpose">Why one would want it.</param>
public sealed record WeaponUpgradeData(int WeaponId, string Name, WeaponKind Kind, WeaponCategory WeaponCategory, string GunClass,
    int Pellets, bool ShellByShell, int UnlockPrice, int RentPrice, int FixedLevel, short DeathImpactForce, string FireSound,
    string Purpose,
    WeaponUpgradeParameters DefaultParameters, WeaponUpgradeParameters[] Upgrades)
{
    /// <summary>Stands for a weapon that no row has.</summary>
    public static readonly WeaponUpgradeData None = new(-1, "", WeaponKind.Rifle, WeaponCategory.None, "", 1, false, 0, 0, 0, 0, "", "",
        new(0, 0, 0, 0, 0, 1, 1, 0, 0, 0), []);

    /// <summary>What one more of something that is used up costs; it is bought one by one.</summary>
    public int AmmoPrice => UnlockPrice;

    /// <summary>-1 is a weapon that was never upgraded.</summary>
    public WeaponUpgradeParameters At(int level) => (uint)level < (uint)Upgrades.Length ? Upgrades[level] : DefaultParameters;
}
