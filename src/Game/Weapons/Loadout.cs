using Game.Core.Tables;

namespace Game.Weapons;

/// <summary>
/// The two guns a player carries. Guns found or bought in a match replace the one of the same family, or are carried in addition, until the
/// player dies or the round ends.
/// </summary>
public sealed class Loadout(Func<(int Primary, int Secondary)> equipped)
{
    int lastInHand;

    public int PrimaryGun { get; private set; }
    public int SecondaryGun { get; private set; }

    /// <summary>Weapon id of a found gun that is carried in addition, or -1.</summary>
    public int FoundWeapon { get; private set; } = -1;

    /// <summary>Returns to the equipped guns.</summary>
    public void Reset()
    {
        (PrimaryGun, SecondaryGun) = equipped();
        (lastInHand, FoundWeapon) = (PrimaryGun, -1);
    }

    public bool Contains(int weaponId) => IsOwn(weaponId) || weaponId == FoundWeapon;
    bool IsOwn(int weaponId) => weaponId == PrimaryGun || weaponId == SecondaryGun;

    /// <summary>Weapon id of the gun that this one would replace, or -1.</summary>
    public int ReplacedBy(int weaponId) => WeaponTable.Instance.CategoryOf(weaponId) switch
    {
        WeaponCategory.Primary or WeaponCategory.PremiumPrimary => PrimaryGun,
        WeaponCategory.Secondary or WeaponCategory.PremiumSecondary => SecondaryGun,
        WeaponCategory.Found => FoundWeapon,
        _ => -1,
    };

    /// <summary>Adds a gun that the player takes into their hands. It replaces the one of the same category.</summary>
    /// <param name="isExtra">True to carry it besides the player's own guns.</param>
    public void Add(int weaponId, bool isExtra = false)
    {
        if (isExtra && IsOwn(weaponId)) return;
        switch (isExtra ? WeaponCategory.Found : WeaponTable.Instance.CategoryOf(weaponId))
        {
            case WeaponCategory.Primary or WeaponCategory.PremiumPrimary: PrimaryGun = lastInHand = weaponId; break;
            case WeaponCategory.Secondary or WeaponCategory.PremiumSecondary: SecondaryGun = lastInHand = weaponId; break;
            case WeaponCategory.Found: FoundWeapon = weaponId; break;
        }
    }

    /// <summary>Removes the used-up found weapon and returns the gun held before it.</summary>
    public int RemoveFoundWeapon()
    {
        FoundWeapon = -1;
        return lastInHand;
    }

    /// <summary>Remembers the gun in hand, to return to it after a melee or found weapon.</summary>
    public void RememberInHand(int weaponId) { if (IsOwn(weaponId)) lastInHand = weaponId; }

    /// <summary>
    /// Next or previous gun in the order primary, secondary, found. From a melee weapon, the gun that was in hand before it.
    /// </summary>
    public int NextAfter(int inHand, int step = 1)
    {
        ReadOnlySpan<int> guns = [PrimaryGun, SecondaryGun, FoundWeapon];
        if (FoundWeapon < 0) guns = guns[..2];
        int index = guns.IndexOf(inHand);
        return index < 0 ? lastInHand : guns[(index + step + guns.Length) % guns.Length];
    }
}
