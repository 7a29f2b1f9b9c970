using System.Numerics;
using Jitter2.Dynamics;

namespace Engine.Physics;

/// <summary>
/// Falls, flies, bounces and rolls in physics steps with the solid collider beside it; the object is shown between the last
/// two steps. It begins at its object's pose whenever it is switched on, and whoever moves its object moves the body.
/// </summary>
public sealed partial class RigidBody : Component
{
    static int lastGroup;
    Jitter2.Dynamics.RigidBody? body;
    Collider? shape;
    int layer;

    public float Mass { get; init; } = 1;
    public float Friction { get; init; } = .5f;
    public float Bounce { get; init; }
    public bool UseGravity { get; set; } = true;

    /// <summary>What a step takes of speed and spin, 0 to 1; more while it touches something, or a ball would roll for ever.</summary>
    public float Drag { get; init; } = .002f;
    public float RollingDrag { get; init; } = .03f;

    /// <summary>It flies through everything at and below this object: a rocket and the one who fired it.</summary>
    public SceneObject? PassesThrough
    {
        get;
        set
        {
            field = value;
            if (shape is not null) shape.avoids = value;
            ForgetContacts();
        }
    }

    /// <summary>Bodies of one group, other than 0, pass through each other and set off no volumes: the limbs of one who fell.</summary>
    internal int Group { get; init; }
    internal static int NewGroup() => Interlocked.Increment(ref lastGroup);

    /// <summary>The solver's body: there as soon as the object is active, so that neighbours may push it in their own OnEnabled.</summary>
    internal Jitter2.Dynamics.RigidBody? Solid => body ?? (Enabled && life == Life.Here && Object.ActiveInHierarchy ? Begin() : null);

    /// <summary>Stays where its object is put, and pushes others.</summary>
    public bool Kinematic
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (body is null) return;
            body.MotionType = value ? MotionType.Kinematic : MotionType.Dynamic;
            Place(new Pose(Object.Position, Object.Rotation));
        }
    }

    public Vector3 Velocity
    {
        get => body?.Velocity.ToVector() ?? default;
        set { if (!Kinematic && Solid is { } b) b.Velocity = value.ToJitter(); }
    }

    /// <summary>Radians a second about each axis.</summary>
    public Vector3 Spin
    {
        get => body?.AngularVelocity.ToVector() ?? default;
        set { if (!Kinematic && Solid is { } b) b.AngularVelocity = value.ToJitter(); }
    }

    /// <summary>Changes the speed at once, by impulse / mass.</summary>
    public void AddImpulse(Vector3 impulse) => Solid?.ApplyImpulse(impulse.ToJitter(), true);

    protected internal override void OnEnabled() => _ = Solid;

    Jitter2.Dynamics.RigidBody? Begin()
    {
        shape = null;
        foreach (var part in Object.Components)
            if (part is Collider { IsTrigger: false, OnlyHits: false } solid)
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
        (shape.group, shape.avoids) = (Group, PassesThrough);
        body = physics.NewBody(shape, Kinematic ? MotionType.Kinematic : MotionType.Dynamic);
        Place(new Pose(Object.Position, Object.Rotation));
        layer = Object.Layer;
        ShapeChanged();
        body.Friction = Friction;
        body.Restitution = Bounce;
        body.DeactivationThreshold = (1, .5f);
        body.DeactivationTime = TimeSpan.FromSeconds(.5);
        body.BeginCollide += Remember;
        physics.Add(this);
        if (Group == 0) physics.LetVisit(shape);
        return body;
    }

    protected internal override void OnDisabled()
    {
        if (body is null || shape is null) return;
        World.Physics.Take(this);
        World.Physics.RemoveBody(shape);
        body = null;
        contacts.Clear();
    }

    /// <summary>Its collider was switched: without it the body falls through everything.</summary>
    internal void ShapeChanged()
    {
        if (body is null || shape is null) return;
        if (shape.Enabled == body.Shapes.Count > 0) return;
        if (!shape.Enabled)
        {
            body.ClearShapes(MassInertiaUpdateMode.Preserve);
            return;
        }
        shape.GiveShape(body);
        body.SetMassInertia(Mass);
    }

    /// <summary>What may touch it has changed: what it stands on now is asked again.</summary>
    internal void ForgetContacts()
    {
        if (body is null) return;
        body.ClearContactCache();
        body.SetActivationState(true);
    }
}
