using Engine;
using Game.Player;

namespace Game.Weapons.Guns;

/// <summary>
/// Reload of a weapon: the whole clip at once, round by round, or barrel by barrel. Meanwhile, the player can't climb or switch weapons.
/// </summary>
sealed class Reload(Gun gun, PlayerManager player)
{
    /// <summary>Time to load one of two barrels, as a fraction of loading both, and the fraction of that between the two shells.</summary>
    const float OneBarrel = .6f, BetweenBarrels = .2f;

    Coroutine loading;
    double began;
    float length;

    static World World => World.Current;

    public bool IsRunning => loading.Running;

    /// <summary>Progress from 0 to 1.</summary>
    public float Share => IsRunning ? (float)Math.Clamp((World.Time - began) / length, 0, 1) : 0;

    public void Begin(CarriedWeapon weapon)
    {
        int missing = Math.Min(weapon.ClipSize - weapon.CurrentAmmo, weapon.TotalAmmo);
        length = weapon.Parameters.ReloadSeconds * (weapon.Data.ShellByShell ? missing : missing < gun.Description.Barrels ? OneBarrel : 1);
        began = World.Time;
        player.Animator.SetFloat("reloadAnimationSpeed", 2 / length);
        player.Animator.SetFloat("reloadOnceAnimationSpeed", 1 / weapon.Parameters.ReloadSeconds);
        player.Animator.SetTrigger("Reload");
        loading = World.Coroutines.Run(Load(weapon), gun, Lifetime.UntilDestroyed);
    }

    IEnumerator<Wait> Load(CarriedWeapon weapon)
    {
        SetHands(free: false);
        Play(gun.Description.OutSound);
        if (weapon.Data.ShellByShell)
        {
            for (int i = weapon.ClipSize - weapon.CurrentAmmo; i > 0 && weapon.TotalAmmo > 0; i--)
            {
                player.Animator.SetTrigger("ReloadOnce");
                yield return Wait.Seconds(weapon.Parameters.ReloadSeconds);
                weapon.Refill(1);
                Play("reload/shell");
            }
        }
        else if (gun.Description.Barrels > 0)
        {
            float first = length * gun.Description.RefillAt, second = weapon.IsEmpty ? length * BetweenBarrels : 0;
            yield return Wait.Seconds(first);
            weapon.Refill(1);
            Play("reload/shell");
            yield return Wait.Seconds(second);
            if (second > 0) weapon.Refill(1);
            Play(gun.Description.InSound);
            yield return Wait.Seconds(length - first - second);
        }
        else
        {
            yield return Wait.Seconds(length * gun.Description.RefillAt);
            weapon.Refill();
            Play(gun.Description.InSound);
            yield return Wait.Seconds(length * (1 - gun.Description.RefillAt));
        }
        loading = default;
        SetHands(free: true);
    }

    /// <summary>Ends the reload. Rounds not yet in the clip stay in the reserve.</summary>
    public void End()
    {
        if (!IsRunning) return;
        loading.Stop();
        loading = default;
        player.Animator.SetTrigger("Idle");
        SetHands(free: true);
    }

    void Play(string sound) => World.Sound.Play(sound, gun.Object);

    void SetHands(bool free)
    {
        player.PlayerController.CanClimb = free;
        if (free) player.WeaponManager.Selector.Continue();
    }
}
