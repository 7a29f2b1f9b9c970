using System.Numerics;
using Engine.Physics;

namespace Engine.Navigation;

/// <summary>A ladder from foot to top, usable both ways.</summary>
public readonly record struct Ladder(Vector3 Foot, Vector3 Top);

/// <summary>Finds out where somebody of a fighter's size can stand and walk, by asking the solid scenery.</summary>
sealed class WalkGridBaker(PhysicsScene physics, uint mask, Vector2 half)
{
    const float Cell = .6f, Radius = .84f, Height = 3.6f, Step = .8f, MostDrop = 8, Top = 16, Bottom = -2;
    static readonly float leastUp = MathF.Cos(45.5f * Turn.Degrees);

    readonly WalkGrid grid = new(Cell, -half, (int)MathF.Ceiling(half.X * 2 / Cell), (int)MathF.Ceiling(half.Y * 2 / Cell));
    readonly Dictionary<int, List<WalkGrid.Jump>> jumps = [];

    public WalkGrid Bake(IReadOnlyList<Ladder> ladders)
    {
        FindFloors();
        LinkNeighbours();
        AddDrops();
        foreach (var ladder in ladders) Add(ladder);
        Prune();
        return grid;
    }

    void FindFloors()
    {
        float[][] floors = new float[grid.Width * grid.Depth][];
        Parallel.For(0, grid.Depth, () => (physics.NewQuery(), new List<RayHit>()), (z, _, own) =>
        {
            for (int x = 0; x < grid.Width; x++) floors[z * grid.Width + x] = FloorsAt(x, z, own.Item1, own.Item2);
            return own;
        }, _ => { });
        grid.First = new int[floors.Length + 1];
        for (int i = 0; i < floors.Length; i++) grid.First[i + 1] = grid.First[i] + floors[i].Length;
        int count = grid.First[^1];
        grid.Heights = new float[count];
        grid.Columns = new int[count];
        for (int i = 0; i < floors.Length; i++)
            for (int k = 0; k < floors[i].Length; k++) (grid.Heights[grid.First[i] + k], grid.Columns[grid.First[i] + k]) = (floors[i][k], i);
    }

    /// <summary>All floors below one point that are flat enough and have room above them, from step height to head height.</summary>
    float[] FloorsAt(int x, int z, PhysicsQuery query, List<RayHit> hits)
    {
        var from = new Vector3(grid.Corner.X + (x + .5f) * Cell, Top, grid.Corner.Y + (z + .5f) * Cell);
        hits.Clear();
        query.RayAll(Asker.Surveyor, from, -Vector3.UnitY, Top - Bottom, mask, null, hits);
        hits.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
        const float body = Height - Step - .04f;
        var floors = new List<float>();
        float last = float.MaxValue;
        foreach (var hit in hits)
        {
            float y = hit.Point.Y;
            if (hit.Normal.Y < leastUp || last - y < .1f) continue;
            last = y;
            if (!query.CylinderBlocked(Asker.Surveyor, new(from.X, y + Step + .04f + body / 2, from.Z), Radius, body, mask)) floors.Add(y);
        }
        return [.. floors];
    }

    void LinkNeighbours()
    {
        int count = grid.Count;
        int[] links = grid.Links = new int[count * 8];
        Array.Fill(links, -1);
        for (int n = 0; n < count; n++) for (int d = 0; d < 8; d += 2) links[n * 8 + d] = Beside(n, d);
        for (int n = 0; n < count; n++)
            for (int d = 1; d < 8; d += 2)
            {                                                      // a diagonal needs both ways round the corner
                int before = links[n * 8 + d - 1], after = links[n * 8 + (d + 1) % 8];
                if (before < 0 || after < 0) continue;
                int there = links[before * 8 + (d + 1) % 8];
                if (there >= 0 && there == links[after * 8 + d - 1]) links[n * 8 + d] = there;
            }
        grid.Edges = new byte[count];
        for (int i = 0; i < links.Length; i++) if (links[i] < 0) grid.Edges[i / 8]++;
    }

    int Column(int node, int direction, int steps)
    {
        int x = grid.Columns[node] % grid.Width + WalkGrid.StepX[direction] * steps, z = grid.Columns[node] / grid.Width + WalkGrid.StepZ[direction] * steps;
        return x < 0 || z < 0 || x >= grid.Width || z >= grid.Depth ? -1 : z * grid.Width + x;
    }

    int Beside(int node, int direction)
    {
        int column = Column(node, direction, 1), best = -1;
        if (column < 0) return -1;
        float least = Step + .02f;
        for (int n = grid.First[column]; n < grid.First[column + 1]; n++)
        {
            float rise = MathF.Abs(grid.Heights[n] - grid.Heights[node]);
            if (rise < least) (least, best) = (rise, n);
        }
        return best;
    }

    /// <summary>Off a ledge, onto a floor below it.</summary>
    void AddDrops()
    {
        const int reach = (int)((Radius * 2 + .2f) / Cell) + 1;
        for (int n = 0; n < grid.Count; n++)
            for (int d = 0; d < 8; d += 2)
            {
                if (grid.Links[n * 8 + d] >= 0 || Column(n, d, reach) is var column && column < 0) continue;
                for (int t = grid.First[column]; t < grid.First[column + 1]; t++)
                {
                    float fall = grid.Heights[n] - grid.Heights[t];
                    if (fall <= Step || fall >= MostDrop) continue;
                    var way = new Vector3(WalkGrid.StepX[d], 0, WalkGrid.StepZ[d]) * reach * Cell;
                    var waist = grid.Position(n) + new Vector3(0, Height / 2, 0);
                    if (!physics.Blocked(waist, waist + way, mask) && !physics.Blocked(waist - new Vector3(0, .9f, 0), waist + way - new Vector3(0, .9f, 0), mask))
                        Link(n, new(t, reach * Cell + fall * .5f + 2, Passage.Drop));
                    break;
                }
            }
    }

    void Link(int from, WalkGrid.Jump jump)
    {
        if (!jumps.TryGetValue(from, out var list)) jumps[from] = list = [];
        list.Add(jump);
    }

    void Add(Ladder ladder)
    {
        int foot = grid.Nearest(ladder.Foot, 3), top = grid.Nearest(ladder.Top, 3);
        if (foot < 0 || top < 0) return;
        float cost = (ladder.Top.Y - ladder.Foot.Y) * 2 + 2;
        Link(foot, new(top, cost, Passage.Ladder));
        Link(top, new(foot, cost, Passage.Ladder));
    }

    /// <summary>Keeps the largest connected part and what leads to it and from it: then every query succeeds and none floods the grid in vain.</summary>
    void Prune()
    {
        int count = grid.Count;
        int[] part = new int[count];
        Array.Fill(part, -1);
        int largest = -1, most = 0, parts = 0;
        for (int n = 0; n < count; n++)
        {
            if (part[n] >= 0) continue;
            int size = Flood([n], part, parts);
            if (size > most) (most, largest) = (size, parts);
            parts++;
        }
        var core = new List<int>();
        for (int n = 0; n < count; n++) if (part[n] == largest) core.Add(n);
        bool[] reached = Reach(core, jumps.SelectMany(j => j.Value.Select(t => (j.Key, t.To))));
        bool[] returns = Reach(core, jumps.SelectMany(j => j.Value.Select(t => (t.To, j.Key))));
        Keep(n => reached[n] && returns[n]);
    }

    int Flood(IEnumerable<int> from, int[] part, int number)
    {
        var open = new Stack<int>();
        foreach (int n in from) { part[n] = number; open.Push(n); }
        int size = open.Count;
        while (open.TryPop(out int n))
            for (int d = 0; d < 8; d++)
                if (grid.Links[n * 8 + d] is >= 0 and var t && part[t] < 0) { part[t] = number; size++; open.Push(t); }
        return size;
    }

    /// <summary>All that can be got to by walking and by the given jumps.</summary>
    bool[] Reach(List<int> from, IEnumerable<(int From, int To)> ways)
    {
        var leads = ways.ToLookup(w => w.From, w => w.To);
        bool[] seen = new bool[grid.Count];
        var open = new Stack<int>();
        void Go(int n) { if (!seen[n]) { seen[n] = true; open.Push(n); } }
        from.ForEach(Go);
        while (open.TryPop(out int n))
        {
            for (int d = 0; d < 8; d++) if (grid.Links[n * 8 + d] is >= 0 and var t) Go(t);
            foreach (int t in leads[n]) Go(t);
        }
        return seen;
    }

    void Keep(Func<int, bool> stays)
    {
        int count = grid.Count, kept = 0;
        int[] moved = new int[count + 1], first = new int[grid.First.Length];
        for (int n = 0; n < count; n++) moved[n] = stays(n) ? kept++ : -1;
        float[] heights = new float[kept];
        int[] columns = new int[kept], links = new int[kept * 8];
        byte[] edges = new byte[kept];
        for (int n = 0; n < count; n++)
        {
            if (moved[n] < 0) continue;
            int m = moved[n];
            (heights[m], columns[m], edges[m]) = (grid.Heights[n], grid.Columns[n], grid.Edges[n]);
            first[columns[m] + 1]++;
            for (int d = 0; d < 8; d++) links[m * 8 + d] = grid.Links[n * 8 + d] is >= 0 and var t ? moved[t] : -1;
        }
        for (int i = 1; i < first.Length; i++) first[i] += first[i - 1];
        (grid.First, grid.Heights, grid.Columns, grid.Links, grid.Edges) = (first, heights, columns, links, edges);
        grid.Jumps = jumps.Where(j => moved[j.Key] >= 0).ToDictionary(j => moved[j.Key],
            j => j.Value.Where(t => moved[t.To] >= 0).Select(t => t with { To = moved[t.To] }).ToArray());
    }
}
