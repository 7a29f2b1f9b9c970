using System.Numerics;

namespace Engine.Physics;

static class Carrying
{
    /// <summary>What is farther away was put there and did not move through everything between.</summary>
    public const float Fastest = 150;

    /// <summary>
    /// Takes a kinematic body to a place within the next step, with the speed that this needs: so it pushes what is in its way.
    /// </summary>
    public static void Carry(this Jitter2.Dynamics.RigidBody body, Vector3 to, Quaternion turned)
    {
        var way = to - body.Position.ToVector();
        var turn = turned * Quaternion.Conjugate(body.Orientation.ToQuaternion());
        if (turn.W < 0) turn = -turn;
        var axis = new Vector3(turn.X, turn.Y, turn.Z);
        float sine = axis.Length();
        bool rests = way.LengthSquared() < 1e-10f && sine < 1e-4f;
        if (way.Length() > Fastest * World.PhysicsStep)
        {
            (body.Position, body.Orientation) = (to.ToJitter(), turned.ToJitter());
            rests = true;
        }
        if (rests && body.Velocity == default && body.AngularVelocity == default) return;
        body.Velocity = (rests ? default : way / World.PhysicsStep).ToJitter();
        var spin = sine < 1e-6f ? default : axis / sine * (2 * MathF.Atan2(sine, turn.W) / World.PhysicsStep);
        body.AngularVelocity = (rests ? default : spin).ToJitter();
    }
}
