using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;

namespace Game.Economy;

/// <summary>
/// A weapon as the player owns it: its table row with their upgrades and, for consumables, their stock. It stores
/// nothing itself, so it is always up to date.
/// </summary>
public readonly record struct OwnedWeapon(int GunId)
{
    static GameData Record => DataManager.Instance!.GameData;

    public WeaponData WeaponUpgradeData => WeaponTable.Instance.Get(GunId);
    int LastLevel => WeaponUpgradeData.Upgrades.Length - 1;

    /// <summary>Upgrade level, or -1 if never upgraded.</summary>
    public int UpgradeLevel => Record.GetUpgradeLevel(GunId);

    /// <summary>Number owned. New players start with the amount from the table.</summary>
    public int Ammo
    {
        get => GunId == WeaponIds.Medkit ? Record.MedKit : Record.AmmoCount.Contains(GunId) ? Record.AmmoCount[GunId]
            : WeaponUpgradeData.DefaultParameters.Ammo;
        set { if (GunId == WeaponIds.Medkit) Record.MedKit = value; else Record.AmmoCount.AddOrUpdate(GunId, value); }
    }

    public WeaponParameters GetCurrentLevelUpgradeParameters() => WeaponUpgradeData.At(UpgradeLevel);

    /// <summary>Parameters after the next upgrade, or the current ones at the last level.</summary>
    public WeaponParameters GetNextUpgradeParameters() => WeaponUpgradeData.At(Math.Min(UpgradeLevel + 1, LastLevel));

    /// <summary>Raises the upgrade level. Returns false at the last one.</summary>
    public bool GotoNextUpgrade()
    {
        if (UpgradeLevel >= LastLevel) return false;
        Record.UpgradeLevel.AddOrUpdate(GunId, UpgradeLevel + 1);
        return true;
    }
}
