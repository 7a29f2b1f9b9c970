using Game.Core;
using Game.Core.Saved;
using Game.Economy.Missions;

namespace Game.Economy;

/// <summary>Guns for missions. They replace the player's own guns until their task is done.</summary>
public sealed partial class GunShop
{
    /// <summary>The gun that a task of the current mission needs and the player doesn't carry, or null.</summary>
    public static int? MissingGun =>
        MissionsManager.Instance?.FindOpenTask(static task => task.NeedsEquippedGun && !IsEquipped(task.RequiredGunId))?.RequiredGunId;

    /// <summary>
    /// Equips the gun that a new mission needs. It does so once, so players can choose another gun, and not in a match with other people,
    /// who may play without missions in mind. Only a button that names the gun replaces a rented one.
    /// </summary>
    public void EquipForNewMission()
    {
        if (GameValues.IsSinglePlayer && MissionsManager.Instance?.CurrentMissionInPlay is { HasEquippedGun: false }
            && MissingGun is { } gun && !IsRented(SlotOf(gun).Equipped)) EquipForMission(gun);
    }

    /// <summary>Equips a gun for a task of the current mission.</summary>
    public void EquipForMission(int gunId)
    {
        if (!IsOwned(gunId)) return;
        MissionsManager.Instance?.CurrentMissionInPlay?.HasEquippedGun = true;
        var slot = SlotOf(gunId);
        slot.BeforeMission ??= slot.Equipped;
        slot.Equipped = gunId;
        SaveAndNotify();
    }

    /// <summary>Equips the player's own guns again, unless a task still needs those of the mission.</summary>
    internal void EquipOwnGuns()
    {
        foreach (var slot in Record.GunSlots)
        {
            if (slot.BeforeMission is not { } own || slot.Equipped == MissionGunIn(slot)) continue;
            if (!IsOwned(own)) own = LastOwnedIn(slot);
            slot.Equip(own, IsRented(own));
            SaveAndNotify();
        }
    }

    /// <summary>True if this gun would replace one that the current mission needs.</summary>
    public static bool ReplacesMissionGun(int gunId) => SlotOf(gunId).Equipped == MissionGunIn(SlotOf(gunId));

    /// <summary>The gun that a task of the current mission needs in this slot, or null.</summary>
    static int? MissionGunIn(GunSlot slot) =>
        MissionsManager.Instance?.FindOpenTask(task => task.NeedsEquippedGun && SlotOf(task.RequiredGunId) == slot)?.RequiredGunId;
}
