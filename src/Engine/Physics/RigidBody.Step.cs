using System.Numerics;
using Jitter2.Dynamics;

namespace Engine.Physics;

/// <summary>Synchronization with the solver's body, and contact events.</summary>
public sealed partial class RigidBody
{
    /// <summary>Speed above which continuous collision detection is on. Slower bodies can't pass through a wall in one step.</summary>
    const float ContinuousDetectionSpeed = 6;

    readonly List<(Collider Other, Vector3 Point, Vector3 Normal)> contacts = [];
    readonly List<IContactListener> listeners = [];
    Pose before, now, shown;

    /// <summary>Teleports the body to its object's pose.</summary>
    void Place(Pose pose)
    {
        (before, now) = (pose, pose);
        shown = new Pose(Object.LocalPosition, Object.LocalRotation);
        body!.Position = Object.ToWorld(shape!.Center).ToJitter();
        body.Orientation = pose.Rotation.ToJitter();
        if (Kinematic) (body.Velocity, body.AngularVelocity) = (default, default);
    }

    void Show(Pose pose)
    {
        Object.SetPose(pose.Position, pose.Rotation);
        shown = new Pose(Object.LocalPosition, Object.LocalRotation);
    }

    internal void BeforeStep()
    {
        if (body is null || shape is null) return;
        if (Kinematic)
        {
            body.MoveTo(Object.ToWorld(shape.Center), Object.Rotation);
            return;
        }
        if (shown != new Pose(Object.LocalPosition, Object.LocalRotation)) Place(new Pose(Object.Position, Object.Rotation));
        if (layer != Object.Layer)
        {
            layer = Object.Layer;
            ResetContacts();
        }
        body.AffectedByGravity = UseGravity;
        float drag = body.Contacts.Count > 0 ? RollingDrag : Drag;
        if (body.Damping.linear != drag) body.Damping = (drag, drag);
        bool quick = body.Velocity.LengthSquared() > ContinuousDetectionSpeed * ContinuousDetectionSpeed;
        if (quick != body.EnableCcd) body.EnableCcd = quick;
    }

    internal void AfterStep()
    {
        if (body is null || shape is null || Kinematic || (!body.IsActive && before == now)) return;
        var rotation = body.Orientation.ToQuaternion();
        before = now;
        now = new Pose(body.Position.ToVector() - Vector3.Transform(shape.Center * Object.Scale, rotation), rotation);
        Show(now);                                                // listeners of contacts see the body where it is
    }

    internal void Show(float stepFraction)
    {
        if (body is null || Kinematic || before == now) return;
        Show(new Pose(Vector3.Lerp(before.Position, now.Position, stepFraction),
            Quaternion.Slerp(before.Rotation, now.Rotation, stepFraction)));
    }

    // ---- contacts ----

    void RecordContact(Arbiter arbiter)
    {
        bool first = arbiter.Body1 == body;
        if ((first ? arbiter.Body2 : arbiter.Body1).Tag is not Collider other) return;
        ref var contact = ref arbiter.Handle.Data.Contact0;
        var normal = contact.Normal.ToVector() * (first ? -1 : 1);
        var point = (first ? contact.RelativePosition1 : contact.RelativePosition2).ToVector() + body!.Position.ToVector();
        contacts.Add((other, point, normal));
    }

    /// <summary>Raises contact events after the step, when listeners may change or destroy anything.</summary>
    internal void RaiseContacts()
    {
        if (contacts.Count == 0) return;
        listeners.Clear();
        Object.FindAll(listeners);
        for (int i = 0; i < contacts.Count; i++)
        {
            var (other, point, normal) = contacts[i];
            foreach (var listener in listeners)
            {
                if (body is null || !other.Exists() || !listener.Alive) continue;
                try { listener.ContactBegan(other, point, normal); }
                catch (Exception problem) { World.Log.Error($"{listener} of {Object.Name} failed at a contact", problem); }
            }
        }
        contacts.Clear();
    }
}
