using System.Numerics;
using Engine;
using Engine.Navigation;
using Engine.Physics;

namespace Tests;

/// <summary>A yard with a high platform, a wall with a gap, and a crate to hide behind.</summary>
public sealed class NavigationTests : GameTest
{
    static readonly Vector3 gap = new(0, 0, 0), below = new(-20, 0, -15), above = new(20, 6, 15);

    public NavigationTests()
    {
        Box(new(0, -1, 0), new(60, 2, 50));
        Box(new(-16, 4, 0), new(28, 8, 1));                       // from wall to wall, with a gap of 4
        Box(new(16, 4, 0), new(28, 8, 1));
        Box(new(20, 3, 17), new(14, 6, 14));
        Box(new(-18, .9f, -8), new(5, 1.8f, 1.4f));
        World.Navigation.Bake("yard", new(29, 24), climbs: new LadderLink(new(11.9f, 0, 17), new(14.5f, 6, 17)));
    }

    void Box(Vector3 centre, Vector3 size) =>
        World.Add(new SceneObject("box") { LocalPosition = centre }).Attach(new BoxCollider(size) { Static = true });

    PathFollower Walker(Vector3 at)
    {
        var body = new SceneObject("walker") { LocalPosition = World.Navigation.Nearest(at), Layer = 1 };
        body.Attach(new CharacterController());
        return World.Add(body).Attach(new PathFollower());
    }

    [Fact]
    public void Paths_climb_ladders_and_drop_from_ledges()
    {
        var walker = Walker(below);
        Assert.True(walker.GoTo(above));
        Assert.Contains(walker.Ahead.ToArray(), p => p.Passage == Passage.Ladder);
        Assert.True(World.RunUntil(() => !walker.Walking, 20));
        Assert.InRange(Vector3.Distance(walker.Object.Position, above), 0, 1);
        Assert.True(walker.GoTo(below));
        Assert.True(World.RunUntil(() => !walker.Walking, 20));
        Assert.InRange(Vector3.Distance(walker.Object.Position, below), 0, 1);
    }

    [Fact]
    public void Paths_do_not_lead_through_handrails()
    {
        var path = new List<Waypoint>();
        const float height = 7.9f, thickness = .14f;              // along the edges of the platform
        foreach (float x in (float[])[12.8f, 27.2f]) Box(new(x, height, 17), new(thickness, thickness, 15));
        Box(new(20, height, 9.8f), new(15, thickness, thickness));
        World.Navigation.Bake("yard with handrails", new(29, 24), climbs: new LadderLink(new(11.9f, 0, 17), new(14.5f, 6, 17)));
        Assert.True(World.Navigation.FindPath(above, below, path));
        Assert.DoesNotContain(path, static p => p.Passage == Passage.Drop);
    }

    [Fact]
    public void Two_characters_pass_each_other_in_a_gap()
    {
        PathFollower one = Walker(new(0, 0, -12)), other = Walker(new(0, 0, 10));
        one.GoTo(new(0, 0, 10));
        other.GoTo(new(0, 0, -12));
        Assert.True(World.RunUntil(() => !one.Walking && !other.Walking, 12));
    }

    [Fact]
    public void Paths_around_an_obstacle_keep_away_from_it()
    {
        var path = new List<Waypoint>();
        Vector3 from = new(-10, 0, -15), obstacle = new(0, 0, -15), to = new(10, 0, -15);
        Assert.True(World.Navigation.FindPath(from, to, path, obstacle));
        for (int i = 1; i < path.Count; i++)
            for (float t = 0; t <= 1; t += .05f)
                Assert.True(Vector3.Distance(Vector3.Lerp(path[i - 1].Position, path[i].Position, t), obstacle) > 1.5f);
        Assert.True(World.Navigation.Reachable(obstacle));
    }

    [Fact]
    public void A_closed_gate_blocks_paths()
    {
        var path = new List<Waypoint>();
        Vector3 low = gap - new Vector3(3, 1, 1), high = gap + new Vector3(3, 2, 1);
        World.Navigation.SetBlocked(low, high);
        Assert.False(World.Navigation.FindPath(below, above, path));
        Assert.False(World.Navigation.Reachable(gap));
        World.Navigation.SetBlocked(low, high, closed: false);
        Assert.True(World.Navigation.FindPath(below, above, path));
    }

    [Fact]
    public void Cover_is_found_behind_a_crate()
    {
        Assert.True(World.Navigation.FindCover(below, new(-18, 0, -2), 15, uint.MaxValue, out var cover));
        Assert.True(cover.Low);
        Assert.InRange(cover.Position.Z, -11, -9);
        Assert.True(World.Navigation.FindCover(below, new(-18, 0, -20), 15, uint.MaxValue, out cover));
        Assert.InRange(cover.Position.Z, -7, -6);
        Walker(cover.Position);                                   // the cover is taken now
        bool another = World.Navigation.FindCover(below, new(-18, 0, -20), 8, uint.MaxValue, out var second);
        Assert.False(another && Vector3.Distance(second.Position, cover.Position) < 2);
    }

    [Fact]
    public void Finding_paths_does_not_allocate()
    {
        var path = new List<Waypoint>(64);
        var random = new Random(1);
        var ways = World.Navigation;
        Assert.Equal(0, Allocations.Of(() =>
        {
            for (int i = 0; i < 50; i++) ways.FindPath(ways.RandomPoint(random), ways.RandomPoint(random), path);
        }));
    }
}
