using Game.Core.Tables;

namespace Game.Weapons;

/// <summary>A weapon carried by a player: its parameters at the player's upgrade level, and its ammunition.</summary>
public sealed class CarriedWeapon
{
    /// <summary>Network value for a weapon without upgrades.</summary>
    public const int NoLevel = 255;

    public CarriedWeapon(int weaponId, int upgradeLevel)
    {
        Data = WeaponTable.Instance.Get(weaponId);
        Parameters = Data.DefaultParameters;
        ResetToLevel(upgradeLevel);
    }

    public WeaponData Data { get; }
    public WeaponParameters Parameters { get; private set; }
    public int WeaponId => Data.WeaponId;

    /// <summary>Upgrade level, or -1 without upgrades.</summary>
    public int UpgradeLevel { get; private set; } = -1;

    /// <summary>Time of the next possible shot. Each weapon has its own, so switching weapons doesn't reset it.</summary>
    public double NextShot { get; set; }

    /// <summary>Rounds in the clip.</summary>
    public int ClipAmmo { get; private set; }
    public int ReserveAmmo { get; private set; }
    public int ClipSize => Parameters.ClipSize;
    public bool IsEmpty => ClipAmmo <= 0;

    /// <summary>True without any ammunition left.</summary>
    public bool IsUsedUp => IsEmpty && ReserveAmmo == 0;

    /// <summary>True if players drop it when they die, so that others can pick it up.</summary>
    public bool IsDroppedAtDeath => Data.WeaponCategory is not (WeaponCategory.None or WeaponCategory.Explosive or WeaponCategory.Found);

    /// <summary>Loads the parameters of an upgrade level, with full ammunition. Levels above the highest use the base values.</summary>
    public void ResetToLevel(int upgradeLevel)
    {
        Parameters = Data.At(upgradeLevel);
        if (upgradeLevel < 0) UpgradeLevel = -1;
        else if (upgradeLevel < Data.Upgrades.Length) UpgradeLevel = upgradeLevel;
        Distribute(Parameters.Ammo);
    }

    /// <summary>Fills the clip first, then the reserve.</summary>
    void Distribute(int rounds)
    {
        rounds = Math.Max(0, rounds);
        ClipAmmo = Math.Min(rounds, ClipSize);
        ReserveAmmo = rounds - ClipAmmo;
    }

    public void UseRound() => ClipAmmo = Math.Max(0, ClipAmmo - 1);

    /// <summary>Moves rounds from the reserve into the clip, up to its size or the given number.</summary>
    public void Refill(int maxRounds = int.MaxValue)
    {
        int moved = Math.Clamp(ClipSize - ClipAmmo, 0, Math.Min(ReserveAmmo, maxRounds));
        ClipAmmo += moved;
        ReserveAmmo -= moved;
    }

    public void AddAmmo(int count) => Distribute(ClipAmmo + ReserveAmmo + Math.Max(0, count));

    /// <summary>Applies a remote player's ammunition. Clip sizes may differ, so the rounds are distributed again.</summary>
    public void SetRemoteAmmo(int clip, int reserve) => Distribute(Math.Clamp(clip, 0, 10000) + Math.Clamp(reserve, 0, 10000));

    /// <summary>Sets the exact rounds of the owner's device at the start of a reload.</summary>
    public void SetAmmo(int clip, int reserve) => (ClipAmmo, ReserveAmmo) = (Math.Clamp(clip, 0, ClipSize), Math.Clamp(reserve, 0, 10000));
}
