using Jitter2.Dynamics;

namespace Engine.Physics
{
    /// <summary>Registration of colliders and bodies, and the physics step.</summary>
    public sealed partial class PhysicsScene
    {
        readonly List<Collider> carried = [];                     // doors and lifts: solid, moved by their objects
        readonly List<RigidBody> bodies = [];
        internal List<CharacterMover> Movers { get; } = [];

        internal void Add(Collider collider)
        {
            if (collider.IsTrigger) Open(collider);
            else if (collider.IsHitbox) hits.Add(collider);
            else if (collider is not CharacterMover && collider.Find<RigidBody>() is { } owner) owner.ShapeChanged();
            else
            {
                var body = NewBody(collider, collider.Static ? MotionType.Static : MotionType.Kinematic);
                body.Position = collider.Object.ToWorld(collider.Center).ToJitter();
                if (collider is not CharacterMover) body.Orientation = collider.Object.Rotation.ToJitter();
                collider.GiveShape(body);
                if (collider is CharacterMover mover) Movers.Add(mover);
                else if (!collider.Static) carried.Add(collider);
                if (!collider.Static) LetVisit(collider);
            }
        }

        internal void Take(Collider collider)
        {
            if (collider.IsTrigger) Close(collider);
            else if (collider.IsHitbox) hits.Take(collider);
            else if (collider is not CharacterMover && collider.Find<RigidBody>() is { } owner) owner.ShapeChanged();
            else if (collider.solid is not null)
            {
                if (collider is CharacterMover mover) Movers.Remove(mover);
                else if (!collider.Static) carried.Remove(collider);
                RemoveBody(collider);
            }
        }

        internal Jitter2.Dynamics.RigidBody NewBody(Collider collider, MotionType motion)
        {
            var body = Solver.CreateRigidBody();
            body.Tag = collider;                                   // before the shape is added: the tree's filter reads it
            body.MotionType = motion;
            return collider.solid = body;
        }

        internal void RemoveBody(Collider collider)
        {
            LeaveAll(collider);
            Solver.Remove(collider.solid!);
            collider.solid = null;
        }

        internal void Add(RigidBody body) => bodies.Add(body);
        internal void Take(RigidBody body) => bodies.Remove(body);

        internal void Step()
        {
            foreach (var c in carried) c.solid!.Carry(c.Object.ToWorld(c.Center), c.Object.Rotation);
            foreach (var b in bodies) b.BeforeStep();
            Solver.Step(World.PhysicsStep, false);
            foreach (var b in bodies) b.AfterStep();
            StepVolumes();
            for (int i = 0; i < bodies.Count; i++) bodies[i].TellContacts();
        }

        /// <summary>Interpolates bodies between their last two steps, and moves the other colliders to their objects.</summary>
        internal void Follow(float frameTime, float between)
        {
            foreach (var b in bodies) b.Show(between);
            foreach (var m in Movers) m.Follow(frameTime);
            hits.Follow();
        }
    }
}

namespace Engine
{
    public sealed partial class World
    {
        Physics.PhysicsScene? solids;

        /// <summary>Colliders, ray casts and rigid bodies.</summary>
        public Physics.PhysicsScene Physics => solids ??= new();

        partial void StepPhysics() => solids?.Step();
        partial void FollowBodies() => solids?.Follow(FrameTime, BetweenSteps);
    }
}
