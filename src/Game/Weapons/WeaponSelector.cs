using Engine;

namespace Game.Weapons;

/// <summary>
/// Switches weapons: lowers the old one, then raises the new one. While the old one is being lowered, the local player can choose another.
/// Their latest request at other times is queued until the switch or reload ends. Firing while a magazine is changed drops it.
/// </summary>
public sealed class WeaponSelector(WeaponManager owner)
{
    public const float LowerTime = .28f, RaiseTime = .32f;

    Coroutine change;
    int? requested;

    /// <summary>False during a weapon switch or reload.</summary>
    public bool CanSwitch => !change.Running && !owner.Gun.IsReloading;

    /// <summary>Weapon in hand after the current switch.</summary>
    public int NextInHand => change.Running ? requested ?? owner.CurrentWeaponId : owner.CurrentWeaponId;

    public void SwitchWeapon(int weaponId)
    {
        if (!CanSwitch && !owner.IsLocal) return;                 // bots repeat their requests
        requested = weaponId;
        Update();
    }

    /// <summary>Begins the requested switch if the hands are free. Runs every frame.</summary>
    internal void Update()
    {
        if (requested is null || !CanSwitch) return;
        if (requested == owner.CurrentWeaponId) requested = null;
        else change = World.Current.Coroutines.Run(Change(), owner);
    }

    IEnumerator<Wait> Change()
    {
        owner.LowerWeapon(true);
        yield return Wait.Seconds(LowerTime);
        int weaponId = requested!.Value;
        requested = null;
        if (weaponId != owner.CurrentWeaponId)
        {
            owner.Equip(weaponId);
            owner.SendEquipped(weaponId); // not earlier: if the player dies during the switch, all devices must drop the same gun
        }
        else owner.LowerWeapon(false);
        yield return Wait.Seconds(RaiseTime);
    }

    /// <summary>Cancels the switch and the queued request: after a death, in a new round, or when a gun is picked up.</summary>
    internal void Cancel()
    {
        requested = null;
        change.Stop();
        owner.LowerWeapon(false);
    }
}
