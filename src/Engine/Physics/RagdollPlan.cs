using System.Numerics;

namespace Engine.Physics;

/// <summary>How a limb hangs on the one before it. Directions are those of the skeleton at rest, angles in degrees.</summary>
public readonly record struct Joint
{
    /// <summary>A hinge turns about this and nothing else; of a ball joint it is the middle of where the limb may point.</summary>
    internal Vector3 Axis { get; private init; }
    internal Vector3 Along { get; private init; }
    internal float From { get; private init; }
    internal float To { get; private init; }
    internal float Twist { get; private init; }
    internal bool IsHinge => Along == default;

    /// <summary>A shoulder: the limb, which lies along a direction, may point up to an angle away from another, and twist.</summary>
    public static Joint Ball(Vector3 along, Vector3 towards, float angle, float twist) =>
        new() { Along = Vector3.Normalize(along), Axis = Vector3.Normalize(towards), To = angle, Twist = twist };

    /// <summary>An elbow.</summary>
    public static Joint Hinge(Vector3 axis, float from, float to) => new() { Axis = Vector3.Normalize(axis), From = from, To = to };
}

/// <summary>A solid part of one who falls. Its shape is made in the space of its bone; the joint is where the bone begins.</summary>
public sealed record Limb(int Bone, float Mass, Func<Collider> Shape, Joint Joint = default)
{
    /// <summary>How it begins to turn when its body falls, in its own space: knees that give way. Radians a second.</summary>
    public Vector3 Gives { get; init; }
}

/// <summary>
/// What a skeleton is made of when nothing holds it. Bones come after their parents and are unturned at rest; those without
/// a limb keep their place on the bone before. The first limb has no joint: all others hang on it.
/// </summary>
public sealed class RagdollPlan
{
    public RagdollPlan(Vector3[] rest, int[] parents, params Limb[] limbs)
    {
        (Rest, Parents, Limbs) = (rest, parents, limbs);
        LimbOf = [.. parents.Select((_, bone) => Array.FindIndex(limbs, l => l.Bone == bone))];
        Before = [.. limbs.Select(l => Above(l.Bone))];
    }

    internal Vector3[] Rest { get; }
    internal int[] Parents { get; }
    internal Limb[] Limbs { get; }

    /// <summary>The limb of each bone, or -1.</summary>
    internal int[] LimbOf { get; }

    /// <summary>The limb that each limb hangs on, or -1.</summary>
    internal int[] Before { get; }

    int Above(int bone)
    {
        for (bone = Parents[bone]; bone >= 0; bone = Parents[bone]) if (LimbOf[bone] >= 0) return LimbOf[bone];
        return -1;
    }
}
