using System.Numerics;

namespace Engine.Animation;

/// <summary>Poses of the legs off the ground: jumping and climbing.</summary>
sealed partial class Legs
{
    /// <summary>Jump pose: knees drawn up while rising, legs stretched while falling.</summary>
    void Fly()
    {
        if (InAir < .01f) return;
        float up = Math.Clamp(climbSpeed * .3f + .5f, 0, 1);
        var left = new Vector3(-.13f, Ankle + .12f + .3f * up, .2f + .08f * up);
        var right = new Vector3(.13f, Ankle + .06f + .16f * up, -.12f - .22f * up);
        Left = new() { Position = Vector3.Lerp(Left.Position, left, InAir), Pitch = Left.Pitch + (.35f - Left.Pitch) * InAir };
        Right = new() { Position = Vector3.Lerp(Right.Position, right, InAir), Pitch = Right.Pitch + (.75f - Right.Pitch) * InAir };
        Hips = Vector3.Lerp(Hips, new(0, .02f, 0), InAir);
        HipsRotation = Vector3.Lerp(HipsRotation, new(.14f, 0, 0), InAir);
    }

    /// <summary>Climbing: one rung per half stride, based on the height climbed.</summary>
    void Climb(float seconds)
    {
        phase = ((phase + climbSpeed * 1.1f * seconds) % 1 + 1) % 1;
        Left = Rung(-1, phase);
        Right = Rung(1, (phase + .5f) % 1);
        (Hips, HipsRotation) = (new(.03f * Swing, 0, -.06f), new(.05f, 0, .05f * Swing));

        static Foot Rung(int side, float at)
        {
            float up = at < .5f ? 1 - at * 2 : Smooth(at * 2 - 1); // rests on its rung, then steps to the next
            return new() { Position = new(side * .13f, Ankle + .05f + .38f * up,
                .2f - (at < .5f ? 0 : .09f * MathF.Sin((at * 2 - 1) * MathF.PI))), Pitch = .1f };
        }
    }
}
