namespace Engine.Physics;

/// <summary>Purpose of a query. It determines which colliders are considered.</summary>
enum QueryPurpose : byte
{
    /// <summary>Explosions reach a character's hitboxes, not the capsule it walks with.</summary>
    Explosion,

    /// <summary>Characters push loose objects instead of stopping at them.</summary>
    Movement,

    /// <summary>The walk grid is baked once, so only static colliders count.</summary>
    Navigation,
}
