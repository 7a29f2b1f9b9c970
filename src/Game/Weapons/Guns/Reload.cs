using Engine;
using Engine.Animation;
using Game.Player;

namespace Game.Weapons.Guns;

/// <summary>
/// Reload of a weapon: the whole clip at once, round by round, or barrel by barrel. Meanwhile, the player can't climb or switch weapons.
/// </summary>
sealed class Reload(Gun gun, PlayerManager player)
{
    /// <summary>Time to load one of two barrels, as a fraction of loading both, and the fraction of that between the two shells.</summary>
    const float OneBarrelShare = .6f, BetweenBarrelsShare = .2f;

    /// <summary>With this many rounds left in the clip or the reserve, the player looks at them while reloading.</summary>
    const int FewRounds = 6;

    Coroutine loading;
    double began;
    float duration;

    static World World => World.Current;

    public bool IsRunning => loading.Running;

    /// <summary>Progress from 0 to 1.</summary>
    public float Progress => IsRunning ? (float)Math.Clamp((World.Time - began) / duration, 0, 1) : 0;

    public void Begin(CarriedWeapon weapon)
    {
        int missing = Math.Min(weapon.ClipSize - weapon.ClipAmmo, weapon.ReserveAmmo);
        duration = weapon.Parameters.SecondsToReload(missing) * (missing < gun.Handling.Barrels ? OneBarrelShare : 1);
        began = World.Time;
        bool isLow = weapon.ClipAmmo is > 0 and <= FewRounds || weapon.ReserveAmmo < FewRounds;
        player.Animator.Play(isLow && !weapon.Parameters.ShellByShell ? Motion.CheckedReload : Motion.Reload, duration);
        loading = World.Coroutines.Run(Load(weapon), gun, Lifetime.UntilDestroyed);
    }

    IEnumerator<Wait> Load(CarriedWeapon weapon)
    {
        SetHandsFree(free: false);
        Play(gun.Handling.ClipOutSound);
        if (weapon.Parameters.ShellByShell)
        {
            for (int i = weapon.ClipSize - weapon.ClipAmmo; i > 0 && weapon.ReserveAmmo > 0; i--)
            {
                player.Animator.Play(Motion.Reload, weapon.Parameters.ReloadSeconds);
                yield return Wait.Seconds(weapon.Parameters.ReloadSeconds);
                weapon.Refill(1);
                Play("reload/shell");
            }
        }
        else if (gun.Handling.Barrels > 0)
        {
            float first = duration * gun.Handling.RefillAt, second = weapon.IsEmpty ? duration * BetweenBarrelsShare : 0;
            yield return Wait.Seconds(first);
            weapon.Refill(1);
            Play("reload/shell");
            yield return Wait.Seconds(second);
            if (second > 0) weapon.Refill(1);
            Play(gun.Handling.ClipInSound);
            yield return Wait.Seconds(duration - first - second);
        }
        else
        {
            yield return Wait.Seconds(duration * gun.Handling.RefillAt);
            weapon.Refill();
            Play(gun.Handling.ClipInSound);
            yield return Wait.Seconds(duration * (1 - gun.Handling.RefillAt));
        }
        loading = default;
        SetHandsFree(free: true);
    }

    /// <summary>Ends the reload. Rounds not yet in the clip stay in the reserve.</summary>
    public void End()
    {
        if (!IsRunning) return;
        loading.Stop();
        loading = default;
        player.Animator.Play(Motion.Ready);
        SetHandsFree(free: true);
    }

    void Play(string sound) => World.Sound.Play(sound, gun.Object);

    void SetHandsFree(bool free)
    {
        player.PlayerController.CanClimb = free;
        if (free) player.WeaponManager.Selector.RunQueued();
    }
}
