using System.Numerics;
using Engine;
using Engine.Animation;
using Game.Core;
using Game.Core.Tables;
using Game.Menu;
using Game.Weapons.Guns;

namespace Game.Films;

/// <summary>A fighter who presents one gun and then fires another.</summary>
sealed class FilmActor(Outfit outfit, int gun) : StandingFighter(outfit, gun)
{
    const float Reach = 60;

    public void Fire(int weaponId)
    {
        HoldWeapon(weaponId);
        Relaxed = false;
        Run(FireRepeatedly(WeaponTable.Instance.Get(weaponId)));
    }

    IEnumerator<Wait> FireRepeatedly(WeaponData weapon)
    {
        const float pause = 1.1f;
        float seconds = weapon.DefaultParameters.FireSeconds;
        yield return Wait.Seconds(.6f);
        while (true)
        {
            var impact = Object.Position;
            for (int shot = 0; shot < Math.Max(1, (int)(1 / seconds)); shot++)
            {
                impact = FireOnce(weapon.FireSound);
                Animator.Play(Motion.Fire, seconds);
                yield return Wait.Seconds(seconds);
            }
            BlastEffects.Explosion(World, impact, 10, 1.2f);
            World.Sound.PlayAt("explosion", impact);
            yield return Wait.Seconds(pause);
        }
    }

    /// <summary>Fires once and returns the point of impact.</summary>
    Vector3 FireOnce(string sound)
    {
        var (from, ahead) = (Gun.Muzzle, Object.Forward);
        var to = from + ahead * Reach;
        if (World.Physics.RayCast(from, ahead, Reach, GameLayers.Solid, out var hit))
        {
            to = hit.Point;
            ShotEffects.Impact(World, hit, full: true);
        }
        ShotEffects.MuzzleFlash(World, Object, from, ahead);
        ShotEffects.Tracer(World, from, to);
        World.Sound.Play(sound, Object, delay: 0);                // any delay, even 0, keeps the rhythm exact
        Gun.CountShot();
        return to;
    }
}
