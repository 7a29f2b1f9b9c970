using Game.Core.Tables;

namespace Game.Weapons;

/// <summary>A weapon carried by a player: its parameters at the player's upgrade level, and its ammunition.</summary>
public sealed class CarriedWeapon
{
    /// <summary>Network value for a weapon without upgrades.</summary>
    public const int NoLevel = 255;

    public CarriedWeapon(int weaponId, int upgradeLevel)
    {
        Data = WeaponTable.Instance.GetWeaponUpgradeDataOf(weaponId);
        Parameters = Data.DefaultParameters;
        LoadWeaponData(upgradeLevel);
    }

    public WeaponData Data { get; }
    public WeaponParameters Parameters { get; private set; }
    public int WeaponId => Data.WeaponId;

    /// <summary>Upgrade level, or -1 without upgrades.</summary>
    public int UpgradeLevel { get; private set; } = -1;

    /// <summary>Time of the next possible shot. Each weapon has its own, so switching weapons doesn't reset it.</summary>
    public double NextShot { get; set; }

    /// <summary>Rounds in the clip. <see cref="TotalAmmo"/> is the reserve.</summary>
    public int CurrentAmmo { get; private set; }
    public int TotalAmmo { get; private set; }
    public int ClipSize => Parameters.Clipsize;
    public bool IsEmpty => CurrentAmmo <= 0;

    /// <summary>Loads the parameters of an upgrade level, with full ammunition. Levels above the highest use the base values.</summary>
    public void LoadWeaponData(int upgradeLevel)
    {
        Parameters = Data.At(upgradeLevel);
        if (upgradeLevel < 0) UpgradeLevel = -1;
        else if (upgradeLevel < Data.Upgrades.Length) UpgradeLevel = upgradeLevel;
        Split(Parameters.DefaultAmmo);
    }

    void Split(int rounds)
    {
        rounds = Math.Max(0, rounds);
        CurrentAmmo = Math.Min(rounds, ClipSize);
        TotalAmmo = rounds - CurrentAmmo;
    }

    public void Spend() => CurrentAmmo = Math.Max(0, CurrentAmmo - 1);

    /// <summary>Moves rounds from the reserve into the clip, up to its size or the given number.</summary>
    public void Refill(int most = int.MaxValue)
    {
        int moved = Math.Clamp(ClipSize - CurrentAmmo, 0, Math.Min(TotalAmmo, most));
        CurrentAmmo += moved;
        TotalAmmo -= moved;
    }

    public void AddPurchasedAmmunition(int count) => Split(CurrentAmmo + TotalAmmo + Math.Max(0, count));

    /// <summary>Applies a remote player's ammunition. Clip sizes may differ, so the total is distributed again.</summary>
    public void UpdateAmmoCountFromRemote(int current, int total) => Split(Math.Clamp(current, 0, 10000) + Math.Clamp(total, 0, 10000));

    /// <summary>Sets the exact rounds of the owner's device at the start of a reload.</summary>
    public void SetAmmo(int clip, int reserve) => (CurrentAmmo, TotalAmmo) = (Math.Clamp(clip, 0, ClipSize), Math.Clamp(reserve, 0, 10000));
}
