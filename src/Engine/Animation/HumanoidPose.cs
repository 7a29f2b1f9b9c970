using System.Numerics;
using Engine.Drawing;

namespace Engine.Animation;

/// <summary>
/// Poses a humanoid body procedurally: legs follow its movement, the upper body aims, and hands hold the item. The object's
/// position is at the feet. Use <see cref="AttachToBone"/> to attach objects to bones.
/// </summary>
public sealed class HumanoidPose(BodyAnimator animator) : Component
{
    /// <summary>Position of the held item relative to the chest, in metres.</summary>
    static readonly Vector3 itemPosition = new(.11f, .13f, .29f);

    readonly Quaternion[] rotations = new Quaternion[Humanoid.BoneCount];
    readonly Vector3[] positions = new Vector3[Humanoid.BoneCount];
    readonly List<(Bone Bone, SceneObject Thing, Pose Within)> attached = [];
    readonly Legs legs = new();
    Vector3 flinch, flinchSpeed;
    float lowered, swapping;

    /// <summary>The view that draws the body; null if it isn't drawn.</summary>
    public SkinView? Skin { get; set; }

    /// <summary>Aim pitch in degrees; positive looks down.</summary>
    public float Pitch { get; set; }

    /// <summary>True from the moment the left foot lands until the right one does. Changes with each step.</summary>
    public bool IsOnLeftFoot => legs.Phase < .5f;

    /// <inheritdoc cref="Legs.Bob"/>
    public Vector2 Bob => legs.Bob;

    /// <summary>Hand animation, for everything that shows the hands or the held item.</summary>
    public Hands Hands { get; } = new(animator);

    /// <summary>
    /// Hand pose for the parts of the held item. The left hand is where the body has it, even if it doesn't turn with the item. While the
    /// body climbs, the item is on its back, and what it carries at its side stays there.
    /// </summary>
    public HandPose HandsOnItem
    {
        get
        {
            var (hand, grip) = (RotationOf(Bone.LeftHand), Hands.Grip);
            var palm = PositionOf(Bone.LeftHand) + Vector3.Transform(Humanoid.Palm(Bone.LeftArm), hand);
            if (animator.IsClimbing)
            {
                if (grip.LeftAtSide is not { } side) return grip.Rest;
                const float arm = .38f;                           // width of the arm that isn't between them
                var atHip = itemPosition * Humanoid.UnitsPerMetre + grip.Offset + side.Position + Vector3.UnitX * arm;
                palm = PositionOf(Bone.Chest) + Vector3.Transform(atHip, Object.Rotation);
                hand = Object.Rotation * side.Rotation;
            }
            var toItem = Quaternion.Conjugate(RotationOf(Bone.Weapon));
            return Hands.Pose with { Left = new(Vector3.Transform(palm - PositionOf(Bone.Weapon), toItem), toItem * hand) };
        }
    }

    /// <summary>Source of the bone poses that replaces the animation, such as a ragdoll.</summary>
    public Action<Vector3[], Quaternion[]>? PoseOverride { get; set; }

    /// <summary>Attaches an object to a bone, which it follows from then on.</summary>
    public T AttachToBone<T>(Bone bone, T obj, Vector3 within = default, Quaternion? rotation = null) where T : SceneObject
    {
        attached.Add((bone, obj, new Pose(within, rotation ?? Quaternion.Identity)));
        Object.Add(obj);
        return obj;
    }

    public ReadOnlySpan<Vector3> BonePositions => positions;
    public ReadOnlySpan<Quaternion> BoneRotations => rotations;
    public Vector3 PositionOf(Bone bone) => positions[(int)bone];
    public Quaternion RotationOf(Bone bone) => rotations[(int)bone];

    /// <summary>Makes the upper body recoil from a hit in the given world direction. A strength of 1 is a strong hit.</summary>
    public void Flinch(Vector3 direction, float strength)
    {
        var at = Vector3.Transform(direction, Quaternion.Conjugate(Object.Rotation));
        flinchSpeed += new Vector3(at.Z, at.X * .6f, -at.X) * (strength * 5.5f);
    }

    /// <summary>Poses the body immediately, because it may become a ragdoll in the frame in which it appears.</summary>
    protected internal override void OnEnabled()
    {
        legs.Reset();
        Update(0);
        World.Animation.Add(this);
    }

    protected internal override void OnDisabled() => World.Animation.Remove(this);

    /// <summary>Skips the blending into the current pose, for a body that is drawn in the frame in which it appears.</summary>
    public void Settle() => Update(2);

    internal void Update(float seconds)
    {
        if (PoseOverride is { } fallen)
        {
            fallen(positions, rotations);
            legs.Reset();
        }
        else
        {
            legs.Advance(Object.Position, Object.Rotation, animator, seconds);
            Hands.Step(seconds);
            UpdateFlinch(seconds);
            PoseUpperBody();
            PoseLegs();
            if (animator.IsClimbing) PoseClimbingArms(); else PoseArms(seconds);
        }
        ApplyPose();
    }

    static Quaternion X(float a) => Quaternion.CreateFromAxisAngle(Vector3.UnitX, a);
    static Quaternion Y(float a) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, a);

    void UpdateFlinch(float seconds)
    {
        float step = Math.Min(seconds, Legs.MaxSpringStep);
        flinchSpeed += (flinch * -210 - flinchSpeed * 17) * step;
        flinch = Vector3.Clamp(flinch + flinchSpeed * step, new(-.5f), new(.5f));
    }

    /// <summary>Poses the upper body, which aims independently of the legs.</summary>
    void PoseUpperBody()
    {
        Quaternion root = Object.Rotation, heading = Y(legs.Heading);
        var hips = legs.HipsRotation;
        float pitch = Pitch * Rotations.Degree;
        var body = Hands.Pose.Body * Rotations.Degree + flinch;
        var hipsRotation = heading * Quaternion.CreateFromYawPitchRoll(hips.Y, hips.X, hips.Z);
        float yaw = .3f + Hands.Grip.StanceYaw * Rotations.Degree * (1 - lowered) * (1 - swapping) + ShoulderSwing + .07f * Hands.Recoil;
        float lean = pitch * .55f + .07f + .1f * legs.Crouched + legs.Lean * (.3f + .7f * RunAmount) - .06f * Hands.Recoil;
        var chest = root * Quaternion.CreateFromYawPitchRoll(yaw + body.Y, lean + body.X, body.Z);
        chest = Quaternion.Slerp(hipsRotation, chest, .9f);

        positions[0] = Object.Position + Vector3.Transform(Humanoid.Offset(0) + legs.Hips * Humanoid.UnitsPerMetre, heading);
        rotations[0] = hipsRotation;
        SetBone(Bone.Spine, Quaternion.Slerp(hipsRotation, chest, .5f));
        SetBone(Bone.Chest, chest);
        SetBone(Bone.Head,
            Quaternion.Slerp(chest, root * X(pitch * .85f), .9f) * Quaternion.CreateFromYawPitchRoll(flinch.Y, flinch.X * .6f, flinch.Z));
        SetBone(Bone.LeftArm, chest);
        SetBone(Bone.RightArm, chest);
        SetBone(Bone.LeftThigh, hipsRotation);
        SetBone(Bone.RightThigh, hipsRotation);
    }

    /// <summary>Upper body movement while running, from 0 to 1. It is 0 while aiming, so that hitboxes stay still.</summary>
    float RunAmount => lowered * Math.Min(1, legs.Speed / 3);

    /// <summary>Rotation of the shoulders against the hips, in radians.</summary>
    float ShoulderSwing => -2.2f * legs.HipsRotation.Y * RunAmount;

    void SetBone(Bone bone, Quaternion rotation)
    {
        int i = (int)bone, p = Humanoid.Parent(i);
        positions[i] = positions[p] + Vector3.Transform(Humanoid.Offset(i), rotations[p]);
        rotations[i] = rotation;
    }

    void PoseLegs()
    {
        var heading = Y(legs.Heading);
        Step(Bone.LeftThigh, legs.Left, -1);
        Step(Bone.RightThigh, legs.Right, 1);

        void Step(Bone thigh, in Legs.Foot foot, int side)
        {
            var ankle = Object.Position + Vector3.Transform(foot.Position * Humanoid.UnitsPerMetre, heading);
            LimbIK.Bend(positions, rotations, thigh, ankle, Vector3.Transform(new(side * (.22f + .3f * legs.Crouched), .1f, 1), heading));
            rotations[(int)thigh + 2] = heading * Y(side * .14f) * X(foot.Pitch);
        }
    }

    void PoseArms(float seconds)
    {
        ref readonly var hands = ref Hands.Pose;
        var root = Object.Rotation;
        float recoil = Hands.Recoil, moving = Math.Min(1, legs.Speed / 2), bob = MathF.Cos(legs.Phase * 2 * MathF.Tau) * .014f * moving;
        // Runners who haven't fired for a while carry the item low in front of the chest.
        bool isLowered = animator.IsRelaxed || legs.Speed > 4.5f && animator.Motion == Motion.Ready && animator.InState > .9f;
        lowered = Smoothing.Approach(lowered, isLowered ? 1 : 0, isLowered ? 5 : 22, seconds);
        // All items are at the same place when lowered, so that the arms don't leap when one replaces another.
        swapping = Smoothing.Approach(swapping, animator.IsItemLowered ? 1 : 0, 14, seconds);
        var aim = root * X(Pitch * Rotations.Degree);
        var position = itemPosition + new Vector3(legs.Swing * .012f * moving, bob, recoil * -.08f)
            + new Vector3(-.02f, -.1f, -.05f) * lowered + new Vector3(0, -.2f, -.05f) * swapping;
        var grip = Hands.Grip;
        var offset = (grip.Offset + grip.ReadyOffset * (1 - lowered)) * (1 - swapping);
        var held = positions[(int)Bone.Chest] + Vector3.Transform(position * Humanoid.UnitsPerMetre + offset + hands.Move, aim);
        var rotation = aim * Rotations.Euler(hands.Tilt + new Vector3(22, -38, 12) * lowered + new Vector3(45, 0, 0) * swapping
            + new Vector3(-5 * recoil, .6f * ShoulderSwing / Rotations.Degree, 0));
        (positions[(int)Bone.Weapon], rotations[(int)Bone.Weapon]) = (held, rotation);
        Hands.PlaceHands(positions, rotations, new(held, rotation), aim, Vector3.Transform(new(.7f, -.9f, -.3f), root),
            Vector3.Transform(new(-.6f, -1, .1f), root));
    }

    /// <summary>Climbing animation: hand over hand, with the item on the back.</summary>
    void PoseClimbingArms()
    {
        var root = Object.Rotation;
        var chest = rotations[(int)Bone.Chest];
        positions[(int)Bone.Weapon] = positions[(int)Bone.Chest]
            + Vector3.Transform(new Vector3(-.05f, .02f, -.35f) * Humanoid.UnitsPerMetre, chest);
        rotations[(int)Bone.Weapon] = chest * Rotations.Euler(0, 90) * Rotations.Euler(-62, 0);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            var arm = side < 0 ? Bone.LeftArm : Bone.RightArm;
            float up = .16f * side * MathF.Cos(legs.Phase * MathF.Tau);
            var hand = root * Rotations.Euler(0, 0, side * 90) * Rotations.Euler(-100, 0);
            var rung = positions[(int)Bone.Chest]
                + Vector3.Transform(new Vector3(side * .16f, .26f + up, .36f) * Humanoid.UnitsPerMetre, root);
            LimbIK.Bend(positions, rotations, arm, rung - Vector3.Transform(Humanoid.Palm(arm), hand),
                Vector3.Transform(new(side, -.8f, -.2f), root));
            rotations[(int)arm + 2] = hand;
        }
    }

    void ApplyPose()
    {
        foreach (var (bone, obj, within) in attached)
        {
            int i = (int)bone;
            obj.SetPose(positions[i] + Vector3.Transform(within.Position, rotations[i]), rotations[i] * within.Rotation);
        }
        if (Skin is not { } skin || !skin.Running || !World.Drawing.HasRenderer) return;
        for (int i = 0; i < Humanoid.BoneCount; i++) skin.Bones[i] = Humanoid.SkinningMatrix(i, positions[i], rotations[i]);
    }
}
