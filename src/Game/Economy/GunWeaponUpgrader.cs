using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;

namespace Game.Economy;

/// <summary>
/// One weapon as the player has it: its row of the table, with his upgrades and, of what is used up, his stock. It keeps nothing
/// itself, so it is always up to date.
/// </summary>
public readonly record struct GunWeaponUpgrader(int GunId)
{
    static GameData Record => DataManager.Instance!.Gamedata;

    public WeaponUpgradeData WeaponUpgradeData => WeaponUpgradeDataHolder.Instance.GetWeaponUpgradeDataOf(GunId);
    int LastLevel => WeaponUpgradeData.Upgrades.Length - 1;

    /// <summary>-1 when it was never upgraded.</summary>
    public int UpgradeLevel => Record.GetUpgradeLevel(GunId);

    /// <summary>A player begins with what the table gives him.</summary>
    public int Ammo
    {
        get => GunId == DataManager.MedkitId ? Record.MedKit : Record.AmmoCount.Contains(GunId) ? Record.AmmoCount[GunId]
            : WeaponUpgradeData.DefaultParameters.DefaultAmmo;
        set { if (GunId == DataManager.MedkitId) Record.MedKit = value; else Record.AmmoCount.AddOrUpdate(GunId, value); }
    }

    public WeaponUpgradeParameters GetCurrentLevelUpgradeParameters() => WeaponUpgradeData.At(UpgradeLevel);

    /// <summary>What the next upgrade would bring; at the last level there is nothing more.</summary>
    public WeaponUpgradeParameters GetNextUpgradeParameters() => WeaponUpgradeData.At(Math.Min(UpgradeLevel + 1, LastLevel));
    public WeaponUpgradeParameters GetLastLevelUpgradeParameters() => WeaponUpgradeData.At(LastLevel);

    /// <summary>False at the last level.</summary>
    public bool GotoNextUpgrade()
    {
        if (UpgradeLevel >= LastLevel) return false;
        SetLevel(UpgradeLevel + 1);
        return true;
    }

    public void ReverseGunUpgrade() { if (UpgradeLevel >= 0) SetLevel(UpgradeLevel - 1); }

    void SetLevel(int level)
    {
        Record.UpgradeLevel.AddOrUpdate(GunId, level);
        DataManager.Instance!.SaveGameData(compulsory: false);
    }
}
