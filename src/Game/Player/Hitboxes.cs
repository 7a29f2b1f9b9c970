using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Physics;
using Game.Core;

namespace Game.Player;

/// <summary>Hitboxes of a player's body. They follow the skeleton, so a crouching player is a smaller target.</summary>
static class Hitboxes
{
    public static void AttachTo(HumanoidPose pose)
    {
        Add(pose, Bone.Head, new SphereCollider(.4f) { IsHitbox = true }, new(0, .24f, .02f), Tags.Head);
        Add(pose, Bone.Chest, new CapsuleCollider(.46f, 1.16f) { IsHitbox = true }, new(0, .08f, 0), Tags.Armour);
        Add(pose, Bone.Hips, new CapsuleCollider(.4f, .8f) { IsHitbox = true }, default, Tags.Armour);
        foreach (var thigh in (ReadOnlySpan<Bone>)[Bone.LeftThigh, Bone.RightThigh])
        {
            Add(pose, thigh, new CapsuleCollider(.2f, .86f) { IsHitbox = true }, new(0, -.4f, 0));
            Add(pose, thigh + 1, new CapsuleCollider(.17f, .9f) { IsHitbox = true }, new(0, -.42f, 0));
            Add(pose, thigh + 2, new BoxCollider(new(.34f, .24f, .64f)) { IsHitbox = true }, new(0, -.06f, .1f));
        }
        foreach (var arm in (ReadOnlySpan<Bone>)[Bone.LeftArm, Bone.RightArm])
        {
            Add(pose, arm, new CapsuleCollider(.16f, .62f) { IsHitbox = true }, new(0, -.24f, 0));
            Add(pose, arm + 1, new CapsuleCollider(.13f, .7f) { IsHitbox = true }, new(0, -.29f, 0));
        }
    }

    static void Add(HumanoidPose pose, Bone bone, Collider collider, Vector3 offset, string tag = "") =>
        pose.AttachToBone(bone, new SceneObject("hit " + bone) { Tag = tag }, offset).Attach(collider);
}
