using System.Numerics;

namespace Engine.Animation;

/// <summary>The bones of everything that walks on two legs; the last carries what it holds.</summary>
public enum Bone : byte
{
    Hips, Spine, Chest, Head,
    LeftArm, LeftForearm, LeftHand, RightArm, RightForearm, RightHand,
    LeftThigh, LeftShin, LeftFoot, RightThigh, RightShin, RightFoot,
    Weapon,
}

/// <summary>The skeleton that bodies are built on, in units, standing with its feet at the origin and looking along z.</summary>
public static class Humanoid
{
    public const int Bones = 17;

    /// <summary>What one metre of the proportions below measures.</summary>
    public const float Size = 1.95f;

    static readonly int[] parents = [-1, 0, 1, 2, 2, 4, 5, 2, 7, 8, 0, 10, 11, 0, 13, 14, 2];

    static readonly Vector3[] offsets = Scaled(
        new(0, .93f, 0), new(0, .12f, 0), new(0, .18f, 0), new(0, .27f, .01f),
        new(-.235f, .17f, 0), new(0, -.25f, 0), new(0, -.25f, 0), new(.235f, .17f, 0), new(0, -.25f, 0), new(0, -.25f, 0),
        new(-.115f, -.04f, 0), new(0, -.4f, 0), new(0, -.4f, 0), new(.115f, -.04f, 0), new(0, -.4f, 0), new(0, -.4f, 0),
        default);

    static readonly Vector3[] bind = Bind();

    static Vector3[] Scaled(params Vector3[] metres) => [.. metres.Select(m => m * Size)];

    static Vector3[] Bind()
    {
        var places = new Vector3[Bones];
        for (int i = 0; i < Bones; i++) places[i] = offsets[i] + (parents[i] < 0 ? default : places[parents[i]]);
        return places;
    }

    /// <summary>-1 for the hips.</summary>
    public static int Parent(int bone) => parents[bone];

    /// <summary>From the parent, in its space.</summary>
    public static Vector3 Offset(int bone) => offsets[bone];

    /// <summary>Where the bone is in the mesh.</summary>
    public static Vector3 Rest(Bone bone) => bind[(int)bone];
    internal static Vector3 Rest(int bone) => bind[bone];

    /// <summary>The middle of a fist, seen from its wrist at rest.</summary>
    public static Vector3 Palm(Bone arm) => new Vector3(arm == Bone.LeftArm ? .014f : -.014f, -.078f, 0) * Size;

    /// <summary>Takes the mesh's part of a bone to where the bone is now.</summary>
    public static Matrix4x4 Skin(int bone, Vector3 place, Quaternion turn) =>
        Matrix4x4.CreateTranslation(-bind[bone]) * Matrix4x4.CreateFromQuaternion(turn) * Matrix4x4.CreateTranslation(place);

    public static float Length(Bone upper) => offsets[(int)upper + 1].Length();
}
