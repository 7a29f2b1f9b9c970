using System.Numerics;

namespace Engine.Animation;

/// <summary>
/// How a pair of hands holds something and what they do with it, in its own space: z ahead, y up. Each hand is given by the
/// middle of what its fist closes about, and its turn; a hand at rest hangs down and looks ahead.
/// </summary>
public sealed record Handling
{
    readonly HandMotion?[] motions = new HandMotion?[Enum.GetValues<Motion>().Length];

    public Handling(Pose right, Pose left, params ReadOnlySpan<(Motion Motion, HandMotion Hands)> motions)
    {
        (Right, Left) = (right, left);
        foreach (var (motion, hands) in motions) this.motions[(int)motion] = hands;
    }

    public Pose Right { get; }
    public Pose Left { get; }

    /// <summary>How far off the usual place before the chest it is held: right, up, ahead.</summary>
    public Vector3 Place { get; init; }

    /// <summary>How much further it comes up when it is ready to fire, in units: the stock of a rifle to the cheek.</summary>
    public Vector3 ReadyOffset { get; init; }

    /// <summary>Degrees by which the chest turns away for that.</summary>
    public float StanceYaw { get; init; }

    /// <summary>Degrees by which it leans at rest; what is swung is held up.</summary>
    public Vector3 Tilt { get; init; }

    /// <summary>Null where the hands stay as they are.</summary>
    public HandMotion? this[Motion motion] => motions[(int)motion];

    // ---- how hands are turned ----

    /// <summary>About a handle that stands up and leans back a little, as on every gun.</summary>
    public static readonly Quaternion OnHandle = Turn.Euler(-74, 0);

    /// <summary>The left hand, palm up, below a barrel.</summary>
    public static readonly Quaternion Below = Turn.Euler(0, -24) * Turn.Euler(0, 0, 118);

    public static readonly Handling Rifle = new(new(new(0, -.17f, -.1f), OnHandle), new(new(0, -.05f, .56f), Below));
}

/// <summary>
/// One key pose of a motion. Hands that aren't named are where they rest. Move is to the right, up and ahead; angles are in
/// degrees, Body those by which the chest turns besides.
/// </summary>
public sealed record HandKey(float At)
{
    public Vector3 Move { get; init; }
    public Vector3 Tilt { get; init; }
    public Vector3 Body { get; init; }
    public Pose? Right { get; init; }
    public Pose? Left { get; init; }
}

/// <summary>What hands do, as a handful of key poses from 0 to 1 with smooth ways between them. It begins and ends at rest.</summary>
public sealed class HandMotion(params HandKey[] keys)
{
    public HandPose At(float share, Handling rest)
    {
        int next = 0;
        while (next < keys.Length && keys[next].At <= share) next++;
        float from = next == 0 ? 0 : keys[next - 1].At, to = next == keys.Length ? 1 : keys[next].At;
        float t = to > from ? (share - from) / (to - from) : 1;
        return HandPose.Between(Of(next - 1, rest), Of(next, rest), t * t * (3 - 2 * t));
    }

    HandPose Of(int key, Handling rest)
    {
        if ((uint)key >= (uint)keys.Length) return HandPose.Rest(rest);
        var k = keys[key];
        return new() { Move = k.Move, Tilt = k.Tilt, Body = k.Body, Right = k.Right ?? rest.Right, Left = k.Left ?? rest.Left };
    }
}

/// <summary>Where the hands are at a moment, and how far what they hold is off its place.</summary>
public struct HandPose
{
    public Vector3 Move, Tilt, Body;
    public Pose Right, Left;

    public static HandPose Rest(Handling handling) => new() { Tilt = handling.Tilt, Right = handling.Right, Left = handling.Left };

    public static HandPose Between(in HandPose a, in HandPose b, float t) => new()
    {
        Move = Vector3.Lerp(a.Move, b.Move, t),
        Tilt = Vector3.Lerp(a.Tilt, b.Tilt, t),
        Body = Vector3.Lerp(a.Body, b.Body, t),
        Right = Between(a.Right, b.Right, t),
        Left = Between(a.Left, b.Left, t),
    };

    static Pose Between(Pose a, Pose b, float t) => new(Vector3.Lerp(a.Position, b.Position, t),
        Quaternion.Slerp(a.Rotation, b.Rotation, t));
}
