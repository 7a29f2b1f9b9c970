using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Physics;
using Game.Core;
using Game.Core.Tables;

namespace Game.Player;

/// <summary>Turns the body into a ragdoll on death, thrown away from the killer, and restores it on respawn.</summary>
public sealed class RagdollController(HumanoidPose pose, Ragdoll ragdoll) : Component
{
    const float ExplosionImpulse = 160;

    /// <summary>Share of their speed that players keep who run into water. With all of it, they would land on the other shore.</summary>
    const float InWater = .4f;

    /// <param name="weaponId">Weapon that has killed the player.</param>
    public void EnableRagdoll(Vector3 directionOfImpact, int weaponId)
    {
        var random = World.Random;
        if (directionOfImpact.LengthSquared() < 1e-4f) directionOfImpact = new(random.NextSingle() - .5f, 0, random.NextSingle() - .5f);
        var away = Vector3.Normalize(directionOfImpact + new Vector3(1e-5f, .25f, 0));
        var velocity = Find<CharacterController>()!.Velocity * (weaponId < 0 ? InWater : 1);
        ragdoll.StartSimulation(pose.BonePositions, pose.BoneRotations, velocity);
        pose.PoseOverride = ragdoll.Read;
        ragdoll.Push(away * (weaponId == WeaponIds.ArenaExplosion ? ExplosionImpulse
            : WeaponTable.Instance.Get(weaponId).DeathImpactForce));
    }

    public void DisableRagdoll()
    {
        ragdoll.StopSimulation();
        pose.PoseOverride = null;
    }
}
