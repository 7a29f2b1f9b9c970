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
        var wanted = motion is null ? HandPose.Rest(Grip) : motion.At(animator.Progress, Grip);
        pose = HandPose.Between(pose, wanted, 1 - MathF.Exp(-26 * seconds));
        Recoil = animator.Motion == Motion.Fire ? MathF.Exp(-animator.InState * 14) : Recoil * MathF.Exp(-14 * seconds);
    }

    /// <summary>
    /// Places both hands on the held item with inverse kinematics. Shoulders must already be positioned; elbows bend towards the
    /// poles.
    /// </summary>
    public void PlaceHands(Vector3[] places, Quaternion[] turned, Vector3 held, Quaternion turn, Vector3 rightPole, Vector3 leftPole)
    {
        PlaceHands(places, turned, Bone.RightArm, pose.Right, held, turn, rightPole);
        PlaceHands(places, turned, Bone.LeftArm, pose.Left, held, turn, leftPole);
    }

    static void PlaceHands(Vector3[] places, Quaternion[] turned, Bone arm, in Pose hand, Vector3 held, Quaternion turn, Vector3 pole)
    {
        var turnedHand = turn * hand.Rotation;
        LimbIK.Bend(places, turned, arm, held + Vector3.Transform(hand.Position, turn) - Vector3.Transform(Humanoid.Palm(arm),
            turnedHand), pole);
        turned[(int)arm + 2] = turnedHand;
    }
}
