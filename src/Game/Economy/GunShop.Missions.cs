using Game.Core;
using Game.Core.Saved;
using Game.Economy.Missions;

namespace Game.Economy;

/// <summary>Guns for missions. They replace the player's own guns until their task is done.</summary>
public sealed partial class GunShop
{
    static MissionInPlay? Mission => MissionsManager.Instance?.CurrentMissionInPlay;

    /// <summary>The gun that a task of the current mission needs and the player doesn't carry, or null.</summary>
    public static int? MissingGun =>
        MissionsManager.Instance?.FindOpenTask(static task => task.NeedsEquippedGun && !IsEquipped(task.RequiredGunId))?.RequiredGunId;

    /// <summary>
    /// Equips the gun that a new mission needs, unless the player has chosen another one, and not in a match with other people, who may
    /// play without missions in mind. A rented gun stays until its time is over, and that of the mission follows.
    /// </summary>
    public void EquipForNewMission()
    {
        if (!GameValues.IsSinglePlayer || Mission is not { HasOtherGun: false } || MissingGun is not { } needed || !IsOwned(needed)) return;
        var (guns, gun) = (SlotOf(needed).Guns, new CarriedGun(needed, IsForMission: true));
        if (guns.Contains(gun)) return;
        guns.Insert(guns.FindLastIndex(static other => !IsRented(other.Id)) + 1, gun);
        SaveAndNotify();
    }

    /// <summary>Equips a gun for a task of the current mission.</summary>
    public void EquipForMission(int gunId)
    {
        if (!IsOwned(gunId)) return;
        Mission?.HasOtherGun = false;
        SlotOf(gunId).Equip(new(gunId, IsForMission: true));
        SaveAndNotify();
    }

    /// <summary>True if this gun would replace one that the current mission needs.</summary>
    public static bool ReplacesMissionGun(int gunId) => SlotOf(gunId).Equipped == MissionGunIn(SlotOf(gunId));

    /// <summary>The gun that a task of the current mission needs in this slot, or null.</summary>
    static int? MissionGunIn(GunSlot slot) =>
        MissionsManager.Instance?.FindOpenTask(task => task.NeedsEquippedGun && SlotOf(task.RequiredGunId) == slot)?.RequiredGunId;
}
