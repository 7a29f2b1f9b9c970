using Engine;
using Game.Match;

namespace Game.Economy;

/// <summary>An upgrade that is done while its owner plays reaches the gun that he carries.</summary>
public sealed class UpgradesInMatch : Component
{
    protected override void OnStarted() { if (GunShop.Instance is { } shop) shop.GunUpgraded += Take; }
    protected override void OnDestroyed() { if (GunShop.Instance is { } shop) shop.GunUpgraded -= Take; }

    static void Take(int gun)
    {
        if (GameManager.Instance?.LocalPlayer.IfExists() is { } player) player.WeaponManager.OnUpgradeWeapon(gun);
    }
}
