using System.Numerics;
using Engine;
using Game.Core;
using Game.Guns;
using Game.Player;

namespace Game.Weapons.Thrown;

/// <summary>Something goes off there. Without an owner it was the scenery.</summary>
/// <param name="SourceWeaponId">What it is told as.</param>
/// <param name="Damage">In the middle; none is left at the edge.</param>
public readonly record struct Blast(Vector3 Place, PlayerManager? Owner, int SourceWeaponId, float Radius, float Damage);

/// <summary>The four things to throw, and what each does where it lands.</summary>
public static class Explosives
{
    static readonly Dictionary<int, Action<World, Blast>> all = new()
    {
        [DataManager.GrenadeId] = static (world, blast) =>
        {
            BlastEffects.Explosion(world, blast.Place);
            ExplosionForce.Strike(world, blast, "explosion");
        },
        [DataManager.SoundWaveId] = static (world, blast) =>
        {
            BlastEffects.SoundRing(world, blast.Place, blast.Radius);
            ExplosionForce.Strike(world, blast, "Soundwave");
        },
        [DataManager.FlashBombId] = static (world, blast) =>
        {
            BlastEffects.Flashbang(world, blast.Place);
            FlashExplosionEffect.Blind(world, blast.Place);
        },
        [DataManager.SmokeBombId] = static (_, blast) => SmokeExplosionEffect.Rise(blast.Place),
    };

    public static bool IsOne(int weaponId) => all.ContainsKey(weaponId);

    public static void GoOff(World world, in Blast blast) => all[blast.SourceWeaponId](world, blast);
}
