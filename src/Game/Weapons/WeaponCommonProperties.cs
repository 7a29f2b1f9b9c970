using Game.Core.Tables;

namespace Game.Weapons;

/// <summary>One weapon that a player carries: what the table says of it at his upgrade level, and its ammunition.</summary>
public sealed class WeaponCommonProperties
{
    /// <summary>The wire's number for a weapon that was never upgraded.</summary>
    public const int NoLevel = 255;

    public WeaponCommonProperties(int weaponId, int upgradeLevel)
    {
        Data = WeaponUpgradeDataHolder.Instance.GetWeaponUpgradeDataOf(weaponId);
        Parameters = Data.DefaultParameters;
        LoadWeaponData(upgradeLevel);
    }

    public WeaponUpgradeData Data { get; }
    public WeaponUpgradeParameters Parameters { get; private set; }
    public int WeaponId => Data.WeaponId;

    /// <summary>-1 when it was never upgraded.</summary>
    public int UpgradeLevel { get; private set; } = -1;

    /// <summary>When it may fire again: each has its own pace, also after it was changed for another.</summary>
    public double NextShot { get; set; }

    /// <summary>Rounds in the clip, and in the reserve beside it.</summary>
    public int CurrentAmmo { get; private set; }
    public int TotalAmmo { get; private set; }
    public int ClipSize => Parameters.Clipsize;
    public bool IsEmpty => CurrentAmmo <= 0;

    /// <summary>Takes the level's values and a full supply. A level past the last one means the weapon's plain values.</summary>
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

    /// <summary>Moves what fits from the reserve into the clip, or only so many rounds.</summary>
    public void Refill(int most = int.MaxValue)
    {
        int moved = Math.Clamp(ClipSize - CurrentAmmo, 0, Math.Min(TotalAmmo, most));
        CurrentAmmo += moved;
        TotalAmmo -= moved;
    }

    public void AddPurchasedAmmunition(int count) => Split(CurrentAmmo + TotalAmmo + Math.Max(0, count));

    /// <summary>The counts that another device reports; its clip may have another size.</summary>
    public void UpdateAmmoCountFromRemote(int current, int total) => Split(Math.Clamp(current, 0, 10000) + Math.Clamp(total, 0, 10000));

    /// <summary>Exactly these rounds, as the owner's device has them when a reload begins.</summary>
    public void SetAmmo(int clip, int reserve) => (CurrentAmmo, TotalAmmo) = (Math.Clamp(clip, 0, ClipSize), Math.Clamp(reserve, 0, 10000));
}
