using System.Numerics;

namespace Engine.Animation;

/// <summary>How the bones are turned against their parents, and how much the hips are raised. Made by formulas, blended in place.</summary>
sealed class Stance
{
    public readonly Quaternion[] Turns = new Quaternion[Humanoid.Bones];
    public float Hips;

    static Quaternion X(float a) => Quaternion.CreateFromAxisAngle(Vector3.UnitX, a);
    static Quaternion Y(float a) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, a);
    static Quaternion Z(float a) => Quaternion.CreateFromAxisAngle(Vector3.UnitZ, a);

    ref Quaternion this[Bone bone] => ref Turns[(int)bone];

    void Clear() => Array.Fill(Turns, Quaternion.Identity);

    public void Blend(Stance other, float share)
    {
        if (share <= 0) return;
        for (int i = 0; i < Turns.Length; i++) Turns[i] = Quaternion.Slerp(Turns[i], other.Turns[i], Math.Min(1, share));
        Hips += (other.Hips - Hips) * Math.Min(1, share);
    }

    /// <summary>Breathes; one foot before the other, ready to go.</summary>
    public void Stand(float time)
    {
        Clear();
        float breath = MathF.Sin(time * 1.8f);
        Hips = -.065f + .008f * breath;
        this[Bone.Hips] = Y(.35f);
        this[Bone.Spine] = X(.05f + .015f * breath) * Y(-.2f);
        this[Bone.LeftThigh] = X(-.42f) * Z(-.1f);
        this[Bone.LeftShin] = X(.52f);
        this[Bone.LeftFoot] = X(-.1f);
        this[Bone.RightThigh] = X(.05f) * Z(.12f);
        this[Bone.RightShin] = X(.5f);
        this[Bone.RightFoot] = X(-.5f);
    }

    /// <summary>One stride for each turn of the phase; from a walk at 0 to a sprint at 1.</summary>
    public void Run(float phase, float effort)
    {
        Clear();
        float swing = .45f + .42f * effort, lift = .75f + .75f * effort;
        Hips = -.03f - .02f * effort + (.03f + .028f * effort) * MathF.Cos(2 * phase);
        this[Bone.Hips] = X(.06f + .15f * effort) * Y(-.14f * MathF.Sin(phase)) * Z(.03f * MathF.Cos(phase));
        this[Bone.Spine] = X(.06f) * Y(.12f * MathF.Sin(phase));
        Leg(Bone.LeftThigh, phase);
        Leg(Bone.RightThigh, phase + MathF.PI);

        void Leg(Bone thigh, float at)
        {
            float forward = .2f + swing * MathF.Sin(at), bent = .22f + lift * MathF.Pow(Math.Max(0, MathF.Cos(at + .25f)), 1.3f);
            this[thigh] = X(-forward - .12f - .1f * effort);
            this[thigh + 1] = X(bent);
            this[thigh + 2] = X(.15f - .35f * MathF.Sin(at));
        }
    }

    /// <summary>Low on bent legs; steps are short.</summary>
    public void Crouch(float phase, float moving)
    {
        Clear();
        float step = .38f * moving * MathF.Sin(phase), lift = .3f * moving;
        Hips = -.36f + .015f * moving * MathF.Cos(2 * phase);
        this[Bone.Hips] = X(.3f) * Y(.25f * (1 - moving));
        this[Bone.Spine] = X(.1f);
        this[Bone.LeftThigh] = X(-1.55f - step);
        this[Bone.LeftShin] = X(1.75f + lift * Math.Max(0, MathF.Cos(phase)));
        this[Bone.LeftFoot] = X(-.45f);
        this[Bone.RightThigh] = X(-.75f + step);
        this[Bone.RightShin] = X(1.85f + lift * Math.Max(0, -MathF.Cos(phase)));
        this[Bone.RightFoot] = X(-.75f);
    }

    /// <summary>Knees drawn up on the way up, legs stretched for the ground on the way down.</summary>
    public void Air(float rising)
    {
        Clear();
        float up = Math.Clamp(rising * .5f + .5f, 0, 1);
        Hips = .02f;
        this[Bone.Hips] = X(.12f);
        this[Bone.LeftThigh] = X(-.35f - .75f * up);
        this[Bone.LeftShin] = X(.4f + .9f * up);
        this[Bone.LeftFoot] = X(.3f);
        this[Bone.RightThigh] = X(.1f - .25f * up);
        this[Bone.RightShin] = X(.5f + .7f * up);
        this[Bone.RightFoot] = X(.4f);
    }

    public void Climb(float phase)
    {
        Clear();
        Hips = .05f;
        this[Bone.Hips] = X(.08f) * Z(.08f * MathF.Sin(phase));
        this[Bone.LeftThigh] = X(-.9f - .5f * MathF.Sin(phase));
        this[Bone.LeftShin] = X(1.2f + .4f * MathF.Sin(phase));
        this[Bone.RightThigh] = X(-.9f + .5f * MathF.Sin(phase));
        this[Bone.RightShin] = X(1.2f - .4f * MathF.Sin(phase));
    }
}
