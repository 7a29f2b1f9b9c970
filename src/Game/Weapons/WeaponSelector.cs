using Engine;

namespace Game.Weapons;

/// <summary>
/// Switches weapons: lowers the old one, then raises the new one. The local player's latest request during a switch or reload is queued
/// until it ends.
/// </summary>
public sealed class WeaponSelector(WeaponManager owner)
{
    public const float LowerTime = .28f, RaiseTime = .32f;
    const int None = -1;

    Coroutine change;
    int queued = None;

    /// <summary>False during a weapon switch or reload.</summary>
    public bool CanSwitch => !change.Running && !owner.Gun.IsReloading;

    public void SwitchWeapon(int weaponId)
    {
        if (!CanSwitch)
        {
            if (owner.IsLocal) queued = weaponId;                 // bots repeat their requests
            return;
        }
        queued = None;
        if (weaponId != owner.CurrentWeaponId)
            change = World.Current.Coroutines.Run(Change(weaponId), owner, Engine.Lifetime.UntilDestroyed);
    }

    /// <summary>Runs the queued request after a switch or reload.</summary>
    internal void RunQueued() { if (queued != None && CanSwitch) SwitchWeapon(queued); }

    IEnumerator<Wait> Change(int weaponId)
    {
        owner.Gun.IsLowered = true;
        World.Current.Sound.Play("switchweapon", owner.Object);
        yield return Wait.Seconds(LowerTime);
        owner.Gun.IsLowered = false;
        owner.Equip(weaponId);
        owner.SendEquipped(weaponId); // not earlier: if the player dies during the switch, all devices must drop the same gun
        yield return Wait.Seconds(RaiseTime);
        change = default;
        RunQueued();
    }

    /// <summary>Cancels the switch and the queued request: after a death, in a new round, or when a gun is picked up.</summary>
    internal void Cancel()
    {
        queued = None;
        if (change.Running && owner.Gun.IsLowered) owner.SendEquipped(owner.CurrentWeaponId); // confirms the weapon that stays in hand
        change.Stop();
        change = default;
        owner.Gun.IsLowered = false;
    }
}
