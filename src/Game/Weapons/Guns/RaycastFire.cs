using System.Numerics;
using Engine;
using Engine.Physics;
using Game.Core;
using Game.Player;
using Game.Weapons.Scenery;

namespace Game.Weapons.Guns;

/// <summary>Resolves shots by raycast on the shooter's device, and draws them. Each pellet is traced separately.</summary>
public sealed class RaycastFire : Component
{
    /// <summary>Units beyond weapon range at which shots still hit.</summary>
    public const float ExtraRange = 200;

    readonly List<ShotHit> hits = [];
    PlayerManager player = null!;

    public required ShotSync ShotSync { get; init; }

    /// <summary>Number of shots fired. <see cref="Hits"/> counts those that hit an opponent.</summary>
    public int Shots { get; private set; }
    public int Hits { get; private set; }

    protected override void OnCreated() => player = Find<PlayerManager>()!;

    /// <summary>Fires one shot, and sends it with all its hits.</summary>
    public void Fire(CarriedWeapon weapon, float spread)
    {
        hits.Clear();
        Shots++;
        byte zone = 0;
        var (from, forward) = player.Aim.ShotRay;
        for (int i = 0; i < weapon.Data.Pellets; i++)
        {
            var direction = AddSpread(forward, spread);
            if (!Trace(from, direction, weapon, i == 0, out var hit)) continue;
            hit.Object.Find<ExplosiveBarrel>()?.TakeDamage((int)weapon.Parameters.Damage, player.PlayerId.Id);
            if (PlayerManager.Of(hit.Object) is not { } target) continue;
            int hitZone = ZoneOf(hit.Object.Tag);
            if (hitZone == HitZone.Shield || !player.IsOpponentOf(target)) continue;
            if (hits.Count == 0) zone = (byte)hitZone;
            CountPellet(target.PlayerId.Id);
        }
        if (hits.Count > 0) Hits++;
        else if (player.WeaponManager.Gun.Handling.IsMelee) return; // the start of the attack was sent before
        int[] packed = hits.Count == 0 ? [] : new int[hits.Count];
        for (int i = 0; i < packed.Length; i++) packed[i] = hits[i].Packed;
        ShotSync.Send(zone, packed);
    }

    /// <summary>Shows the shot of a remote player, without damage.</summary>
    public void ShowShot(CarriedWeapon weapon)
    {
        var (from, forward) = player.Aim.ShotRay;
        Trace(from, forward, weapon, true, out _);
    }

    /// <summary>Adds a pellet to the hits on a player.</summary>
    void CountPellet(int targetId)
    {
        int index = 0;
        while (index < hits.Count && hits[index].TargetId != targetId) index++;
        if (index == hits.Count) hits.Add(new(targetId, 1)); else hits[index] = hits[index] with { Pellets = hits[index].Pellets + 1 };
    }

    /// <summary>Random direction within the given spread.</summary>
    static Vector3 AddSpread(Vector3 forward, float spread)
    {
        var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, forward) + new Vector3(1e-6f, 0, 0));
        var up = Vector3.Cross(forward, right);
        var random = World.Random;
        return Vector3.Normalize(forward + (up * (random.NextSingle() * 2 - 1) + right * (random.NextSingle() * 2 - 1)) * spread);
    }

    /// <summary>Distance at which the weapon can still hit.</summary>
    public static float MaxRangeOf(CarriedWeapon weapon) =>
        weapon.Parameters.Range + (GunHandling.Of(weapon.Data.Kind).IsMelee ? 0 : ExtraRange);

    /// <summary>Traces one pellet, and draws its path and impact.</summary>
    bool Trace(Vector3 from, Vector3 direction, CarriedWeapon weapon, bool isFirstPellet, out RayHit hit)
    {
        var gun = player.WeaponManager.Gun;
        float range = MaxRangeOf(weapon);
        bool hasHit = World.Physics.RayCast(from, direction, range, GameLayers.Shootable, out hit, Object.Root);
        var end = hasHit ? hit.Point : from + direction * range;
        var muzzle = player.Aim.Muzzle;
        if (gun.Look.Projectile is { } arrow) Arrow.Shoot(arrow, muzzle, end, hasHit ? hit.Object : null);
        else if (isFirstPellet && !gun.Handling.IsMelee) ShotEffects.Tracer(World, muzzle, end);
        if (hasHit)
        {
            if (PlayerManager.Of(hit.Object) is { } hitPlayer)
            {
                // In first person, the player's own blood would block the view.
                if (!hitPlayer.Aim.IsFirstPerson) ShotEffects.Blood(World, hit.Point, direction);
            }
            else ShotEffects.Impact(World, hit.Point, hit.Normal, isFirstPellet);
        }
        return hasHit;
    }

    public static int ZoneOf(string tag) =>
        tag switch { Tags.Head => HitZone.Head, Tags.Armour => HitZone.Armour, Tags.Shield => HitZone.Shield, _ => HitZone.Other };
}
