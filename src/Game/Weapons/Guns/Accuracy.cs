using Game.Core.Tables;
using Game.Player;

namespace Game.Weapons.Guns;

/// <summary>Accuracy of a player's shots. It depends on stance and aiming, and recent shots reduce it.</summary>
sealed class Accuracy(PlayerManager player)
{
    const float HeatPerShot = .22f, CoolingPerSecond = 2.5f;

    /// <summary>Heat from recent shots, from 0 to 1.</summary>
    float heat;

    public void AddShot() => heat = Math.Min(1, heat + HeatPerShot);
    public void CoolDown(float seconds) => heat = Math.Max(0, heat - seconds * CoolingPerSecond);

    /// <summary>Maximum spread of the next shot, as a fraction of the distance.</summary>
    public float SpreadOf(WeaponParameters weapon, bool isAiming)
    {
        float stance = player.PlayerController.IsCrouching ? .7f : player.Mover.Grounded ? 1 : 1.6f;
        return (isAiming ? weapon.AimSpread : weapon.HipSpread) * stance * (1 + heat * .5f);
    }
}
