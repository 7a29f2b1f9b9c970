using Game.Core.Tables;

namespace Game.Weapons;

/// <summary>
/// The two guns that a player has with him. What he finds or buys in a match takes the place of the gun of its family, or is carried
/// beside both, until he dies or the round is over.
/// </summary>
public sealed class WeaponSet(Func<(int Primary, int Secondary)> equipped)
{
    int lastInHand;

    public int PrimaryGun { get; private set; }
    public int SecondaryGun { get; private set; }

    /// <summary>-1 is none.</summary>
    public int FoundWeapon { get; private set; } = -1;

    public void SetToDefault()
    {
        (PrimaryGun, SecondaryGun) = equipped();
        (lastInHand, FoundWeapon) = (PrimaryGun, -1);
    }

    public bool Contains(int weaponId) => weaponId == PrimaryGun || weaponId == SecondaryGun || weaponId == FoundWeapon;

    public void Take(int weaponId)
    {
        switch (WeaponUpgradeDataHolder.Instance.GetCategoryOfWeapon(weaponId))
        {
            case WeaponCategory.Primary or WeaponCategory.PremiumPrimary: PrimaryGun = weaponId; break;
            case WeaponCategory.Secondary or WeaponCategory.PremiumSecondary: SecondaryGun = weaponId; break;
            case WeaponCategory.Found: FoundWeapon = weaponId; break;
        }
    }

    /// <summary>What he has found is used up; the gun that he had in his hands before.</summary>
    public int LayDownFound()
    {
        FoundWeapon = -1;
        return lastInHand;
    }

    public void NoteInHand(int weaponId) { if (weaponId == PrimaryGun || weaponId == SecondaryGun) lastInHand = weaponId; }

    /// <summary>The gun that the switch button means: one after the other, and after a blade the one before it.</summary>
    public int OtherThan(int inHand) =>
        inHand == PrimaryGun ? SecondaryGun : inHand == SecondaryGun ? FoundWeapon >= 0 ? FoundWeapon : PrimaryGun
            : inHand == FoundWeapon ? PrimaryGun : lastInHand;
}
