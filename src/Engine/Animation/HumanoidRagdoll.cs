using System.Numerics;
using Engine.Physics;

namespace Engine.Animation;

/// <summary>Ragdoll setup of a humanoid: limbs and joints, in metres and kilograms.</summary>
public static class HumanoidRagdoll
{
    public static readonly RagdollPlan Plan = new(
        [.. Enumerable.Range(0, Humanoid.BoneCount).Select(Humanoid.RestPosition)],
        [.. Enumerable.Range(0, Humanoid.BoneCount).Select(b => b == (int)Bone.Weapon ? (int)Bone.RightHand : Humanoid.Parent(b))],
        [
            Box(Bone.Hips, 12, new(.32f, .22f, .22f), .02f, default),
            Box(Bone.Chest, 22, new(.36f, .36f, .24f), .08f, Joint.Ball(Vector3.UnitY, Vector3.UnitY, 35, 25)),
            new((int)Bone.Head, 5,
                () => new SphereCollider(.15f * Humanoid.UnitsPerMetre)
                {
                    Center = new(0, .13f * Humanoid.UnitsPerMetre, 0), IgnoresRays = true,
                },
                Joint.Ball(Vector3.UnitY, Vector3.UnitY, 40, 50)),
            .. Side(-1, Bone.LeftArm, Bone.LeftThigh),
            .. Side(1, Bone.RightArm, Bone.RightThigh),
        ]);

    static Limb[] Side(int side, Bone arm, Bone thigh) =>
    [
        Rod(arm, 2.5f, .055f, .25f, Joint.Ball(-Vector3.UnitY, new(side * .75f, -.5f, .45f), 85, 90)),
        Rod(arm + 1, 1.8f, .05f, .34f, Joint.Hinge(Vector3.UnitX, -140, 0)),
        Rod(thigh, 8, .08f, .4f, Joint.Ball(-Vector3.UnitY, new(side * .22f, -1, .42f), 57, 32)) with { InitialSpin = new(-2.5f, 0, 0) },
        Rod(thigh + 1, 4, .065f, .46f, Joint.Hinge(Vector3.UnitX, 0, 130)) with
        {
            InitialSpin = new(5, 0, 0), Apart = side > 0 ? ((int)Bone.LeftShin, .14f * Humanoid.UnitsPerMetre) : null,
        },
    ];

    static Limb Box(Bone bone, float mass, Vector3 size, float up, Joint joint) =>
        new((int)bone, mass, () => new BoxCollider(size * Humanoid.UnitsPerMetre)
        {
            Center = new(0, up * Humanoid.UnitsPerMetre, 0), IgnoresRays = true,
        }, joint);

    /// <summary>A capsule-shaped limb that hangs down from its joint.</summary>
    static Limb Rod(Bone bone, float mass, float radius, float length, Joint joint) =>
        new((int)bone, mass, () => new CapsuleCollider(radius * Humanoid.UnitsPerMetre, length * Humanoid.UnitsPerMetre)
        {
            Center = new(0, -length / 2 * Humanoid.UnitsPerMetre, 0), IgnoresRays = true,
        }, joint);
}
