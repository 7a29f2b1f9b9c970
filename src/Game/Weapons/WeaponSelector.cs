using Engine;

namespace Game.Weapons;

/// <summary>
/// Switches weapons: lowers the old one, then raises the new one. While the old one is being lowered, the local player can choose another.
/// Their latest request at other times is queued until the switch or reload ends. Firing while a magazine is changed drops it.
/// </summary>
public sealed class WeaponSelector(WeaponManager owner)
{
    public const float LowerTime = .28f, RaiseTime = .32f;
    const int None = -1;

    Coroutine change;
    int requested = None;

    /// <summary>False during a weapon switch or reload.</summary>
    public bool CanSwitch => !change.Running && !owner.Gun.IsReloading;

    /// <summary>Weapon in hand after the current switch.</summary>
    public int NextInHand => change.Running && requested != None ? requested : owner.CurrentWeaponId;

    public void SwitchWeapon(int weaponId)
    {
        if (!CanSwitch && !owner.IsLocal) return;                 // bots repeat their requests
        requested = weaponId;
        RunQueued();
    }

    /// <summary>Runs the queued request after a switch or reload.</summary>
    internal void RunQueued()
    {
        if (requested == None || !CanSwitch) return;
        if (requested == owner.CurrentWeaponId) requested = None;
        else change = World.Current.Coroutines.Run(Change(), owner);
    }

    /// <summary>Drops the request that waits for the end of a reload.</summary>
    internal void DropQueued() => requested = None;

    IEnumerator<Wait> Change()
    {
        owner.LowerWeapon(true);
        yield return Wait.Seconds(LowerTime);
        int weaponId = requested;
        requested = None;
        if (weaponId != owner.CurrentWeaponId)
        {
            owner.Equip(weaponId);
            owner.SendEquipped(weaponId); // not earlier: if the player dies during the switch, all devices must drop the same gun
        }
        else owner.LowerWeapon(false);
        yield return Wait.Seconds(RaiseTime);
        change = default;
        RunQueued();
    }

    /// <summary>Cancels the switch and the queued request: after a death, in a new round, or when a gun is picked up.</summary>
    internal void Cancel()
    {
        requested = None;
        change.Stop();
        change = default;
        owner.LowerWeapon(false);
    }
}
