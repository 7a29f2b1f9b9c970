using Engine;

namespace Game.Player;

/// <summary>A player's weapons as their body uses them. <c>WeaponManager</c> implements it.</summary>
public interface IPlayerWeapons : ISceneItem
{
    /// <summary>True while the player holds up a shield. Set it for remote players only.</summary>
    bool IsShieldRaised { get; set; }

    /// <summary>Equips the first weapon when the player joins the match.</summary>
    void EquipFirstWeapon();

    void OnRoundBegan();
}
