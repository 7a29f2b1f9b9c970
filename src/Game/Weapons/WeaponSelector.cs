using Engine;

namespace Game.Weapons;

/// <summary>
/// Switches weapons: the old one goes down, the new one comes up. While a switch or a reload is under way, the weapon that the local
/// player asks for last is remembered, and comes as soon as the hands are free.
/// </summary>
public sealed class WeaponSelector(WeaponManager owner)
{
    public const float RetractTime = .28f, SelectInterval = .32f;
    const int None = -1;

    Routine change;
    int requested = None;

    /// <summary>Off while a weapon is being switched or reloaded.</summary>
    public bool CanSwitch => !change.Running && !owner.Gun.IsReloading;

    public void SwitchWeapon(int weaponId)
    {
        if (!CanSwitch)
        {
            if (owner.IsLocal) requested = weaponId;               // bots ask again by themselves
            return;
        }
        requested = None;
        if (weaponId != owner.CurrentWeaponId) change = World.Current.Routines.Run(Change(weaponId), owner, Engine.Owner.Exists);
    }

    /// <summary>A switch or a reload has ended: what was asked for meanwhile comes now.</summary>
    internal void Continue() { if (requested != None && CanSwitch) SwitchWeapon(requested); }

    IEnumerator<Wait> Change(int weaponId)
    {
        owner.Gun.Retract = true;
        World.Current.Sound.Play("switchweapon", owner.Object);
        yield return Wait.Seconds(RetractTime);
        owner.Gun.Retract = false;
        owner.Hold(weaponId);
        owner.Announce(weaponId);                                 // not before: he may die, and everybody finds the gun that he held
        yield return Wait.Seconds(SelectInterval);
        change = default;
        Continue();
    }

    /// <summary>Ends a switch and forgets the request: after a death, in a new round, or when a gun was picked up.</summary>
    internal void Stop()
    {
        requested = None;
        if (change.Running && owner.Gun.Retract) owner.Announce(owner.CurrentWeaponId);     // the others have heard of the new one
        change.Stop();
        change = default;
        owner.Gun.Retract = false;
    }
}
