using Game.Core.Tables;

namespace Game.Weapons;

/// <summary>
/// The two guns a player carries. Guns found or bought in a match replace the one of the same family, or are carried in addition, until the
/// player dies or the round ends.
/// </summary>
public sealed class Loadout(Func<(int Primary, int Secondary)> equipped)
{
    readonly List<int> found = [];                                // carried in addition
    int lastInHand, lastOwnInHand;

    public int PrimaryGun { get; private set; }
    public int SecondaryGun { get; private set; }

    /// <summary>Returns to the equipped guns.</summary>
    public void Reset()
    {
        (PrimaryGun, SecondaryGun) = equipped();
        lastInHand = lastOwnInHand = PrimaryGun;
        found.Clear();
    }

    public bool Contains(int weaponId) => IsOwn(weaponId) || IsFound(weaponId);

    public bool IsFound(int weaponId) => found.Contains(weaponId);
    bool IsOwn(int weaponId) => weaponId == PrimaryGun || weaponId == SecondaryGun;

    /// <summary>Weapon id of the gun that this one would replace, or -1.</summary>
    public int ReplacedBy(int weaponId) => Contains(weaponId) ? weaponId : WeaponTable.Instance.CategoryOf(weaponId) switch
    {
        WeaponCategory.Primary or WeaponCategory.PremiumPrimary => PrimaryGun,
        WeaponCategory.Secondary or WeaponCategory.PremiumSecondary => SecondaryGun,
        _ => -1,
    };

    /// <summary>Adds a gun that the player takes into their hands. It replaces the one of the same category.</summary>
    /// <param name="isExtra">True to carry it besides the player's own guns.</param>
    public void Add(int weaponId, bool isExtra = false)
    {
        if (Contains(weaponId)) return;
        switch (isExtra ? WeaponCategory.Found : WeaponTable.Instance.CategoryOf(weaponId))
        {
            case WeaponCategory.Primary or WeaponCategory.PremiumPrimary: PrimaryGun = weaponId; break;
            case WeaponCategory.Secondary or WeaponCategory.PremiumSecondary: SecondaryGun = weaponId; break;
            case WeaponCategory.Found: found.Add(weaponId); break;
        }
        RememberInHand(weaponId);
    }

    /// <summary>Removes a used-up found weapon and returns the player's own gun that was in hand before it.</summary>
    public int RemoveFound(int weaponId)
    {
        found.Remove(weaponId);
        if (lastInHand == weaponId) lastInHand = lastOwnInHand;
        return lastOwnInHand;
    }

    /// <summary>Remembers the gun in hand, to return to it after a melee weapon, or to the player's own after a used-up one.</summary>
    public void RememberInHand(int weaponId)
    {
        if (Contains(weaponId)) lastInHand = weaponId;
        if (IsOwn(weaponId)) lastOwnInHand = weaponId;
    }

    /// <summary>
    /// Next or previous gun in the order primary, secondary, found. From a melee weapon, the gun that was in hand before it.
    /// </summary>
    public int NextAfter(int inHand, int step = 1)
    {
        int[] guns = [PrimaryGun, SecondaryGun, .. found];
        int index = guns.IndexOf(inHand);
        return index < 0 ? lastInHand : guns[(index + step + guns.Length) % guns.Length];
    }

    /// <summary>Next found weapon, or null.</summary>
    public int? NextFoundAfter(int inHand) => found.Count == 0 ? null : found[(found.IndexOf(inHand) + 1) % found.Count];
}
