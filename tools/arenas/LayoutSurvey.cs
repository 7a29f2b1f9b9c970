using System.Numerics;
using Engine;
using Engine.Navigation;
using Game.Arena;
using Game.Core;
using Game.Modes;

namespace ArenaReport;

/// <summary>Heights of an arena, and path lengths to its crates.</summary>
sealed class LayoutSurvey
{
    /// <param name="Kind">Id in the table of crates: 4 to 6 hold guns, 7 and above heavy weapons.</param>
    /// <param name="TeamOne">Average path length from the spawn points of team one.</param>
    /// <param name="Nearest">Path length from the nearest spawn point of modes without teams.</param>
    public readonly record struct Crate(int Kind, Vector3 At, float TeamOne, float TeamTwo, float Nearest);

    const float Beside = 2.6f;

    readonly World world = new();
    readonly List<Waypoint> path = [];
    readonly SceneObject scenery;

    public LayoutSurvey(string arena)
    {
        using var scope = world.Enter();
        Plan = Resources.Load<ArenaPlan>(arena)!;
        GameLayers.SetUp(world);
        scenery = world.Add(Plan.Scenery());
        world.Navigation.Bake(arena, Plan.HalfSize, GameLayers.Solid);
    }

    public ArenaPlan Plan { get; }

    public float HeightAt(float x, float z)
    {
        const float above = 60;
        using var scope = world.Enter();
        return world.Physics.RayCast(new(x, above, z), -Vector3.UnitY, above + 1, GameLayers.Solid, out var ground) ? ground.Point.Y : 0;
    }

    /// <summary>Share of the walkable ground from which players always stayed away.</summary>
    public float UnvisitedShare(List<Vector3> positions)
    {
        const int samples = 2000;
        const float near = 3;
        using var scope = world.Enter();
        var random = new Random(1);
        return Enumerable.Range(0, samples).Count(_ =>
        {
            var point = world.Navigation.RandomPoint(random);
            return !positions.Exists(position => Vector3.DistanceSquared(position, point) < near * near);
        }) / (float)samples;
    }

    public IEnumerable<Crate> Crates()
    {
        using var scope = world.Enter();
        var crates = new List<ArenaCrate>();
        scenery.FindAllInChildren(crates);
        return [.. crates.Select(crate => new Crate(crate.CrateId, crate.Object.Position,
            Plan.TeamOneSpawns.Average(from => Path(from, crate.Object.Position)),
            Plan.TeamTwoSpawns.Average(from => Path(from, crate.Object.Position)),
            Plan.FreeSpawns.Min(from => Path(from, crate.Object.Position))))];
    }

    /// <summary>Crates block the ground below them, so this takes the shortest path to a point around the crate.</summary>
    float Path(Vector3 from, Vector3 to)
    {
        float shortest = float.PositiveInfinity;
        for (int i = 0; i < 12; i++)
        {
            var point = to + Vector3.Transform(new(0, 0, Beside), Rotations.Yaw(i * 30));
            if (!world.Navigation.Reachable(point) || !world.Navigation.FindPath(from, point, path)) continue;
            float length = 0;
            for (int k = 1; k < path.Count; k++) length += Vector3.Distance(path[k - 1].Position, path[k].Position);
            shortest = Math.Min(shortest, length);
        }
        return shortest;
    }
}
