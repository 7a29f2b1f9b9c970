using Game.Core.Tables;

namespace Game.Weapons;

/// <summary>
/// The two guns that a player has with him. What he finds or buys in a match takes the place of the gun of its family, until
/// he dies or the round is over.
/// </summary>
public sealed class WeaponSet(Func<(int Primary, int Secondary)> equipped)
{
    int lastInHand;

    public int PrimaryGun { get; private set; }
    public int SecondaryGun { get; private set; }

    public void SetToDefault()
    {
        (PrimaryGun, SecondaryGun) = equipped();
        lastInHand = PrimaryGun;
    }

    public bool Contains(int weaponId) => weaponId == PrimaryGun || weaponId == SecondaryGun;

    public void Take(int weaponId)
    {
        switch (WeaponUpgradeDataHolder.Instance.GetCategoryOfWeapon(weaponId))
        {
            case WeaponCategory.Primary or WeaponCategory.PremiumPrimary: PrimaryGun = weaponId; break;
            case WeaponCategory.Secondary or WeaponCategory.PremiumSecondary: SecondaryGun = weaponId; break;
        }
    }

    public void NoteInHand(int weaponId) { if (Contains(weaponId)) lastInHand = weaponId; }

    /// <summary>The gun that the switch button means.</summary>
    public int OtherThan(int inHand) => inHand == PrimaryGun ? SecondaryGun : inHand == SecondaryGun ? PrimaryGun : lastInHand;
}
