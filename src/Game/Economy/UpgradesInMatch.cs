using Engine;
using Game.Match;

namespace Game.Economy;

/// <summary>Applies upgrades that finish during a match to the gun in use.</summary>
public sealed class UpgradesInMatch : Component
{
    protected override void OnStarted() { if (GunShop.Instance is { } shop) shop.GunUpgraded += ApplyUpgrade; }
    protected override void OnDestroyed() { if (GunShop.Instance is { } shop) shop.GunUpgraded -= ApplyUpgrade; }

    static void ApplyUpgrade(int gun)
    {
        if (GameManager.Instance?.LocalPlayer.IfExists() is { } player) player.WeaponManager.ApplyUpgrade(gun);
    }
}
