using System.Numerics;
using Engine;
using Engine.Physics;

namespace Tests;

/// <summary>Rigid bodies and their collisions.</summary>
public sealed class PhysicsTests : GameTest
{
    SceneObject Add(string name, Vector3 at, params Component[] parts)
    {
        var thing = new SceneObject(name) { LocalPosition = at };
        foreach (var part in parts) thing.Attach(part);
        return World.Add(thing);
    }

    SceneObject Floor() => Add("floor", new(0, -1, 0), new BoxCollider(new(400, 2, 400)) { Static = true });

    SceneObject Ball(Vector3 at) => Add("ball", at, new SphereCollider(.4f), new RigidBody());

    [Theory]
    [InlineData(20), InlineData(200), InlineData(400)]
    public void Fast_bodies_do_not_tunnel_through_thin_walls(float speed)
    {
        Floor();
        Add("wall", new(0, 10, 20), new BoxCollider(new(60, 20, .1f)) { Static = true });
        var ball = Add("ball", new(0, 4, 0), new SphereCollider(.2f), new RigidBody { Mass = .15f });
        ball.Find<RigidBody>()!.Velocity = new(0, 0, speed);
        World.Run(2);
        Assert.InRange(ball.Position.Z, -400, 20);
        Assert.InRange(ball.Position.Y, .1f, 5);
    }

    [Theory]
    [InlineData("the floor is destroyed"), InlineData("its layer changes"), InlineData("layers no longer touch")]
    [InlineData("its collider is switched off")]
    public void Resting_bodies_fall_when(string what)
    {
        var floor = Floor();
        var ball = Ball(new(0, .5f, 0));
        World.Run(4);                                             // falls asleep
        Assert.InRange(ball.Position.Y, .35f, .45f);
        World.Physics.SetLayerCollision(0, 5, false);
        if (what == "the floor is destroyed") floor.Destroy();
        else if (what == "its layer changes") ball.Layer = 5;
        else if (what == "layers no longer touch") World.Physics.SetLayerCollision(0, 0, false);
        else ball.Find<Collider>()!.Enabled = false;
        World.Run(1);
        Assert.InRange(ball.Position.Y, -20, -3);
    }

    [Fact]
    public void Moving_colliders_push_loose_bodies()
    {
        Floor();
        var crate = Add("crate", new(0, .5f, 3), new BoxCollider(new(1, 1, 1)), new RigidBody());
        var pusher = Add("door", default, new BoxCollider(new(3, 5, .4f)));
        for (int i = 0; i < 120; i++)
        {
            World.Step(1 / 60f);
            pusher.Position += new Vector3(0, 0, .1f);
        }
        Assert.True(crate.Position.Z > pusher.Position.Z + .2f, $"crate at {crate.Position}, pusher at {pusher.Position}");
        Assert.InRange(crate.Position.Y, .4f, 1.5f);
    }

    [Fact]
    public void Physics_is_deterministic_across_threads()
    {
        static string Play()
        {
            var world = new World();
            using var visit = world.Enter();
            var random = new Random(3);
            world.Add("floor").Attach(new BoxCollider(new(40, 2, 40)) { Static = true });
            for (int i = 0; i < 40; i++)
            {
                var thing = new SceneObject("crate") { LocalPosition = new(random.NextSingle() * 6, 3 + i, random.NextSingle() * 6) };
                thing.Attach(new BoxCollider(new(1, 1, 1)));
                thing.Attach(new RigidBody());
                world.Add(thing);
            }
            world.Run(4);
            return string.Join(" ", world.Physics.Near(default, 100).Select(c => c.Object.Position));
        }
        string[] ends = new string[6];
        Parallel.For(0, ends.Length, i => ends[i] = Play());
        Assert.Single(ends.Distinct());
    }
}

static class PhysicsHelp
{
    public static List<Collider> Near(this PhysicsScene physics, Vector3 centre, float radius)
    {
        var found = new List<Collider>();
        physics.Overlap(centre, radius, uint.MaxValue, found);
        return found;
    }
}
