using Engine;

namespace Game.Weapons;

/// <summary>Changing weapons takes its time: the old one goes down, the new one comes up, and only then may one change again.</summary>
public sealed class WeaponSelector(WeaponManager owner)
{
    public const float RetractTime = .28f, SelectInterval = .32f;

    Routine change;

    /// <summary>Off while a weapon is being changed or loaded.</summary>
    public bool CanSwitch { get; private set; } = true;

    public event Action<bool>? SwitchWeaponAbilityChanged;

    internal void Allow(bool can)
    {
        if (can && change.Running || can == CanSwitch) return;
        CanSwitch = can;
        SwitchWeaponAbilityChanged?.Invoke(can);
    }

    public void SwitchWeapon(int weaponId)
    {
        if (!CanSwitch || weaponId == owner.CurrentWeaponId) return;
        Allow(false);
        change = World.Current.Routines.Run(Change(weaponId), owner, Engine.Owner.Exists);
    }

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
        Allow(true);
    }

    /// <summary>Whatever was under way is off: death, or a new round.</summary>
    internal void Stop()
    {
        if (change.Running && owner.Gun.Retract) owner.Announce(owner.CurrentWeaponId);     // the others have heard of the new one
        change.Stop();
        change = default;
        owner.Gun.Retract = false;
        Allow(true);
    }
}
