using Game.Core;
using Game.Economy.Missions;

namespace Game.Economy;

/// <summary>Guns for missions. They replace the player's own guns until their task is done.</summary>
public sealed partial class GunShop
{
    /// <summary>Equips a gun for a task of the current mission.</summary>
    public void EquipForMission(int gunId)
    {
        if (!IsOwned(gunId)) return;
        if (IsSecondary(gunId))
        {
            Record.SecondaryBeforeMission ??= Record.EquippedSecondaryGunId;
            Record.EquippedSecondaryGunId = gunId;
        }
        else
        {
            Record.PrimaryBeforeMission ??= Record.EquippedPrimaryGunId;
            Record.EquippedPrimaryGunId = gunId;
        }
        SaveAndNotify();
    }

    /// <summary>Equips the player's own guns again, unless a task still needs those of the mission.</summary>
    internal void EquipOwnGuns()
    {
        if (Record.PrimaryBeforeMission is { } primary && !IsNeeded(Record.EquippedPrimaryGunId))
            Equip(OwnedOr(primary, OwnedOr(Record.LastOwnedPrimaryGunId, WeaponIds.StartingPrimary)));
        if (Record.SecondaryBeforeMission is { } secondary && !IsNeeded(Record.EquippedSecondaryGunId))
            Equip(OwnedOr(secondary, OwnedOr(Record.LastOwnedSecondaryGunId, WeaponIds.StartingSecondary)));
    }

    static bool IsNeeded(int gunId) =>
        MissionsManager.Instance?.FindOpenTask(task => task.NeedsEquippedGun && task.RequiredGunId == gunId) is not null;
}
