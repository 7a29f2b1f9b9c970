using System.Numerics;
using Engine.Drawing;
using Engine.Physics;

namespace Game.Arena;

/// <summary>
/// Body, sign and light colour of a crate type. Loaded from "Crate/{crate id}". All types share the parachute mesh "Crate/chute".
/// </summary>
public sealed record CrateLook(Mesh Body, Mesh Sign, Vector3 Light)
{
    /// <summary>Outline of the body, for movement.</summary>
    public ConvexHull Hull { get; } = new([.. (Body.LowDetail ?? Body).Vertices.Select(static v => v.Position).Distinct()]);
}
