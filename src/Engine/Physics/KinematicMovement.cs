using System.Numerics;

namespace Engine.Physics;

static class KinematicMovement
{
    /// <summary>Maximum speed in units per second. Faster movements count as teleports and push nothing.</summary>
    public const float MaxSpeed = 150;

    /// <summary>
    /// Moves a kinematic body to a pose within the next step, at the velocity this requires, so that it pushes objects in its
    /// way.
    /// </summary>
    public static void MoveTo(this Jitter2.Dynamics.RigidBody body, Vector3 to, Quaternion rotation)
    {
        var delta = to - body.Position.ToVector();
        var change = rotation * Quaternion.Conjugate(body.Orientation.ToQuaternion());
        if (change.W < 0) change = -change;
        var axis = new Vector3(change.X, change.Y, change.Z);
        float sine = axis.Length();
        bool rests = delta.LengthSquared() < 1e-10f && sine < 1e-4f;
        if (delta.Length() > MaxSpeed * World.PhysicsStep)
        {
            (body.Position, body.Orientation) = (to.ToJitter(), rotation.ToJitter());
            rests = true;
        }
        if (rests && body.Velocity == default && body.AngularVelocity == default) return;
        body.Velocity = (rests ? default : delta / World.PhysicsStep).ToJitter();
        var spin = sine < 1e-6f ? default : axis / sine * (2 * MathF.Atan2(sine, change.W) / World.PhysicsStep);
        body.AngularVelocity = (rests ? default : spin).ToJitter();
    }
}
