namespace Engine.Navigation;

/// <summary>
/// Reduces a walk grid to its largest connected part, so that every path query succeeds and none searches the whole grid in vain.
/// </summary>
static class GridPruner
{
    public static void Prune(WalkGrid grid, Dictionary<int, List<WalkGrid.Jump>> jumps)
    {
        var core = Largest(grid);
        bool[] reached = Reach(grid, core, jumps.SelectMany(j => j.Value.Select(t => (j.Key, t.To))));
        bool[] returns = Reach(grid, core, jumps.SelectMany(j => j.Value.Select(t => (t.To, j.Key))));
        Keep(grid, jumps, n => reached[n] && returns[n]);
    }

    /// <summary>The largest set of nodes connected by walking.</summary>
    static List<int> Largest(WalkGrid grid)
    {
        List<int> largest = [], part = [];
        bool[] seen = new bool[grid.Count];
        for (int start = 0; start < grid.Count; start++)
        {
            if (seen[start]) continue;
            seen[start] = true;
            part.Clear();
            part.Add(start);
            for (int i = 0; i < part.Count; i++)
                for (int d = 0; d < 8; d++)
                    if (grid.Links[part[i] * 8 + d] is >= 0 and var t && !seen[t])
                    {
                        seen[t] = true;
                        part.Add(t);
                    }
            if (part.Count > largest.Count) (largest, part) = (part, largest);
        }
        return largest;
    }

    /// <summary>All nodes that can be reached by walking and by the given jumps.</summary>
    static bool[] Reach(WalkGrid grid, List<int> from, IEnumerable<(int From, int To)> jumps)
    {
        var targets = jumps.ToLookup(w => w.From, w => w.To);
        bool[] seen = new bool[grid.Count];
        var open = new Stack<int>();
        void Go(int n)
        {
            if (seen[n]) return;
            seen[n] = true;
            open.Push(n);
        }
        from.ForEach(Go);
        while (open.TryPop(out int n))
        {
            for (int d = 0; d < 8; d++) if (grid.Links[n * 8 + d] is >= 0 and var t) Go(t);
            foreach (int t in targets[n]) Go(t);
        }
        return seen;
    }

    static void Keep(WalkGrid grid, Dictionary<int, List<WalkGrid.Jump>> jumps, Func<int, bool> stays)
    {
        int count = grid.Count, kept = 0;
        int[] moved = new int[count], first = new int[grid.First.Length];
        for (int n = 0; n < count; n++) moved[n] = stays(n) ? kept++ : -1;
        float[] heights = new float[kept];
        int[] columns = new int[kept], links = new int[kept * 8];
        byte[] edges = new byte[kept];
        for (int n = 0; n < count; n++)
        {
            if (moved[n] is not (>= 0 and var m)) continue;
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
