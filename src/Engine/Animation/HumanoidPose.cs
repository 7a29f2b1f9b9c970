using System.Numerics;
using Engine.Drawing;

namespace Engine.Animation;

/// <summary>Where hands take hold of something, in its own space; forward is where it points.</summary>
public readonly record struct Grip(Vector3 Right, Vector3 Left, bool TwoHands = true)
{
    public static readonly Grip Rifle = new(new(0, -.15f, -.1f), new(-.03f, -.04f, .53f));
    public static readonly Grip Pistol = new(new(0, -.12f, 0), new(-.06f, -.16f, .02f));
}

/// <summary>
/// Gives a body its pose: legs that go where it goes, an upper body that aims, hands on what it holds. The body's object
/// stands where its feet are. Parts that follow bones are objects of their own, hung on by <see cref="Hang"/>.
/// </summary>
public sealed class HumanoidPose(BodyAnimator animator) : Component
{
    readonly Stance stance = new(), other = new();
    readonly Quaternion[] turned = new Quaternion[Humanoid.Bones];
    readonly Vector3[] places = new Vector3[Humanoid.Bones];
    readonly List<(Bone Bone, SceneObject Thing, Pose Within)> hung = [];
    Vector3 lastPlace;
    Vector2 going;                                                // smoothed speed, right and ahead
    float phase, time, crouched, inAir, legYaw, rising, landing, recoil;
    bool wasInAir, fresh = true;

    /// <summary>What shows the body; none for one that nobody draws.</summary>
    public SkinView? Skin { get; set; }

    /// <summary>Degrees, positive looks down.</summary>
    public float Pitch { get; set; }

    public Grip Grip { get; set; } = Grip.Rifle;

    /// <summary>While set, the bones are where this puts them: a body that has fallen.</summary>
    public Action<Vector3[], Quaternion[]>? Fallen { get; set; }

    /// <summary>A part of the body follows its bone from now on.</summary>
    public T Hang<T>(Bone bone, T thing, Vector3 within = default, Quaternion? turn = null) where T : SceneObject
    {
        hung.Add((bone, thing, new Pose(within, turn ?? Quaternion.Identity)));
        Object.Add(thing);
        return thing;
    }

    public ReadOnlySpan<Vector3> Places => places;
    public ReadOnlySpan<Quaternion> Turns => turned;
    public Vector3 PlaceOf(Bone bone) => places[(int)bone];
    public Quaternion TurnOf(Bone bone) => turned[(int)bone];

    protected internal override void OnEnabled() { fresh = true; World.Animation.Add(this); }
    protected internal override void OnDisabled() => World.Animation.Take(this);

    internal void Take(float seconds)
    {
        if (Fallen is { } fallen) fallen(places, turned);
        else
        {
            Measure(seconds);
            ChooseStance();
            Place();
            Arms();
        }
        Show();
    }

    /// <summary>The movement is taken from the body itself, so that feet never slide whatever moves it.</summary>
    void Measure(float seconds)
    {
        var place = Object.Position;
        if (fresh || seconds <= 0) (lastPlace, fresh) = (place, false);
        if (seconds <= 0) return;
        var moved = Vector3.Transform(place - lastPlace, Quaternion.Conjugate(Object.Rotation)) / seconds;
        lastPlace = place;
        if (moved.LengthSquared() > 40 * 40) moved = default;     // put somewhere else, not walked
        float quick = 1 - MathF.Exp(-12 * seconds);
        going += (new Vector2(moved.X, moved.Z) - going) * quick;
        rising += (moved.Y - rising) * quick;
        time += seconds;
        bool air = animator.GetBool("jump");
        if (wasInAir && !air) landing = 1;
        wasInAir = air;
        landing *= MathF.Exp(-9 * seconds);
        crouched += ((animator.GetBool("crouch") ? 1 : 0) - crouched) * quick;
        inAir += ((air ? 1 : 0) - inAir) * quick;
        recoil = animator.Motion == Motion.Fire ? MathF.Exp(-animator.InState * 14) : recoil * MathF.Exp(-14 * seconds);

        float speed = going.Length();
        bool back = going.Y < -.4f * speed;
        float aim = speed > .4f ? MathF.Atan2(back ? -going.X : going.X, MathF.Abs(going.Y)) : 0;
        legYaw += (Math.Clamp(aim, -1.1f, 1.1f) - legYaw) * quick;
        phase += seconds * (speed < .3f ? 0 : 2.4f + speed * .82f) * (back ? -1 : 1);
    }

    void ChooseStance()
    {
        float speed = going.Length(), moving = Math.Clamp(speed / 1.6f, 0, 1);
        stance.Stand(time);
        if (moving > 0) { other.Run(phase, Math.Clamp((speed - 2) / 8, 0, 1)); stance.Blend(other, moving); }
        if (crouched > .01f) { other.Crouch(phase, moving); stance.Blend(other, crouched); }
        if (inAir > .01f) { other.Air(rising / 8); stance.Blend(other, inAir); }
        if (animator.GetBool("climbladder")) { other.Climb(phase + Object.Position.Y * 2); stance.Blend(other, 1); }
        stance.Hips -= landing * .12f;
    }

    static Quaternion X(float a) => Quaternion.CreateFromAxisAngle(Vector3.UnitX, a);
    static Quaternion Y(float a) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, a);

    void Place()
    {
        Quaternion root = Object.Rotation, legs = root * Y(legYaw);
        float pitch = Pitch * Turn.Degrees;
        for (int i = 0; i < Humanoid.Bones; i++)
        {
            int p = Humanoid.Parent(i);
            if (p < 0)
            {
                turned[i] = legs * stance.Turns[i];
                places[i] = Object.Position + Vector3.Transform(Humanoid.Offset(i) + new Vector3(0, stance.Hips * Humanoid.Size, 0), root);
                continue;
            }
            places[i] = places[p] + Vector3.Transform(Humanoid.Offset(i), turned[p]);
            // The upper body is a layer of its own: it aims, whatever the legs do.
            turned[i] = (Bone)i switch
            {
                Bone.Chest => Quaternion.Slerp(turned[p] * stance.Turns[i], root * X(pitch * .7f + .06f) * Y(.32f), .85f * animator.ChestWeight),
                Bone.Head => root * X(pitch * .8f),
                _ => turned[p] * stance.Turns[i],
            };
        }
    }

    void Arms()
    {
        var root = Object.Rotation;
        float busy = MathF.Sin(animator.Progress * MathF.PI), bob = going.Length() > 1 ? MathF.Cos(2 * phase) * .012f : 0;
        float lowered = 0, aside = 0, forward = 0;
        switch (animator.Motion)
        {
            case Motion.Reload: (lowered, aside) = (busy * .5f, busy * .35f); break;
            case Motion.Swing: (aside, forward) = (MathF.Cos(animator.Progress * MathF.PI) * 1.3f, busy * .25f); break;
            case Motion.SwingBack: (aside, forward) = (-MathF.Cos(animator.Progress * MathF.PI) * 1.3f, busy * .25f); break;
            case Motion.Throw: (lowered, forward) = (-busy * .9f, busy * .2f); break;
            case Motion.Lowered: lowered = .9f; break;
        }
        var aim = root * X(Pitch * Turn.Degrees + lowered) * Y(-aside);
        var hold = new Vector3(.13f, .135f + bob - lowered * .1f, .32f + forward - recoil * .07f) * Humanoid.Size;
        var weapon = places[(int)Bone.Chest] + Vector3.Transform(hold, root * X(Pitch * Turn.Degrees));
        (places[(int)Bone.Weapon], turned[(int)Bone.Weapon]) = (weapon, aim * X(-recoil * .05f));
        ArmReach.Bend(places, turned, Bone.RightArm, weapon + Vector3.Transform(Grip.Right, aim), Vector3.Transform(new(.75f, -.8f, -.25f), root));
        var left = weapon + Vector3.Transform(Grip.Left, aim);
        if (animator.Motion == Motion.Reload)                     // the left hand goes to the belt for a magazine and back
            left = Vector3.Lerp(left, places[(int)Bone.Hips] + Vector3.Transform(new(-.4f, .1f, .3f), root), MathF.Pow(busy, .7f) * .9f);
        ArmReach.Bend(places, turned, Bone.LeftArm, left, Vector3.Transform(new(-.65f, -1, 0), root));
        turned[(int)Bone.RightHand] = aim * X(-1.45f);
        turned[(int)Bone.LeftHand] = aim * X(-1.2f) * Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -.25f);
    }

    void Show()
    {
        foreach (var (bone, thing, within) in hung)
        {
            int i = (int)bone;
            thing.SetPose(places[i] + Vector3.Transform(within.Position, turned[i]), turned[i] * within.Rotation);
        }
        if (Skin is not { } skin || !skin.Running) return;
        for (int i = 0; i < Humanoid.Bones; i++)
            skin.Bones[i] = Matrix4x4.CreateTranslation(-Humanoid.Rest(i)) * Matrix4x4.CreateFromQuaternion(turned[i]) * Matrix4x4.CreateTranslation(places[i]);
    }
}
