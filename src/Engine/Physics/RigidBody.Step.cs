using System.Numerics;

namespace Engine.Physics;

/// <summary>Synchronization with the solver's body.</summary>
public sealed partial class RigidBody
{
    /// <summary>Speed above which continuous collision detection is on. Slower bodies can't pass through a wall in one step.</summary>
    const float ContinuousDetectionSpeed = 6;

    Pose before, now, shown;

    /// <summary>Teleports the body to its object's pose.</summary>
    void Place(Pose pose)
    {
        (before, now) = (pose, pose);
        shown = new Pose(Object.LocalPosition, Object.LocalRotation);
        body!.Position = Object.ToWorld(shape!.Center).ToJitter();
        body.Orientation = pose.Rotation.ToJitter();
    }

    void Show(Pose pose)
    {
        Object.SetPose(pose.Position, pose.Rotation);
        shown = new Pose(Object.LocalPosition, Object.LocalRotation);
    }

    internal void BeforeStep()
    {
        if (body is null || shape is null) return;
        if (shown != new Pose(Object.LocalPosition, Object.LocalRotation)) Place(new Pose(Object.Position, Object.Rotation));
        if (layer != Object.Layer)
        {
            layer = Object.Layer;
            ResetContacts();
        }
        float drag = body.Contacts.Count > 0 ? RollingDrag : Drag;
        if (body.Damping.linear != drag) body.Damping = (drag, drag);
        bool quick = body.Velocity.LengthSquared() > ContinuousDetectionSpeed * ContinuousDetectionSpeed;
        if (quick != body.EnableCcd) body.EnableCcd = quick;
    }

    internal void AfterStep()
    {
        if (body is null || shape is null || !body.IsActive && before == now) return;
        var rotation = body.Orientation.ToQuaternion();
        before = now;
        now = new Pose(body.Position.ToVector() - Vector3.Transform(shape.Center * Object.Scale, rotation), rotation);
        Show(now);
    }

    internal void Show(float stepFraction)
    {
        if (body is null || before == now) return;
        Show(new Pose(Vector3.Lerp(before.Position, now.Position, stepFraction),
            Quaternion.Slerp(before.Rotation, now.Rotation, stepFraction)));
    }
}
