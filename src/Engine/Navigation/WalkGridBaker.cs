using System.Numerics;
using Engine.Physics;

namespace Engine.Navigation;

/// <summary>A ladder from foot to top, usable both ways.</summary>
public readonly record struct LadderLink(Vector3 Foot, Vector3 Top);

/// <summary>Bakes a walk grid by testing where a player-sized character can stand and walk among static colliders.</summary>
sealed class WalkGridBaker(PhysicsScene physics, uint mask, Vector2 half)
{
    internal const float Radius = .84f, Height = 3.6f;
    const float Cell = .5f, Step = .8f, MaxDrop = 8, Top = 24, Bottom = -4;

    readonly WalkGrid grid = new(Cell, half);
    readonly Dictionary<int, List<WalkGrid.Jump>> jumps = [];

    public WalkGrid Bake(ReadOnlySpan<LadderLink> climbs)
    {
        FindFloors();
        LinkNeighbours();
        AddDrops();
        foreach (var climb in climbs) Add(climb);
        GridPruner.Prune(grid, jumps);
        grid.Covers = new CoverFinder(grid, physics, mask).Find();
        return grid;
    }

    void FindFloors()
    {
        float[][] floors = new float[grid.Width * grid.Depth][];
        Parallel.For(0, grid.Depth, () => (physics.NewQuery(), new List<RayHit>()), (z, _, own) =>
        {
            for (int x = 0; x < grid.Width; x++) floors[z * grid.Width + x] = FloorsAt(x, z, own.Item1, own.Item2);
            return own;
        }, static _ => { });
        grid.First = new int[floors.Length + 1];
        for (int i = 0; i < floors.Length; i++) grid.First[i + 1] = grid.First[i] + floors[i].Length;
        grid.Heights = new float[grid.First[^1]];
        grid.Columns = new int[grid.Count];
        for (int i = 0; i < floors.Length; i++)
        {
            floors[i].CopyTo(grid.Heights, grid.First[i]);
            Array.Fill(grid.Columns, i, grid.First[i], floors[i].Length);
        }
    }

    /// <summary>Heights of all floors at a point that are flat enough and have headroom.</summary>
    float[] FloorsAt(int x, int z, PhysicsQuery query, List<RayHit> hits)
    {
        var from = new Vector3(grid.Corner.X + (x + .5f) * Cell, Top, grid.Corner.Y + (z + .5f) * Cell);
        hits.Clear();
        query.RayCastAll(QueryPurpose.Navigation, from, -Vector3.UnitY, Top - Bottom, mask, null, hits);
        hits.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
        Span<float> floors = stackalloc float[16];
        int count = 0;
        float last = float.MaxValue;
        foreach (var hit in hits)
        {
            float y = hit.Point.Y;
            if (hit.Normal.Y < CharacterController.MinGroundNormalY || last - y < .1f || count == floors.Length) continue;
            last = y;
            if (HasRoom(new(from.X, y, from.Z), query)) floors[count++] = y;
        }
        return count == 0 ? [] : floors[..count].ToArray();
    }

    /// <summary>Whether a character fits at a point, above the height of a step.</summary>
    bool HasRoom(Vector3 feet, PhysicsQuery query)
    {
        const float lowest = Step + .04f, body = Height - lowest;
        return !query.CylinderBlocked(QueryPurpose.Navigation, feet + new Vector3(0, lowest + body / 2, 0), Radius, body, mask);
    }

    void LinkNeighbours()
    {
        int[] links = grid.Links = new int[grid.Count * 8];
        Array.Fill(links, -1);
        for (int n = 0; n < grid.Count; n++) for (int d = 0; d < 8; d += 2) links[n * 8 + d] = Beside(n, d);
        for (int n = 0; n < grid.Count; n++)
            for (int d = 1; d < 8; d += 2)
            {                                                     // a diagonal needs both ways around the corner
                int before = links[n * 8 + d - 1], after = links[n * 8 + (d + 1) % 8];
                if (before < 0 || after < 0) continue;
                int there = links[before * 8 + (d + 1) % 8];
                if (there >= 0 && there == links[after * 8 + d - 1]) links[n * 8 + d] = there;
            }
        grid.Edges = new byte[grid.Count];
        for (int i = 0; i < links.Length; i++) if (links[i] < 0) grid.Edges[i / 8]++;
    }

    int Beside(int node, int direction)
    {
        int column = grid.ColumnFrom(node, direction, 1), best = -1;
        if (column < 0) return -1;
        float least = Step + .02f;
        for (int n = grid.First[column]; n < grid.First[column + 1]; n++)
        {
            float rise = MathF.Abs(grid.Heights[n] - grid.Heights[node]);
            if (rise < least) (least, best) = (rise, n);
        }
        return best;
    }

    /// <summary>Adds links from ledges down to the floors below.</summary>
    void AddDrops()
    {
        const int steps = (int)((Radius * 2 + .2f) / Cell) + 1;
        for (int n = 0; n < grid.Count; n++)
            for (int d = 0; d < 8; d += 2)
            {
                if (grid.Links[n * 8 + d] >= 0 || grid.ColumnFrom(n, d, steps) is not (>= 0 and var column)) continue;
                for (int t = grid.First[column]; t < grid.First[column + 1]; t++)
                {
                    float fall = grid.Heights[n] - grid.Heights[t];
                    if (fall <= Step || fall >= MaxDrop) continue;
                    if (IsOpen(grid.Position(n), new Vector3(WalkGrid.StepX[d], 0, WalkGrid.StepZ[d]) * Cell, steps))
                        Link(n, new(t, steps * Cell + fall * .5f + 2, Passage.Drop));
                    break;
                }
            }
    }

    /// <summary>Whether a character fits through. Not even a thin handrail may be in the way.</summary>
    bool IsOpen(Vector3 feet, Vector3 step, int steps)
    {
        for (int i = 1; i <= steps; i++) if (!HasRoom(feet + step * i, physics.Query)) return false;
        return true;
    }

    void Link(int from, WalkGrid.Jump jump)
    {
        if (!jumps.TryGetValue(from, out var list)) jumps[from] = list = [];
        list.Add(jump);
    }

    void Add(LadderLink climb)
    {
        int foot = grid.Nearest(climb.Foot, 3, default), top = grid.Nearest(climb.Top, 3, default);
        if (foot < 0 || top < 0) return;
        float cost = (climb.Top.Y - climb.Foot.Y) * 2 + 2;
        Link(foot, new(top, cost, Passage.Ladder));
        Link(top, new(foot, cost, Passage.Ladder));
    }
}
