using System.Numerics;

namespace Engine.Animation;

/// <summary>Animates a body's hands from its upper-body state. Shared by the third-person body and the first-person arms.</summary>
public sealed class Hands(BodyAnimator animator)
{
    HandPose pose = HandPose.Rest(ItemGrip.Rifle);

    public ItemGrip Grip { get; set; } = ItemGrip.Rifle;

    /// <summary>Current hand pose. It follows the animation like a spring, which blends between motions.</summary>
    public ref readonly HandPose Pose => ref pose;

    /// <summary>Recoil strength: 1 when a shot is fired, then drops quickly to 0.</summary>
    public float Recoil { get; private set; }

    internal void Step(float seconds)
    {
        var motion = Grip[animator.Motion];
        var target = motion is null ? HandPose.Rest(Grip) : motion.At(animator.Progress, Grip);
        pose = HandPose.Between(pose, target, 1 - MathF.Exp(-26 * seconds));
        Recoil = animator.Motion == Motion.Fire ? MathF.Exp(-animator.InState * 14) : Recoil * MathF.Exp(-14 * seconds);
    }

    /// <summary>
    /// Places both hands on the held item with inverse kinematics. Shoulders must already be positioned; elbows bend towards the
    /// poles.
    /// </summary>
    public void PlaceHands(Vector3[] positions, Quaternion[] rotations, Vector3 item, Quaternion rotation, Vector3 rightPole,
        Vector3 leftPole)
    {
        PlaceHands(positions, rotations, Bone.RightArm, pose.Right, item, rotation, rightPole);
        PlaceHands(positions, rotations, Bone.LeftArm, pose.Left, item, rotation, leftPole);
    }

    static void PlaceHands(Vector3[] positions, Quaternion[] rotations, Bone arm, in Pose hand, Vector3 item, Quaternion rotation,
        Vector3 pole)
    {
        var turnedHand = rotation * hand.Rotation;
        LimbIK.Bend(positions, rotations, arm, item + Vector3.Transform(hand.Position, rotation) - Vector3.Transform(Humanoid.Palm(arm),
            turnedHand), pole);
        rotations[(int)arm + 2] = turnedHand;
    }
}
