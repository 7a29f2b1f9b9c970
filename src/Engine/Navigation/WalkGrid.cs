using System.Numerics;

namespace Engine.Navigation;

/// <summary>Type of movement from one node to the next.</summary>
public enum Passage : byte { Walk, Drop, Ladder }

/// <summary>A cover position next to something that stops shots.</summary>
/// <param name="Position">Position of the feet.</param>
/// <param name="Against">Horizontal direction that is protected, normalized.</param>
/// <param name="Low">Low cover: crouch behind it and shoot over it. Behind high cover, step out to shoot.</param>
public readonly record struct Cover(Vector3 Position, Vector3 Against, bool Low);

/// <summary>
/// The walkable floors of a scene as a grid. Each column stores the heights of its floors, and each node is linked to its
/// neighbours. All nodes can reach each other. Immutable after baking and shared between worlds.
/// </summary>
public sealed class WalkGrid
{
    internal static readonly int[] StepX = [1, 1, 0, -1, -1, -1, 0, 1], StepZ = [0, 1, 1, 1, 0, -1, -1, -1];

    internal readonly record struct Jump(int To, float Cost, Passage Kind);

    internal WalkGrid(float cell, Vector2 half)
    {
        (Cell, Corner) = (cell, -half);
        (Width, Depth) = ((int)MathF.Ceiling(half.X * 2 / cell), (int)MathF.Ceiling(half.Y * 2 / cell));
    }

    internal float Cell { get; }
    internal Vector2 Corner { get; }
    internal int Width { get; }
    internal int Depth { get; }

    /// <summary>Index of each column's first node.</summary>
    internal int[] First = [];
    internal float[] Heights = [];
    internal int[] Columns = [];

    /// <summary>Links to neighbours, eight per node; -1 for none.</summary>
    internal int[] Links = [];

    /// <summary>Number of missing neighbours, out of eight. High near walls and ledges.</summary>
    internal byte[] Edges = [];
    internal Dictionary<int, Jump[]> Jumps = [];
    internal Cover[] Covers = [];

    public int Count => Heights.Length;

    public Vector3 Position(int node) =>
        new(Corner.X + (Columns[node] % Width + .5f) * Cell, Heights[node], Corner.Y + (Columns[node] / Width + .5f) * Cell);

    /// <summary>The column at a number of steps from a node, or -1 outside the grid.</summary>
    internal int ColumnFrom(int node, int direction, int steps)
    {
        int x = Columns[node] % Width + StepX[direction] * steps, z = Columns[node] / Width + StepZ[direction] * steps;
        return x < 0 || z < 0 || x >= Width || z >= Depth ? -1 : z * Width + x;
    }

    /// <summary>The nearest open node to a point, or -1 if none is within reach. Vertical distance counts double.</summary>
    internal int Nearest(Vector3 point, float range, ReadOnlySpan<byte> blocked)
    {
        int cx = (int)MathF.Floor((point.X - Corner.X) / Cell), cz = (int)MathF.Floor((point.Z - Corner.Y) / Cell), best = -1;
        float closest = range * range;
        for (int ring = 0; (ring - 1) * Cell <= MathF.Sqrt(closest); ring++)
            for (int z = Math.Max(0, cz - ring); z <= Math.Min(Depth - 1, cz + ring); z++)
            {
                int along = Math.Abs(z - cz) == ring ? 1 : Math.Max(1, ring * 2); // only the sides of the ring
                for (int x = cx - ring; x <= cx + ring; x += along)
                {
                    if (x < 0 || x >= Width) continue;
                    int column = z * Width + x;
                    for (int n = First[column]; n < First[column + 1]; n++)
                    {
                        var delta = Position(n) - point;
                        delta.Y *= 2;
                        if (delta.LengthSquared() >= closest || !blocked.IsEmpty && blocked[n] > 0) continue;
                        closest = delta.LengthSquared();
                        best = n;
                    }
                }
            }
        return best;
    }

    /// <summary>Whether a straight walk between two nodes is possible.</summary>
    internal bool IsStraight(int from, int to, ReadOnlySpan<byte> blocked)
    {
        int dx = Columns[to] % Width - Columns[from] % Width, dz = Columns[to] / Width - Columns[from] / Width;
        int sx = Math.Sign(dx), sz = Math.Sign(dz), nx = Math.Abs(dx), nz = Math.Abs(dz), ix = 0, iz = 0, at = from;
        while (ix < nx || iz < nz)
        {
            long left = (1L + 2 * ix) * nz, right = (1L + 2 * iz) * nx;
            int direction;
            if (left == right)
            {
                direction = Direction(sx, sz);
                ix++;
                iz++;
            }
            else if (left < right)
            {
                direction = Direction(sx, 0);
                ix++;
            }
            else
            {
                direction = Direction(0, sz);
                iz++;
            }
            at = Links[at * 8 + direction];
            if (at < 0 || blocked[at] > 0) return false;
        }
        return at == to;
    }

    static int Direction(int x, int z) => (x, z) switch
    {
        (1, 0) => 0, (1, 1) => 1, (0, 1) => 2, (-1, 1) => 3, (-1, 0) => 4, (-1, -1) => 5, (0, -1) => 6, _ => 7,
    };
}
