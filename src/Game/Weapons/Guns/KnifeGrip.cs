using Engine.Animation;
using Game.Player;

namespace Game.Weapons.Guns;

/// <summary>Grip on the weapon in hand. Knives have a second, reversed one.</summary>
public sealed class KnifeGrip(Gun gun, PlayerManager player)
{
    public bool HasSecond => gun.Look.SecondGrip is not null;
    public bool IsSecond { get; private set; }

    /// <summary>Switches between the two grips, except during an attack.</summary>
    public void Switch()
    {
        if (!HasSecond || !player.Life.CanUseWeapons || gun.IsPutAway || player.Animator.Motion != Motion.Ready) return;
        Set(!IsSecond);
        player.WeaponManager.SendGrip(IsSecond);
        gun.PlayReadySound();
    }

    internal void Set(bool second)
    {
        IsSecond = second && HasSecond;
        player.Pose.Hands.Grip = IsSecond ? gun.Look.SecondGrip! : gun.Look.Grip;
    }
}
