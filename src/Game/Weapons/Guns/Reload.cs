using Engine;
using Engine.Animation;
using Game.Player;

namespace Game.Weapons.Guns;

/// <summary>
/// Reload of a weapon: the whole clip at once, round by round, or barrel by barrel. Meanwhile, the player can't climb or switch weapons.
/// </summary>
sealed class Reload(Gun gun, PlayerManager player)
{
    /// <summary>Time to load one of two barrels, as a fraction of loading both.</summary>
    const float OneBarrelShare = .6f;

    /// <summary>Fractions of a reload after which the second barrel is loaded, and after which both snap shut.</summary>
    const float SecondBarrelAt = .7f, BarrelsClosedAt = .86f;

    /// <summary>With this many rounds left in the clip or the reserve, the player looks at them while reloading.</summary>
    const int FewRounds = 6;

    Coroutine loading;
    double began, motionBegan;
    float duration, motionSeconds;
    Motion motion;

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
        Animate(isLow && !weapon.Parameters.ShellByShell ? Motion.CheckedReload : Motion.Reload, duration);
        loading = World.Coroutines.Run(Load(weapon, missing), gun);
    }

    void Animate(Motion newMotion, float seconds)
    {
        (motion, motionBegan, motionSeconds) = (newMotion, World.Time, seconds);
        gun.MoveHands(motion, seconds);
    }

    /// <summary>Continues the animation when the hands are free again after a throw, or after they held up a shield.</summary>
    public void ContinueMotion()
    {
        float elapsed = (float)(World.Time - motionBegan);
        if (IsRunning && player.Animator.Motion == Motion.Ready && elapsed < motionSeconds)
            player.Animator.Play(motion, motionSeconds, elapsed);
    }

    IEnumerator<Wait> Load(CarriedWeapon weapon, int missing)
    {
        var sounds = gun.Handling.Sounds;
        Play(sounds.ReloadStart);
        if (weapon.Parameters.ShellByShell)
        {
            for (int i = weapon.ClipSize - weapon.ClipAmmo; i > 0 && weapon.ReserveAmmo > 0; i--)
            {
                Animate(Motion.Reload, weapon.Parameters.ReloadSeconds);
                yield return Wait.Seconds(weapon.Parameters.ReloadSeconds);
                weapon.Refill(1);
                Play("reload/shell");
            }
            gun.CloseAfterReload();
        }
        else if (gun.Handling.Barrels > 0)
        {
            yield return Until(gun.Handling.RefillAt);
            weapon.Refill(1);
            Play("reload/shell");
            yield return Until(SecondBarrelAt);
            weapon.Refill();                                      // an upgrade adds a third round
            if (missing > 1) Play("reload/shell");
            yield return Until(BarrelsClosedAt);
            Play(sounds.ReloadEnd);
            yield return Until(1);
        }
        else
        {
            yield return Until(gun.Handling.RefillAt);
            weapon.Refill();
            Play(sounds.ReloadEnd);
            yield return Until(GunHandling.BoltForward);
            Play(sounds.BoltForward);
            yield return Until(1);
        }
    }

    /// <summary>Waits until a fraction of the reload has passed.</summary>
    Wait Until(float progress) => Wait.Seconds((float)(began + duration * progress - World.Time));

    /// <summary>Ends the reload. Rounds not yet in the clip stay in the reserve.</summary>
    public void End()
    {
        if (!IsRunning) return;
        loading.Stop();
        gun.MoveHands(Motion.Ready);
    }

    void Play(string sound) => World.Sound.Play(sound, gun.Object);
}
