using System.Numerics;

namespace Engine.Physics;

/// <summary>
/// A solid shape, or a volume that notices who is in it. Tag and layer are those of its object. It moves with its object;
/// with a <see cref="RigidBody"/> on the object or above, it moves as that body does.
/// </summary>
public abstract class Collider : Component
{
    public bool IsTrigger { get; init; }

    /// <summary>Its middle, in the object's space.</summary>
    public Vector3 Center { get; init; }

    /// <summary>Never moves: cheapest, and the walk grid is baked from these.</summary>
    public bool Static { get; init; }
}

public sealed class BoxCollider(Vector3 size) : Collider
{
    public Vector3 Size { get; } = size;
}

public sealed class SphereCollider(float radius) : Collider
{
    public float Radius { get; } = radius;
}

/// <summary>Along the object's y axis; the height includes both round ends.</summary>
public sealed class CapsuleCollider(float radius, float height) : Collider
{
    public float Radius { get; } = radius;
    public float Height { get; } = height;
}

/// <summary>Triangles, for ramps and odd shapes of the scenery.</summary>
public sealed class MeshCollider(Drawing.Mesh mesh) : Collider
{
    public Drawing.Mesh Mesh { get; } = mesh;
}

/// <summary>What a ray met first, or <see cref="None"/>.</summary>
public readonly record struct RayHit(Collider? Collider, Vector3 Point, Vector3 Normal, float Distance)
{
    public static readonly RayHit None = default;

    public bool Any => Collider.Exists();

    /// <summary>The object that carries the collider; ask <see cref="Any"/> first.</summary>
    public SceneObject Object => Collider!.Object;
    public SceneObject Root => Collider!.Object.Root;
}

/// <summary>Components beside a trigger volume, or on the root of who walks into one, hear of it.</summary>
public interface ITriggerListener : ILive
{
    void TriggerEntered(Collider other) { }

    /// <summary>At every physics step while the other is inside.</summary>
    void TriggerStays(Collider other) { }

    /// <summary>Also when either is switched off or destroyed.</summary>
    void TriggerLeft(Collider other) { }
}

/// <summary>Components on a rigid body's object hear what it bumps into.</summary>
public interface IContactListener : ILive
{
    void ContactBegan(Collider other, Vector3 point, Vector3 normal);
}
