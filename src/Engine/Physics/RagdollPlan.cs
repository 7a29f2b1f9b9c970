using System.Numerics;

namespace Engine.Physics;

/// <summary>
/// How a limb is attached to its parent limb. Directions are those of the skeleton in its rest pose; angles are in degrees.
/// </summary>
public readonly record struct Joint
{
    /// <summary>Rotation axis of a hinge, or the centre of a ball joint's cone.</summary>
    internal Vector3 Axis { get; private init; }
    internal Vector3 Along { get; private init; }
    internal float From { get; private init; }
    internal float To { get; private init; }
    internal float Twist { get; private init; }
    internal bool IsHinge => Along == default;

    /// <summary>
    /// A ball joint such as a shoulder. The limb lies along one direction, may point up to an angle away from another, and can
    /// twist.
    /// </summary>
    public static Joint Ball(Vector3 along, Vector3 towards, float angle, float twist) =>
        new() { Along = Vector3.Normalize(along), Axis = Vector3.Normalize(towards), To = angle, Twist = twist };

    /// <summary>A joint with one axis, such as an elbow.</summary>
    public static Joint Hinge(Vector3 axis, float from, float to) => new() { Axis = Vector3.Normalize(axis), From = from, To = to };
}

/// <summary>A rigid part of a ragdoll. Its shape is in the space of its bone, and the joint is at the bone's origin.</summary>
public sealed record Limb(int Bone, float Mass, Func<Collider> Shape, Joint Joint = default)
{
    /// <summary>Initial angular velocity in local space, in radians per second: makes the knees buckle.</summary>
    public Vector3 InitialSpin { get; init; }

    /// <summary>Another limb, and how much farther away than in the rest pose it stays. Limbs of a ragdoll don't collide.</summary>
    public (int Bone, float More)? Apart { get; init; }
}

/// <summary>
/// Limbs and joints of a skeleton for ragdolls. Bones must come after their parents and have no rotation in the rest pose. Bones
/// without a limb stay fixed to their parent. The first limb is the root and has no joint.
/// </summary>
public sealed class RagdollPlan
{
    public RagdollPlan(Vector3[] rest, int[] parents, params Limb[] limbs)
    {
        (Rest, Parents, Limbs) = (rest, parents, limbs);
        LimbOf = [.. parents.Select((_, bone) => Array.FindIndex(limbs, l => l.Bone == bone))];
        ParentLimbs = [.. limbs.Select(l => LimbAbove(l.Bone))];
    }

    internal Vector3[] Rest { get; }
    internal int[] Parents { get; }
    internal Limb[] Limbs { get; }

    /// <summary>Index of each bone's limb, or -1.</summary>
    internal int[] LimbOf { get; }

    /// <summary>Index of each limb's parent limb, or -1.</summary>
    internal int[] ParentLimbs { get; }

    int LimbAbove(int bone)
    {
        for (bone = Parents[bone]; bone >= 0; bone = Parents[bone]) if (LimbOf[bone] >= 0) return LimbOf[bone];
        return -1;
    }
}
