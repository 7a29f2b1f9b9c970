using System.Numerics;
using Jitter2.Dynamics;

namespace Engine.Physics;

/// <summary>
/// Simulates an object with its solid collider in physics steps, and interpolates the pose in between. Starts at the object's
/// pose whenever it is enabled. Moving the object moves the body.
/// </summary>
public sealed partial class RigidBody : Component
{
    static int lastGroup;
    Jitter2.Dynamics.RigidBody? body;
    Collider? shape;
    int layer;

    public float Mass { get; init; } = 1;
    public float Friction { get; init; } = .5f;

    /// <summary>
    /// Share of velocity and spin lost per step, 0 to 1. While touching something, <see cref="RollingDrag"/> applies so that
    /// balls stop.
    /// </summary>
    public float Drag { get; init; } = .002f;
    public float RollingDrag { get; init; } = .03f;

    /// <summary>
    /// Bodies in the same group don't collide, and bodies in any group don't trigger volumes. For the limbs of a ragdoll. 0 means
    /// no group.
    /// </summary>
    internal int Group { get; init; }
    internal static int NewGroup() => Interlocked.Increment(ref lastGroup);

    /// <summary>
    /// The solver's body. Created as soon as the object is active, so that other components can apply impulses in OnEnabled.
    /// </summary>
    internal Jitter2.Dynamics.RigidBody? Body => body ?? (Enabled && life == Life.Alive && Object.ActiveInHierarchy ? CreateBody() : null);

    public Vector3 Velocity
    {
        get => body?.Velocity.ToVector() ?? default;
        set { if (Body is { } b) b.Velocity = value.ToJitter(); }
    }

    /// <summary>Angular velocity in radians per second around each axis.</summary>
    public Vector3 AngularVelocity
    {
        get => body?.AngularVelocity.ToVector() ?? default;
        set { if (Body is { } b) b.AngularVelocity = value.ToJitter(); }
    }

    /// <summary>Changes the velocity immediately by impulse / mass.</summary>
    public void AddImpulse(Vector3 impulse) => Body?.ApplyImpulse(impulse.ToJitter(), true);

    protected internal override void OnEnabled() => _ = Body;

    Jitter2.Dynamics.RigidBody? CreateBody()
    {
        shape = null;
        foreach (var part in Object.Components)
            if (part is Collider { IsTrigger: false, IsHitbox: false } solid)
            {
                shape = solid;
                break;
            }
        if (shape is null)
        {
            World.Log.Error($"The body of {Object.Name} has no collider beside it.");
            return null;
        }
        var physics = World.Physics;
        shape.group = Group;
        body = physics.NewBody(shape, MotionType.Dynamic);
        Place(new Pose(Object.Position, Object.Rotation));
        layer = Object.Layer;
        ShapeChanged();
        body.Friction = Friction;
        body.DeactivationThreshold = (1, .5f);
        body.DeactivationTime = TimeSpan.FromSeconds(.5);
        physics.Add(this);
        if (Group == 0) physics.AddVisitor(shape);
        return body;
    }

    protected internal override void OnDisabled()
    {
        if (body is null || shape is null) return;
        World.Physics.Remove(this);
        World.Physics.RemoveBody(shape);
        body = null;
    }

    /// <summary>Updates the shape after the collider was enabled or disabled. Without a shape, the body falls through everything.</summary>
    internal void ShapeChanged()
    {
        if (body is null || shape is null) return;
        if (shape.Enabled == body.Shapes.Count > 0) return;
        if (!shape.Enabled)
        {
            body.ClearShapes(MassInertiaUpdateMode.Preserve);
            return;
        }
        shape.AddShapesTo(body);
        body.SetMassInertia(Mass);
    }

    /// <summary>Re-evaluates current contacts after the collision rules have changed.</summary>
    internal void ResetContacts()
    {
        if (body is null) return;
        body.ClearContactCache();
        body.SetActivationState(true);
    }
}
