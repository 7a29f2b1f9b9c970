using Jitter2.Dynamics;

namespace Engine.Physics
{
    /// <summary>Registration of colliders and bodies, and the physics step.</summary>
    public sealed partial class PhysicsScene
    {
        readonly List<Collider> kinematic = [];                   // doors and lifts: solid, moved by their objects
        readonly List<RigidBody> bodies = [];
        internal List<CharacterController> Characters { get; } = [];

        internal void Add(Collider collider)
        {
            if (StopsRays(collider)) solids.Add(collider);
            if (collider.IsTrigger) volumes.Add(new(collider));
            else if (collider.IsHitbox) hits.Add(collider);
            else if (collider is not CharacterController && collider.Find<RigidBody>() is { } owner) owner.ShapeChanged();
            else
            {
                var body = NewBody(collider, collider.Static ? MotionType.Static : MotionType.Kinematic);
                body.Position = collider.Object.ToWorld(collider.Center).ToJitter();
                if (collider is not CharacterController) body.Orientation = collider.Object.Rotation.ToJitter();
                collider.AddShapesTo(body);
                if (collider is CharacterController mover) Characters.Add(mover);
                else if (!collider.Static) kinematic.Add(collider);
                if (!collider.Static) AddVisitor(collider);
            }
        }

        internal void Remove(Collider collider)
        {
            if (StopsRays(collider)) solids.Remove(collider);
            if (collider.IsTrigger) RemoveVolume(collider);
            else if (collider.IsHitbox) hits.Remove(collider);
            else if (collider is not CharacterController && collider.Find<RigidBody>() is { } owner) owner.ShapeChanged();
            else if (collider.body is not null)
            {
                if (collider is CharacterController mover) Characters.Remove(mover);
                else if (!collider.Static) kinematic.Remove(collider);
                RemoveBody(collider);
            }
        }

        static bool StopsRays(Collider collider) =>
            collider is { IsTrigger: false, IsHitbox: false, IgnoresRays: false } and not CharacterController;

        internal Jitter2.Dynamics.RigidBody NewBody(Collider collider, MotionType motion)
        {
            var body = Solver.CreateRigidBody();
            body.Tag = collider;                                  // before the shape is added: the tree's filter reads it
            body.MotionType = motion;
            return collider.body = body;
        }

        internal void RemoveBody(Collider collider)
        {
            RemoveVisitor(collider);
            Solver.Remove(collider.body!);
            collider.body = null;
        }

        internal void Add(RigidBody body) => bodies.Add(body);
        internal void Remove(RigidBody body) => bodies.Remove(body);

        internal void Step()
        {
            foreach (var c in kinematic) c.body!.MoveTo(c.Object.ToWorld(c.Center), c.Object.Rotation);
            foreach (var b in bodies) b.BeforeStep();
            Solver.Step(World.PhysicsStep, false);
            foreach (var b in bodies) b.AfterStep();
            StepVolumes();
        }

        /// <summary>Interpolates bodies between their last two steps.</summary>
        internal void Interpolate(float stepFraction) { foreach (var b in bodies) b.Show(stepFraction); }

        /// <summary>Moves the other colliders to their objects.</summary>
        internal void Follow(float frameTime)
        {
            foreach (var m in Characters) m.Follow(frameTime);
            solids.Update();
            hits.Update();
        }
    }
}

namespace Engine
{
    public sealed partial class World
    {
        Physics.PhysicsScene? physicsScene;

        /// <summary>Colliders, ray casts and rigid bodies.</summary>
        public Physics.PhysicsScene Physics => physicsScene ??= new();

        partial void StepPhysics() => physicsScene?.Step();
        partial void InterpolateBodies() => physicsScene?.Interpolate(StepFraction);
        partial void UpdateColliders() => physicsScene?.Follow(FrameTime);
    }
}
