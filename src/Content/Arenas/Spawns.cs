using System.Numerics;

namespace Content.Arenas;

/// <summary>Spawn points of a symmetrical arena, given for the western half and mirrored for the eastern one.</summary>
static class Spawns
{
    /// <summary>Returns each point, followed by the one opposite.</summary>
    public static IEnumerable<Vector3> Both((float X, float Z)[] points, float height = 0) =>
        West(points, height).SelectMany(static p => (Vector3[])[p, .. Opposite([p])]);
    public static IEnumerable<Vector3> West((float X, float Z)[] points, float height = 0) =>
        points.Select(p => new Vector3(p.X, height, p.Z));
    /// <summary>Mirrors the points into the other half of the arena.</summary>
    public static Vector3[] Opposite(IEnumerable<Vector3> points) => [.. points.Select(static p => p with { X = -p.X, Z = -p.Z })];
}
