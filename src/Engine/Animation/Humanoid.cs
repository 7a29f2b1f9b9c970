using System.Numerics;

namespace Engine.Animation;

/// <summary>Bones of the humanoid skeleton. The last one carries the held item.</summary>
public enum Bone : byte
{
    Hips, Spine, Chest, Head,
    LeftArm, LeftForearm, LeftHand, RightArm, RightForearm, RightHand,
    LeftThigh, LeftShin, LeftFoot, RightThigh, RightShin, RightFoot,
    Weapon,
}

/// <summary>The humanoid skeleton in its rest pose, in units. It stands with its feet at the origin and faces along z.</summary>
public static class Humanoid
{
    public const int BoneCount = 17;

    /// <summary>Units per metre in the proportions below.</summary>
    public const float UnitsPerMetre = 1.95f;

    static readonly int[] parents = [-1, 0, 1, 2, 2, 4, 5, 2, 7, 8, 0, 10, 11, 0, 13, 14, 2];

    static readonly Vector3[] offsets = Scaled(
        new(0, .93f, 0), new(0, .12f, 0), new(0, .18f, 0), new(0, .27f, .01f),
        new(-.235f, .17f, 0), new(0, -.25f, 0), new(0, -.25f, 0), new(.235f, .17f, 0), new(0, -.25f, 0), new(0, -.25f, 0),
        new(-.115f, -.04f, 0), new(0, -.4f, 0), new(0, -.4f, 0), new(.115f, -.04f, 0), new(0, -.4f, 0), new(0, -.4f, 0),
        default);

    static readonly Vector3[] bind = Bind();

    static Vector3[] Scaled(params Vector3[] metres) => [.. metres.Select(m => m * UnitsPerMetre)];

    static Vector3[] Bind()
    {
        var positions = new Vector3[BoneCount];
        for (int i = 0; i < BoneCount; i++) positions[i] = offsets[i] + (parents[i] < 0 ? default : positions[parents[i]]);
        return positions;
    }

    /// <summary>Index of a bone's parent, or -1 for the hips.</summary>
    public static int Parent(int bone) => parents[bone];

    /// <summary>Position relative to the parent, in the parent's space.</summary>
    public static Vector3 Offset(int bone) => offsets[bone];

    /// <summary>Position of the bone in the mesh, in the rest pose.</summary>
    public static Vector3 RestPosition(Bone bone) => bind[(int)bone];
    internal static Vector3 RestPosition(int bone) => bind[bone];

    /// <summary>Centre of the fist relative to the wrist, in the rest pose.</summary>
    public static Vector3 Palm(Bone arm) => new Vector3(arm == Bone.LeftArm ? .014f : -.014f, -.078f, 0) * UnitsPerMetre;

    /// <summary>Skinning matrix for a bone at the given position and rotation.</summary>
    public static Matrix4x4 SkinningMatrix(int bone, Vector3 position, Quaternion rotation) =>
        Matrix4x4.CreateTranslation(-bind[bone]) * Matrix4x4.CreateFromQuaternion(rotation) * Matrix4x4.CreateTranslation(position);

    public static float Length(Bone upper) => offsets[(int)upper + 1].Length();
}
