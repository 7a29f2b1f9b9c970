using System.Numerics;

namespace Engine.Animation;

/// <summary>
/// What a body's hands do at the moment, worked out from the state of its chest: once, for the body that others see and for
/// the arms that its owner sees.
/// </summary>
public sealed class Hands(BodyAnimator animator)
{
    HandPose now = HandPose.Rest(Handling.Rifle);

    public Handling Handling { get; set; } = Handling.Rifle;

    /// <summary>It runs after its motion like a spring, so that one motion goes over into another without a jump.</summary>
    public ref readonly HandPose Now => ref now;

    /// <summary>1 when a shot breaks, soon 0.</summary>
    public float Recoil { get; private set; }

    internal void Step(float seconds)
    {
        var motion = Handling[animator.Motion];
        var wanted = motion is null ? HandPose.Rest(Handling) : motion.At(animator.Progress, Handling);
        now = HandPose.Between(now, wanted, 1 - MathF.Exp(-26 * seconds));
        Recoil = animator.Motion == Motion.Fire ? MathF.Exp(-animator.InState * 14) : Recoil * MathF.Exp(-14 * seconds);
    }

    /// <summary>Puts both hands on what they hold. Shoulders must be in their places; elbows go towards the poles.</summary>
    public void Reach(Vector3[] places, Quaternion[] turned, Vector3 held, Quaternion turn, Vector3 rightPole, Vector3 leftPole)
    {
        Reach(places, turned, Bone.RightArm, now.Right, held, turn, rightPole);
        Reach(places, turned, Bone.LeftArm, now.Left, held, turn, leftPole);
    }

    static void Reach(Vector3[] places, Quaternion[] turned, Bone arm, in Pose hand, Vector3 held, Quaternion turn, Vector3 pole)
    {
        var turnedHand = turn * hand.Rotation;
        LimbReach.Bend(places, turned, arm, held + Vector3.Transform(hand.Position, turn) - Vector3.Transform(Humanoid.Palm(arm),
            turnedHand), pole);
        turned[(int)arm + 2] = turnedHand;
    }
}
