using System.Numerics;

namespace Engine.Navigation;

/// <summary>How one gets from a node to the next.</summary>
public enum Passage : byte { Walk, Drop, Ladder }

/// <summary>
/// The floors of a scene as a grid: every column holds the heights at which one can stand, each linked to its neighbours.
/// From each node every other can be reached. It never changes after baking, so worlds share it.
/// </summary>
public sealed class WalkGrid
{
    internal static readonly int[] StepX = [1, 1, 0, -1, -1, -1, 0, 1], StepZ = [0, 1, 1, 1, 0, -1, -1, -1];

    internal readonly record struct Jump(int To, float Cost, Passage Kind);

    internal WalkGrid(float cell, Vector2 corner, int width, int depth) => (Cell, Corner, Width, Depth) = (cell, corner, width, depth);

    internal float Cell { get; }
    internal Vector2 Corner { get; }
    internal int Width { get; }
    internal int Depth { get; }

    /// <summary>Where the nodes of each column begin.</summary>
    internal int[] First = [];
    internal float[] Heights = [];
    internal int[] Columns = [];

    /// <summary>Eight a node, -1 for none.</summary>
    internal int[] Links = [];

    /// <summary>How many of its eight neighbours are missing: near a wall or a ledge.</summary>
    internal byte[] Edges = [];
    internal Dictionary<int, Jump[]> Jumps = [];

    public int Count => Heights.Length;

    public Vector3 Position(int node) =>
        new(Corner.X + (Columns[node] % Width + .5f) * Cell, Heights[node], Corner.Y + (Columns[node] / Width + .5f) * Cell);

    /// <summary>The node nearest to a point, or -1 when there is none within reach. Height counts double.</summary>
    public int Nearest(Vector3 point, float reach = 5)
    {
        int cx = (int)((point.X - Corner.X) / Cell), cz = (int)((point.Z - Corner.Y) / Cell), best = -1;
        float least = reach * reach * 4;
        for (int ring = 0; ring <= (int)(reach / Cell) + 1; ring++)
        {
            for (int z = cz - ring; z <= cz + ring; z++)
                for (int x = cx - ring; x <= cx + ring; x++)
                {
                    if (Math.Max(Math.Abs(x - cx), Math.Abs(z - cz)) != ring || x < 0 || z < 0 || x >= Width || z >= Depth) continue;
                    int column = z * Width + x;
                    for (int n = First[column]; n < First[column + 1]; n++)
                    {
                        var away = Position(n) - point;
                        away.Y *= 2;
                        if (away.LengthSquared() >= least) continue;
                        least = away.LengthSquared();
                        best = n;
                    }
                }
            if (best >= 0 && ring * Cell > MathF.Sqrt(least)) break;
        }
        return best;
    }

    /// <summary>Whether one can walk straight from node to node.</summary>
    internal bool IsStraight(int from, int to)
    {
        int dx = Columns[to] % Width - Columns[from] % Width, dz = Columns[to] / Width - Columns[from] / Width;
        int sx = Math.Sign(dx), sz = Math.Sign(dz), nx = Math.Abs(dx), nz = Math.Abs(dz), ix = 0, iz = 0, at = from;
        while (ix < nx || iz < nz)
        {
            long left = (1L + 2 * ix) * nz, right = (1L + 2 * iz) * nx;
            int direction;
            if (left == right) { direction = Direction(sx, sz); ix++; iz++; }
            else if (left < right) { direction = Direction(sx, 0); ix++; }
            else { direction = Direction(0, sz); iz++; }
            at = Links[at * 8 + direction];
            if (at < 0) return false;
        }
        return at == to;
    }

    static int Direction(int x, int z) => (x, z) switch
    {
        (1, 0) => 0, (1, 1) => 1, (0, 1) => 2, (-1, 1) => 3, (-1, 0) => 4, (-1, -1) => 5, (0, -1) => 6, _ => 7,
    };
}
