/*
 * Checks the ray casts and proximity queries of the physics against shapes whose hits can be
 * worked out or cross-checked. Fixed scenes show which colliders count, at what distance and in
 * what order. A random scene with a fixed seed compares each hit with Near, which finds the
 * colliders around a point. The last test casts rays at a drawn mesh before and after it moves.
 */
using System.Numerics;
using Engine;
using Engine.Drawing;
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
        // The arm is a hitbox on the path of the ray at z = 1. It is passed only because its
        // parent, the shooter, is given as the object to ignore.
        shooter.Add(new SceneObject("own arm") { LocalPosition = new(0, 0, 1) }).Attach(new SphereCollider(.3f) { IsHitbox = true });
        var target = World.Add(new SceneObject("target") { LocalPosition = new(0, 0, 10) });
        target.Attach(new CharacterController());                      // movement colliders stop no shots
        target.Add(new SceneObject("head") { LocalPosition = new(0, .2f, 0), LocalRotation = Rotations.Euler(0, 0, 90), Layer = 3 })
            .Attach(new CapsuleCollider(.4f, 2) { IsHitbox = true });
        World.Step(.02f);
        Assert.True(World.Physics.RayCast(default, Vector3.UnitZ, 50, uint.MaxValue, out var hit, shooter));
        Assert.Equal("head", hit.Object.Name);
        // The capsule lies on its side with its axis .2 above the ray. With a radius of .4, the
        // ray enters it sqrt(.16 - .04) = .346 before the axis, at 9.654. That is also why a range
        // of 9 finds nothing below.
        Assert.Equal(10 - MathF.Sqrt(.16f - .04f), hit.Distance, 3);
        Assert.True(World.Physics.RayCast(default, Vector3.UnitZ, 50, ~Layers.Mask(3), out hit, shooter));
        Assert.Equal("wall", hit.Object.Name);
        Assert.False(World.Physics.RayCast(default, Vector3.UnitZ, 9, uint.MaxValue, out hit, shooter));
        Assert.Equal(RayHit.None, hit);
    }

    [Fact]
    public void Blasts_hit_a_shield_before_its_holder()
    {
        foreach (var (name, z) in new[] { ("body", 0f), ("shield", 1), ("far", 9) })
            World.Add(new SceneObject(name) { LocalPosition = new(0, 0, z) }).Attach(new SphereCollider(.4f) { IsHitbox = name == "body" });
        // Seen from z = 4, the surfaces are 2.6 (shield), 3.6 (body) and 4.6 (far) away, so the
        // radius of 4 leaves out the last. The body was added first; the order has to come from
        // the distance.
        Assert.Equal(["shield", "body"], World.Physics.Near(new(0, 0, 4), 4).Select(c => c.Object.Name));
    }

    /// <summary>Every hit is on the surface, its normal faces the shooter, and nothing of the shape is in front of it.</summary>
    [Theory]
    [InlineData(true), InlineData(false)]
    public void Rays_hit_shapes_from_every_direction(bool onlyHits)
    {
        var random = new Random(7);
        // Each coordinate lies within half of the size on either side of 0, so the boxes below
        // have edges of .5 to 4.5.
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
            // Goes back .05 from the hit, but not behind the start of the ray. If the collider
            // were already there, the ray should have met it earlier.
            Assert.DoesNotContain(hit.Collider, World.Physics.Near(from + way * Math.Max(0, hit.Distance - .05f), .001f));
        }
        // Rays that miss skip the checks above, so without a lower bound a cast that finds nothing
        // would pass.
        Assert.InRange(met, 500, 18_000);
    }

    [Fact]
    public void Rays_hit_a_drawn_shape_where_it_is_after_it_has_moved()
    {
        var m = new MeshBuilder();
        m.Soft().Box(new(0, 0, -3), new(2, 2, .2f), 0);                 // cloth in front of a plate
        m.Of(Surface.Metal).Box(default, new(2, 2, .2f), 0, bevel: 0);
        var door = World.Add(new SceneObject("door") { LocalPosition = new(0, 0, 9) });
        door.Attach(new DrawnCollider(m.Build()));
        Assert.True(World.Physics.RayCast(default, Vector3.UnitZ, 50, uint.MaxValue, out var hit));
        // The front of the plate is at 9 - .2 / 2 = 8.9. The soft box is 3 nearer, and the ray has
        // to go through it.
        Assert.Equal((door, 8.9f, -1f), (hit.Object, hit.Distance, hit.Normal.Z));
        (door.LocalPosition, door.LocalRotation) = (new(0, 5, 9), Rotations.Yaw(90));
        World.Step(.02f);
        Assert.False(World.Physics.Blocked(default, new(0, 0, 50), uint.MaxValue));
        Assert.True(World.Physics.RayCast(new(0, 5, 0), Vector3.UnitZ, 50, uint.MaxValue, out hit));
        // After the turn the plate shows its edge: its width of 2 lies along z, so it begins at 9
        // - 1 = 8.
        Assert.Equal(8, hit.Distance, 3);
    }
}
