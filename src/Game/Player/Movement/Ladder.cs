using System.Numerics;
using Engine;
using Engine.Physics;

namespace Game.Player.Movement;

/// <summary>Climbing volume in front of a ladder.</summary>
public sealed class Ladder(Vector3 bottom, Vector3 top) : Component, ITriggerListener
{
    const float MinPullDistance = .4f;

    public Vector3 Bottom => bottom;
    public Vector3 Top => top;
    public Vector3 Direction { get; } = Vector3.Normalize(top - bottom);

    /// <summary>Direction in which players face the ladder.</summary>
    public Vector3 Inwards => -Object.Forward;

    /// <summary>Velocity towards the ladder's centre line, which keeps players from slipping off.</summary>
    public Vector3 PullAt(Vector3 position)
    {
        var offset = bottom + Direction * Vector3.Dot(position - bottom, Direction) - position;
        return offset.Length() > MinPullDistance ? Vector3.Normalize(offset) : default;
    }

    void ITriggerListener.TriggerEntered(Collider volume, Collider other) => other.Object.Find<PlayerController>()?.SetLadder(this);
    void ITriggerListener.TriggerLeft(Collider volume, Collider other) => other.Object.Find<PlayerController>()?.SetLadder(null);
}
