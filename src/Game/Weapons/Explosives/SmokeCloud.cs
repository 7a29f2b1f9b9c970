using System.Numerics;
using Engine;
using Engine.Physics;
using Game.Core;
using Game.Player;
using Game.Weapons.Guns;

namespace Game.Weapons.Explosives;

/// <summary>Smoke cloud that hides the players in it from everyone until it dissolves.</summary>
public sealed class SmokeCloud : RoundEffect, ITriggerListener
{
    public const float Radius = 6.5f;

    /// <summary>Radius in which the drawn smoke covers players. At its edge they stand in front of the smoke.</summary>
    const float DenseRadius = 3;
    const float Duration = 11;

    static readonly ObjectPool<SmokeCloud> template = new(() =>
    {
        var sceneObject = new SceneObject("smoke") { Layer = GameLayers.Volumes };
        sceneObject.Attach(new SphereCollider(DenseRadius) { IsTrigger = true });
        return sceneObject.Attach(new SmokeCloud());
    });

    public static void Spawn(in Blast source)
    {
        float left = Duration - source.Age;
        if (left <= 0) return;
        var smoke = template.Spawn(new(source.Position, Quaternion.Identity));
        World.Sound.Play("Smoke", smoke.Object);
        BlastEffects.SmokeCloud(World, source.Position, Radius, left);
        smoke.Object.ReleaseAfter(left);
    }

    // With overlapping clouds, the next physics step hides a player again who has left only one of them.
    void ITriggerListener.TriggerStays(Collider volume, Collider other) => Hide(other, true);
    void ITriggerListener.TriggerLeft(Collider volume, Collider other) => Hide(other, false);

    static void Hide(Collider other, bool hidden) { if (other.Object.Find<PlayerManager>() is { } player) player.IsHiddenBySmoke = hidden; }
}
