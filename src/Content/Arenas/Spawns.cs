using System.Numerics;

namespace Content.Arenas;

/// <summary>
/// Where one begins in an arena whose halves are alike: places given for the western half, and their likes in the eastern.
/// </summary>
static class Spawns
{
    public static IEnumerable<Vector3> Both((float X, float Z)[] places, float height = 0) =>
        West(places, height).Concat(East(places, height));
    public static IEnumerable<Vector3> West((float X, float Z)[] places, float height = 0) =>
        places.Select(p => new Vector3(p.X, height, p.Z));
    public static IEnumerable<Vector3> East((float X, float Z)[] places, float height = 0) =>
        places.Select(p => new Vector3(-p.X, height, -p.Z));
}
