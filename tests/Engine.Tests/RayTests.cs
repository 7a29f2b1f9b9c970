using System.Numerics;
using Engine;
using Engine.Physics;

namespace Tests;

public sealed class RayTests : GameTest
{
    [Fact]
    public void Rays_hit_the_nearest_part_and_ignore_the_shooter_triggers_and_other_layers()
    {
        World.Add(new SceneObject("wall") { LocalPosition = new(0, 0, 20) }).Attach(new BoxCollider(new(10, 10, 1)) { Static = true });
        World.Add(new SceneObject("smoke") { LocalPosition = new(0, 0, 5) }).Attach(new SphereCollider(1) { IsTrigger = true });
        var shooter = World.Add("shooter");
        shooter.Add(new SceneObject("own arm") { LocalPosition = new(0, 0, 1) }).Attach(new SphereCollider(.3f) { IsHitbox = true });
        var target = World.Add(new SceneObject("target") { LocalPosition = new(0, 0, 10) });
        target.Attach(new CharacterController());                      // movement colliders stop no shots
        target.Add(new SceneObject("head") { LocalPosition = new(0, .2f, 0), LocalRotation = Rotations.Euler(0, 0, 90), Layer = 3 })
            .Attach(new CapsuleCollider(.4f, 2) { IsHitbox = true });
        World.Step(.02f);
        Assert.True(World.Physics.RayCast(default, Vector3.UnitZ, 50, uint.MaxValue, out var hit, shooter));
        Assert.Equal("head", hit.Object.Name);
        Assert.Equal(10 - MathF.Sqrt(.16f - .04f), hit.Distance, 3);
        Assert.True(World.Physics.RayCast(default, Vector3.UnitZ, 50, ~Layers.Mask(3), out hit, shooter));
        Assert.Equal("wall", hit.Object.Name);
        Assert.True(World.Physics.RayCast(default, Vector3.UnitZ, 50, uint.MaxValue, out hit, shooter, triggers: true));
        Assert.Equal("smoke", hit.Object.Name);
        Assert.False(World.Physics.RayCast(default, Vector3.UnitZ, 9, uint.MaxValue, out hit, shooter));
        Assert.Equal(RayHit.None, hit);
        var all = new List<RayHit>();
        World.Physics.RayCastAll(default, Vector3.UnitZ, 50, uint.MaxValue, all);
        Assert.Equal(["own arm", "head", "wall"], all.Select(h => h.Object.Name));
    }

    [Fact]
    public void Blasts_hit_a_shield_before_its_holder()
    {
        foreach (var (name, z) in new[] { ("body", 0f), ("shield", 1), ("far", 9) })
            World.Add(new SceneObject(name) { LocalPosition = new(0, 0, z) }).Attach(new SphereCollider(.4f) { IsHitbox = name == "body" });
        Assert.Equal(["shield", "body"], World.Physics.Near(new(0, 0, 4), 4).Select(c => c.Object.Name));
    }

    /// <summary>Every hit is on the surface, its normal faces the shooter, and nothing of the shape is in front of it.</summary>
    [Theory]
    [InlineData(true), InlineData(false)]
    public void Rays_hit_shapes_from_every_direction(bool onlyHits)
    {
        var random = new Random(7);
        Vector3 Any(float size) => new Vector3(random.NextSingle() - .5f, random.NextSingle() - .5f, random.NextSingle() - .5f) * size;
        Collider Shape(int kind) => kind switch
        {
            0 => new BoxCollider(Any(4) + new Vector3(2.5f)) { IsHitbox = onlyHits },
            1 => new SphereCollider(1 + random.NextSingle()) { IsHitbox = onlyHits },
            _ => new CapsuleCollider(.3f + random.NextSingle(), 3) { IsHitbox = onlyHits },
        };
        for (int i = 0; i < 60; i++)
            World.Add(new SceneObject("thing") { LocalPosition = Any(40), LocalRotation = Rotations.Euler(Any(360)) }).Attach(Shape(i % 3));
        World.Step(.02f);
        int met = 0;
        for (int i = 0; i < 20_000; i++)
        {
            Vector3 from = Any(60), way = Vector3.Normalize(Any(1));
            if (!World.Physics.RayCast(from, way, 60, uint.MaxValue, out var hit)) continue;
            met++;
            Assert.Contains(hit.Collider, World.Physics.Near(hit.Point, .01f));
            Assert.True(Vector3.Dot(hit.Normal, way) < 1e-3f);
            Assert.DoesNotContain(hit.Collider, World.Physics.Near(from + way * Math.Max(0, hit.Distance - .05f), .001f));
        }
        Assert.InRange(met, 500, 18_000);
    }

    [Fact]
    public void Rays_hit_meshes_from_both_sides()
    {
        Vector3[] corners = [new(-5, 0, -5), new(5, 0, -5), new(0, 0, 8)];
        World.Add("ground").Attach(new MeshCollider(new CollisionMesh(corners, [0, 1, 2])));
        foreach (int side in new[] { -1, 1 })
        {
            Assert.True(World.Physics.RayCast(new(0, 3 * side, 0), new(0, -side, 0), 10, uint.MaxValue, out var hit));
            Assert.Equal(3, hit.Distance, 3);
            Assert.Equal(side, hit.Normal.Y, 3);
        }
    }
}
