using System.Numerics;
using Engine;

namespace Tests;

public sealed class ObjectTests : GameTest
{
    sealed class Recorder(string name, List<string> log) : Component
    {
        protected override void OnCreated() => log.Add(name + " created");
        protected override void OnEnabled() => log.Add(name + " enabled");
        protected override void OnStarted() => log.Add(name + " started");
        protected override void OnPhysicsStep() => log.Add(name + " step");
        protected override void OnFrame() => log.Add(name + " frame");
        protected override void OnLateFrame() => log.Add(name + " late");
        protected override void OnDisabled() => log.Add(name + " disabled");
        protected override void OnDestroyed() => log.Add(name + " destroyed");
    }

    [Fact]
    public void Callbacks_run_in_a_fixed_order()
    {
        var log = new List<string>();
        var root = new SceneObject("root");
        root.Attach(new Recorder("a", log));
        root.Add("child").Attach(new Recorder("b", log));
        World.Add(root);
        World.Step(0.02f);
        root.Destroy();
        World.Step(0.02f);
        Assert.Equal("a created,b created,a enabled,b enabled,a started,b started,a step,b step,a frame,b frame,a late,b late,"
            + "a step,b step,a frame,b frame,a late,b late,a disabled,a destroyed,b disabled,b destroyed", string.Join(",", log));
    }

    [Fact]
    public void Components_that_are_enabled_again_run_in_their_old_order()
    {
        var log = new List<string>();
        var root = World.Add("root");
        Component[] parts = [.. "abc".Select(name => root.Attach(new Recorder($"{name}", log)))];
        World.Step(0.02f);
        foreach (var part in parts[..2]) part.Enabled = false;
        World.Step(0.02f);
        foreach (var part in parts[..2].Reverse()) part.Enabled = true;
        log.Clear();
        World.Step(0.02f);
        Assert.Equal("a step,b step,c step,a frame,b frame,c frame,a late,b late,c late", string.Join(",", log));
    }

    [Fact]
    public void Inactive_objects_are_created_on_activation()
    {
        var log = new List<string>();
        var thing = new SceneObject { Active = false };
        thing.Attach(new Recorder("a", log));
        World.Add(thing);
        World.Step(0.02f);
        Assert.Empty(log);
        thing.Active = true;
        Assert.Equal(["a created", "a enabled"], log);
    }

    sealed class Maker(Action? make, bool inPhysics) : Component
    {
        protected override void OnPhysicsStep() { if (inPhysics) Make(); }
        protected override void OnFrame() { if (!inPhysics) Make(); }

        void Make()
        {
            make?.Invoke();
            make = null;
        }
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void Objects_start_before_their_first_step(bool inPhysics)
    {
        var log = new List<string>();
        World.Add("maker").Attach(new Maker(() => World.Add("made").Attach(new Recorder("a", log)), inPhysics));
        World.Step(0.04f);
        World.Step(0.02f);
        Assert.Equal(["a created", "a enabled", "a started", "a step", "a frame", "a late"], log);
    }

    sealed class Leaver(SceneObject saved) : Component
    {
        protected override void OnDestroyed()
        {
            saved.SetParent(null);
            Object.Parent!.Add("late");
        }
    }

    [Fact]
    public void OnDestroyed_may_change_the_tree()
    {
        var dying = new SceneObject("dying");
        var saved = dying.Add("saved");
        dying.Add("other");
        dying.Add("inner").Attach(new Leaver(saved));
        dying.Add("last");
        World.Add(dying).Destroy();
        World.Step(0.02f);
        Assert.Equal(0, World.CountObjects());
        Assert.False(saved.Exists());
    }

    [Theory]
    [InlineData("its object"), InlineData("itself")]
    public void OnDestroyed_runs_once_when_the_parent_is_destroyed_too(string first)
    {
        var log = new List<string>();
        var root = World.Add("root");
        var part = root.Add("child").Attach(new Recorder("a", log));
        if (first == "itself") part.Remove(); else part.Object.Destroy();
        root.Destroy();
        World.Step(0.02f);
        Assert.Equal(["a disabled", "a destroyed"], log[^2..]);
        Assert.Single(log, "a destroyed");
    }

    [Fact]
    public void Changing_the_parent_can_keep_the_world_pose()
    {
        var parent = World.Add(new SceneObject { LocalPosition = new(3, 4, 5), LocalRotation = Rotations.Euler(10, 80),
            LocalScale = new(2) });
        var thing = World.Add(new SceneObject { LocalPosition = new(1, 2, 3), LocalRotation = Rotations.Yaw(30) });
        thing.SetParent(parent, keepWorldPose: true);
        Assert.True(Vector3.Distance(new(1, 2, 3), thing.Position) < 1e-4f);
        Assert.True(MathF.Abs(Quaternion.Dot(Rotations.Yaw(30), thing.Rotation)) > 0.9999f);
        Assert.True(Vector3.Distance(Vector3.One, thing.Scale) < 1e-4f);
    }

    [Theory]
    [InlineData(0, 0), InlineData(-35, 120), InlineData(60, -170)]
    public void Angles_round_trip(float pitch, float yaw)
    {
        var angles = Rotations.Angles(Rotations.Euler(pitch, yaw));
        Assert.Equal(pitch, angles.X, 2);
        Assert.Equal(yaw, angles.Y, 2);
        var towards = Rotations.Angles(Rotations.Towards(Vector3.Transform(Vector3.UnitZ, Rotations.Euler(pitch, yaw))));
        Assert.Equal(pitch, towards.X, 2);
        Assert.Equal(yaw, towards.Y, 2);
    }
}
