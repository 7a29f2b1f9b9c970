using System.Numerics;
using Engine;
using Engine.Sound;
using Game.Core;
using Game.Match;
using Game.Player;
using Game.Weapons.Guns;
using Game.Weapons.Scenery;

namespace Game.Weapons;

/// <summary>Flame of a flamethrower. Each device draws it while the player fires, and applies the damage to the players it owns.</summary>
public sealed class Flamethrower(PlayerManager player)
{
    /// <summary>Half angle of the cone in degrees, and seconds that the sound continues after the last burst.</summary>
    const float ConeAngle = 13, SoundDuration = .18f;

    SoundHandle sound;
    double soundEnd;

    /// <summary>Fires one short burst of flame.</summary>
    public void Fire(CarriedWeapon weapon)
    {
        var (world, parameters) = (World.Current, weapon.Parameters);
        var (eye, forward) = player.Aim.ShotRay;
        var muzzle = player.Aim.Muzzle;
        BlastEffects.Flame(world, muzzle, forward);
        BlastEffects.Flame(world, muzzle + forward * .7f, forward);
        if (soundEnd < world.Time) sound = world.Sound.Play(weapon.Data.FireSound, player.Object, loops: true);
        soundEnd = world.Time + SoundDuration;
        if (player.IsOwned && world.Physics.RayCast(eye, forward, parameters.Range, GameLayers.Shootable, out var hit, player.Object))
            hit.Object.Find<ExplosiveBarrel>()?.TakeDamage((int)parameters.Damage, player.PlayerId.Id);
        foreach (var other in GameManager.Instance!.Players)
        {
            if (other == player || !other.Exists() || !other.IsAlive()) continue;
            var offset = other.Chest - eye;
            float distance = offset.Length();
            if (distance > parameters.Range || Vector3.Dot(offset, forward) < distance * MathF.Cos(ConeAngle * Rotations.Degree)
                && distance > 1.5f
                || world.Physics.Blocked(eye, other.Chest, GameLayers.Solid)) continue;
            other.DamageHandler.GasDamage(new(parameters.Damage, 0, weapon.WeaponId, player));
        }
    }

    /// <summary>Updates the sound. Call it once per frame.</summary>
    public void UpdateSound()
    {
        if (soundEnd == 0 || World.Current.Time < soundEnd) return;
        World.Current.Sound.Stop(sound);
        soundEnd = 0;
    }
}
