using System.Numerics;
using Content;
using Engine;
using Engine.Navigation;
using Engine.Physics;
using Game.Match;

namespace Tests;

/// <summary>What can go wrong in the layout of an arena.</summary>
public sealed class ArenaTests : GameTest
{
    static ArenaTests() => GameContent.Offer();

    ArenaPlan Load(string name)
    {
        var plan = Resources.Load<ArenaPlan>(name)!;
        World.Add(plan.Scenery());
        World.Navigation.Prepare(name, plan.HalfSize);
        return plan;
    }

    [Theory]
    [InlineData("RuinKorrid")]
    public void Spawn_points_stand_free_and_apart_and_lead_everywhere(string name)
    {
        var plan = Load(name);
        Vector3[] all = [.. plan.FreeSpawns, .. plan.TeamOneSpawns, .. plan.TeamTwoSpawns];
        var path = new List<Waypoint>();
        foreach (var spawn in all)
        {
            Assert.True(Vector3.Distance(World.Navigation.Nearest(spawn), spawn) < .7f, $"{spawn} is not free ground");
            Assert.True(World.Navigation.FindPath(spawn, plan.Gate.Position - plan.Gate.Rotation.Forward() * 5, path), $"no way from {spawn} to the gate");
        }
        foreach (var group in new[] { plan.FreeSpawns, plan.TeamOneSpawns, plan.TeamTwoSpawns })
            for (int i = 0; i < group.Length; i++)
                for (int k = 0; k < i; k++) Assert.True(Vector3.Distance(group[i], group[k]) >= 6, $"{group[i]} and {group[k]} are too near");
        Assert.True(plan.FreeSpawns.Length >= 12 && plan.TeamOneSpawns.Length >= 8 && plan.TeamTwoSpawns.Length >= 8);
    }

    [Theory]
    [InlineData("RuinKorrid")]
    public void Whoever_follows_a_path_arrives_and_nobody_leaves(string name)
    {
        var plan = Load(name);
        var walker = World.Add(new SceneObject("walker") { Layer = 1 }).Attach(new CharacterMover());
        var random = new Random(5);
        var path = new List<Waypoint>();
        var failed = new List<string>();
        for (int walk = 0; walk < 60; walk++)
        {
            Vector3 from = World.Navigation.RandomPoint(random), to = World.Navigation.RandomPoint(random);
            Assert.True(World.Navigation.FindPath(from, to, path));
            walker.Teleport(from + new Vector3(0, .1f, 0));
            float fall = 0;
            int next = 0;
            for (int frame = 0; frame < 1500 && next < path.Count; frame++)
            {
                World.Step(.02f);
                var way = path[next].Position - walker.Object.Position;
                if ((way with { Y = 0 }).Length() < .5f && MathF.Abs(way.Y) < 2) { next++; continue; }
                fall = walker.Grounded ? 0 : fall - .4f;
                var speed = Vector3.Normalize(way with { Y = 0 } + new Vector3(0, 0, 1e-4f)) * 8;
                walker.Move((speed + new Vector3(0, fall, 0)) * .02f);
                var p = walker.Object.Position;
                Assert.True(MathF.Abs(p.X) < plan.HalfSize.X && MathF.Abs(p.Z) < plan.HalfSize.Y + 3 && p.Y > -1, $"out of the arena at {p}");
            }
            if (next < path.Count) failed.Add($"{from:0.0} -> {to:0.0}: stuck at {walker.Object.Position:0.0} before {path[next]}");
        }
        Assert.True(failed.Count <= 1, string.Join("\n", failed));
    }
}
