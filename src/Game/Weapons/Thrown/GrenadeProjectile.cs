using System.Numerics;
using Engine;
using Engine.Drawing;
using Engine.Physics;
using Game.Core;
using Game.Core.Tables;
using Game.Guns;
using Game.Player;

namespace Game.Weapons.Thrown;

/// <summary>What flies from a hand and goes off at the first thing it touches.</summary>
public sealed class GrenadeProjectile : Component, IContactListener
{
    public const float Radius = .24f;
    const float RadiusOfEffect = 11, Longest = 12, Spin = 9;

    static readonly Template<GrenadeProjectile> template = new("Grenade", () =>
    {
        var grenade = new GrenadeProjectile();
        var thing = new SceneObject("grenade") { Layer = GameLayers.Projectiles };
        thing.Attach(grenade.look);
        thing.Attach(new SphereCollider(Radius));
        thing.Attach(grenade.body);
        return thing.Attach(grenade);
    });

    readonly MeshView look = new() { Outlined = true };
    readonly RigidBody body = new() { Mass = .5f };
    Blast blast;
    bool armed;

    internal static void Fly(int explosiveId, PlayerManager thrower, Vector3 from, Vector3 velocity)
    {
        var grenade = Pool.Named("Bullet").Spawn(template, new(from, Quaternion.Identity));
        grenade.look.Mesh = GunLook.Of(explosiveId).Body;
        grenade.body.PassesThrough = thrower.Object;
        grenade.body.Velocity = velocity;
        grenade.body.Spin = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, velocity) + new Vector3(0, 1, 0)) * Spin;
        var data = WeaponUpgradeDataHolder.Instance.GetWeaponUpgradeDataOf(explosiveId);
        (grenade.blast, grenade.armed) = (new(default, thrower, explosiveId, RadiusOfEffect, data.DefaultParameters.Damage), true);
        grenade.Object.ReleaseAfter(Longest);                     // it has left the arena
    }

    /// <summary>What rests in the pool remembers nobody.</summary>
    protected override void OnDisabled() => (blast, armed, body.PassesThrough) = (default, false, null);

    void IContactListener.ContactBegan(Collider other, Vector3 point, Vector3 normal)
    {
        if (!armed) return;
        armed = false;
        Explosives.GoOff(World, blast with { Place = point + normal * Radius });
        Object.Release();
    }
}
