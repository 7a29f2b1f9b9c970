using System.Numerics;
using Engine;
using Engine.Physics;

namespace Tests;

public sealed class PhysicsTests : GameTest
{
    SceneObject Add(string name, Vector3 at, params Component[] parts)
    {
        var thing = new SceneObject(name) { LocalPosition = at };
        foreach (var part in parts) thing.Attach(part);
        return World.Add(thing);
    }

    [Theory]
    [InlineData(20), InlineData(200), InlineData(400)]
    public void A_thrown_thing_does_not_pass_a_thin_wall(float speed)
    {
        Add("floor", new(0, -1, 0), new BoxCollider(new(400, 2, 400)) { Static = true });
        Add("wall", new(0, 10, 20), new BoxCollider(new(60, 20, .1f)) { Static = true });
        var ball = Add("ball", new(0, 4, 0), new SphereCollider(.2f), new RigidBody { Mass = .15f });
        ball.Find<RigidBody>()!.Velocity = new(0, 0, speed);
        World.Run(2);
        Assert.InRange(ball.Position.Z, -400, 20);
        Assert.InRange(ball.Position.Y, .1f, 5);
    }

    sealed class Ear : Component, ITriggerListener, IContactListener
    {
        public string Heard = "";
        public void TriggerEntered(Collider volume, Collider other) => Heard += "in ";
        public void TriggerLeft(Collider volume, Collider other) => Heard += "out ";
        public void ContactBegan(Collider other, Vector3 point, Vector3 normal) => Heard += other.Object.Name + (normal.Y > .9f ? " up " : " ");
    }

    [Theory]
    [InlineData("walks away"), InlineData("is switched off"), InlineData("is destroyed"), InlineData("the volume is switched off")]
    public void Who_is_in_a_volume_also_leaves_it(string how)
    {
        var ear = new Ear();
        var volume = Add("volume", default, new BoxCollider(new(4, 4, 4)) { IsTrigger = true }, ear);
        var walker = Add("walker", new(0, -1, 0), new CharacterMover());
        World.Run(.1f);
        Assert.Equal("in ", ear.Heard);
        if (how == "walks away") walker.Find<CharacterMover>()!.Teleport(new(30, 0, 0));
        else if (how == "is switched off") walker.Active = false;
        else if (how == "is destroyed") walker.Destroy();
        else volume.Active = false;
        World.Run(.1f);
        Assert.Equal("in out ", ear.Heard);
    }

    [Fact]
    public void What_falls_hears_what_it_lands_on()
    {
        Add("floor", new(0, -1, 0), new BoxCollider(new(40, 2, 40)) { Static = true });
        var ear = new Ear();
        Add("ball", new(0, 1, 0), new SphereCollider(.3f), new RigidBody(), ear);
        World.Run(1);
        Assert.StartsWith("floor up ", ear.Heard);
    }

    [Fact]
    public void A_ray_finds_the_nearest_part_and_passes_its_own_body_and_other_layers()
    {
        Add("wall", new(0, 0, 20), new BoxCollider(new(10, 10, 1)) { Static = true });
        var shooter = Add("shooter", default);
        shooter.Add(new SceneObject("own arm") { LocalPosition = new(0, 0, 1) }).Attach(new SphereCollider(.3f) { OnlyHits = true });
        var target = Add("target", new(0, 0, 10));
        target.Add(new SceneObject("head") { LocalPosition = new(0, .2f, 0), LocalRotation = Turn.Euler(0, 0, 90), Layer = 3 })
            .Attach(new CapsuleCollider(.4f, 2) { OnlyHits = true });
        World.Step(.02f);
        Assert.True(World.Physics.Ray(default, Vector3.UnitZ, 50, uint.MaxValue, out var hit, shooter));
        Assert.Equal("head", hit.Object.Name);
        Assert.Equal(10 - MathF.Sqrt(.16f - .04f), hit.Distance, 3);
        Assert.True(World.Physics.Ray(default, Vector3.UnitZ, 50, ~Layers.Mask(3), out hit, shooter));
        Assert.Equal("wall", hit.Object.Name);
        var all = new List<RayHit>();
        World.Physics.RayAll(default, Vector3.UnitZ, 50, uint.MaxValue, all);
        Assert.Equal(["own arm", "head", "wall"], all.Select(h => h.Object.Name));
        var near = new List<Collider>();
        World.Physics.Overlap(new(0, 0, 11), 1, uint.MaxValue, near);
        Assert.Equal("head", Assert.Single(near).Object.Name);
    }
}
