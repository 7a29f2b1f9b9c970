using System.Numerics;

namespace Engine.Navigation
{
    /// <summary>A corner of a path and how one gets there from the one before.</summary>
    public readonly record struct Waypoint(Vector3 Position, Passage Passage);

    /// <summary>Finds ways through the scene. It keeps its notes between questions, so that asking makes no garbage.</summary>
    public sealed class Navigator
    {
        const float Greed = 1.2f;                                 // a little longer than the shortest, and found in half the time
        static readonly System.Collections.Concurrent.ConcurrentDictionary<string, Lazy<WalkGrid>> baked = new();

        readonly PriorityQueue<int, float> open = new(4096);
        readonly List<int> nodes = new(512);
        WalkGrid? grid;
        float[] costs = [];
        int[] cameFrom = [], asked = [];
        bool[] closed = [];
        Passage[] how = [];
        int question;

        public bool Ready => grid is { Count: > 0 };

        /// <summary>Bakes the grid from the scenery that stands there now; the first time only, since a scene of that name is always the same.</summary>
        public void Prepare(string scene, Physics.PhysicsScene physics, uint mask, Vector2 half, params IReadOnlyList<Ladder> ladders)
        {
            grid = baked.GetOrAdd(scene, _ => new Lazy<WalkGrid>(() => new WalkGridBaker(physics, mask, half).Bake(ladders))).Value;
            (costs, cameFrom, asked, closed, how) = (new float[grid.Count], new int[grid.Count], new int[grid.Count], new bool[grid.Count], new Passage[grid.Count]);
        }

        /// <summary>The nearest place where one can stand; the point itself when there is none.</summary>
        public Vector3 Nearest(Vector3 point) => grid is { } g && g.Nearest(point) is >= 0 and var n ? g.Position(n) : point;

        public Vector3 RandomPoint(Random random) => grid is { Count: > 0 } g ? g.Position(random.Next(g.Count)) : default;

        /// <summary>Fills the path with the corners from here to there; false when one of them is off the grid.</summary>
        public bool FindPath(Vector3 from, Vector3 to, List<Waypoint> path)
        {
            path.Clear();
            if (grid is not { } g) return false;
            int start = g.Nearest(from), end = g.Nearest(to);
            if (start < 0 || end < 0 || !Search(g, start, end)) return false;
            nodes.Clear();
            for (int n = end; n >= 0; n = cameFrom[n]) nodes.Add(n);
            nodes.Reverse();
            Straighten(g, path);
            return true;
        }

        bool Search(WalkGrid g, int start, int end)
        {
            question++;
            open.Clear();
            var goal = g.Position(end);
            Relax(g, -1, start, 0, Passage.Walk, goal);
            while (open.TryDequeue(out int n, out _))
            {
                if (closed[n]) continue;
                closed[n] = true;
                if (n == end) return true;
                for (int d = 0; d < 8; d++)
                    if (g.Links[n * 8 + d] is >= 0 and var t)
                        Relax(g, n, t, costs[n] + g.Cell * ((d & 1) == 0 ? 1 : 1.4142f) * (1 + g.Edges[t] * .08f), Passage.Walk, goal);
                if (g.Jumps.TryGetValue(n, out var jumps)) foreach (var jump in jumps) Relax(g, n, jump.To, costs[n] + jump.Cost, jump.Kind, goal);
            }
            return false;
        }

        void Relax(WalkGrid g, int from, int to, float cost, Passage passage, Vector3 goal)
        {
            if (asked[to] != question) (asked[to], closed[to], costs[to]) = (question, false, float.MaxValue);
            if (closed[to] || cost >= costs[to]) return;
            (costs[to], cameFrom[to], how[to]) = (cost, from, passage);
            var left = Vector3.Abs(g.Position(to) - goal);
            float straight = Math.Max(left.X, left.Z) + .4142f * Math.Min(left.X, left.Z) + left.Y * .1f;
            open.Enqueue(to, cost + straight * Greed);
        }

        /// <summary>Keeps a corner only where the straight walk breaks; jumps stay whole.</summary>
        void Straighten(WalkGrid g, List<Waypoint> path)
        {
            int corner = 0;
            path.Add(new(g.Position(nodes[0]), Passage.Walk));
            for (int i = 1; i < nodes.Count; i++)
            {
                if (how[nodes[i]] != Passage.Walk)
                {
                    if (corner != i - 1) path.Add(new(g.Position(nodes[i - 1]), Passage.Walk));
                    path.Add(new(g.Position(nodes[i]), how[nodes[i]]));
                    corner = i;
                }
                else if (i - corner > 1 && !g.IsStraight(nodes[corner], nodes[i]))
                {
                    path.Add(new(g.Position(nodes[i - 1]), Passage.Walk));
                    corner = i - 1;
                }
            }
            if (corner != nodes.Count - 1) path.Add(new(g.Position(nodes[^1]), Passage.Walk));
        }
    }
}

namespace Engine
{
    public sealed partial class World
    {
        /// <summary>Ways through the scene, once somebody has prepared them.</summary>
        public Navigation.Navigator Navigation { get; } = new();
    }
}
