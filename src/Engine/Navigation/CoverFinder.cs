using System.Numerics;
using Engine.Physics;

namespace Engine.Navigation;

/// <summary>Finds cover positions next to walls and crates that protect from one direction and still allow shooting.</summary>
sealed class CoverFinder(WalkGrid grid, PhysicsScene physics, uint mask)
{
    const float Crouched = 1.3f, Eyes = 3, Reach = 2, MinSpacing = 2.4f;
    readonly List<Cover> found = [];

    public Cover[] Find()
    {
        for (int n = 0; n < grid.Count; n++)
        {
            if (grid.Edges[n] == 0) continue;
            for (int d = 0; d < 8; d += 2) if (grid.Links[n * 8 + d] < 0 && IsFree(n, d)) AddCover(n, d);
        }
        return [.. found];
    }

    static Vector3 Direction(int direction) => new(WalkGrid.StepX[direction], 0, WalkGrid.StepZ[direction]);

    bool IsFree(int node, int direction)
    {
        var position = grid.Position(node);
        foreach (var other in found)
            if (other.Against == Direction(direction) && Vector3.DistanceSquared(other.Position, position) < MinSpacing * MinSpacing)
                return false;
        return true;
    }

    void AddCover(int node, int direction)
    {
        if (!IsBlocked(node, direction, Crouched, Reach)) return;
        bool low = !IsBlocked(node, direction, Eyes, 8);
        if (low || CanStepOut(node, (direction + 2) % 8, direction) || CanStepOut(node, (direction + 6) % 8, direction))
            found.Add(new Cover(grid.Position(node), Direction(direction), low));
    }

    bool IsBlocked(int node, int direction, float height, float length) =>
        physics.Query.RayCast(QueryPurpose.Navigation, grid.Position(node) + new Vector3(0, height, 0), Direction(direction), length, mask,
            null, out _);

    /// <summary>Whether there is a free line of sight a few steps to the side.</summary>
    bool CanStepOut(int node, int aside, int direction)
    {
        for (int i = 0; i < 4 && node >= 0; i++) node = grid.Links[node * 8 + aside];
        return node >= 0 && !IsBlocked(node, direction, Eyes, 8);
    }
}
