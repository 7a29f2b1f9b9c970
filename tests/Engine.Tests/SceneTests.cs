/*
 * Checks that used objects leave nothing behind: pooled ones come back reset, and an unloaded
 * scene can be garbage collected. PlayIn loads a scene, uses it in one of four ways that could
 * keep a reference to it, replaces it with an empty one and returns a weak reference, which the
 * test examines after forcing a collection.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Engine;
using Engine.Physics;

namespace Tests;

public sealed class SceneTests : GameTest
{
    /// <summary>
    /// Static, so it outlives the world of a test. A released object that kept its parent would
    /// keep the scene in memory as well.
    /// </summary>
    static readonly ObjectPool<Sparks> sparks = new(static () => new SceneObject("sparks").Attach(new Sparks()));

    sealed class Sparks : Component;

    sealed class Waiter : Component
    {
        protected override void OnEnabled() => After(600, static () => { });
    }

    static SceneTests()
    {
        Resources.Register<SceneFactory>("full", static () => static () => [new SceneObject("scene")]);
        Resources.Register<SceneFactory>("empty", static () => static () => []);
    }

    /// <summary>Common ways in which a scene could be kept in memory.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    WeakReference PlayIn(string what)
    {
        World.LoadScene("full");
        World.Step(World.PhysicsStep);
        // A strong reference. NoInlining keeps it in a stack frame of its own, which is gone by
        // the time the caller collects.
        var scene = World.Find("scene")!;
        if (what == "a pool")
        {
            var thing = sparks.Spawn(Pose.Zero).Object;
            thing.SetParent(scene);
            thing.Release();
        }
        else if (what == "a long wait") scene.Attach(new Waiter());
        else
        {
            var box = new SceneObject("box");
            box.Attach(new BoxCollider(new(2, 2, 2)));
            box.Attach(new RigidBody());
            scene.Add(box);
            World.Step(World.PhysicsStep);
            // The ray gets the scene as the object to ignore, so neither the arguments of a query
            // nor the colliders it finds may stay referenced by the physics.
            if (what == "a blast") World.Physics.Overlap(default, 5, uint.MaxValue, []);
            else World.Physics.RayCast(new(0, 9, 0), -Vector3.UnitY, 20, uint.MaxValue, out _, scene);
        }
        World.LoadScene("empty");
        World.Step(World.PhysicsStep);
        return new(scene);
    }

    [Fact]
    public void Pooled_objects_are_reset()
    {
        var parent = World.Add("parent");
        parent.LocalScale = new(4);
        var part = sparks.Spawn(new(new(1, 2, 3), Quaternion.Identity));
        part.Object.SetParent(parent, keepWorldPose: true);
        part.Object.Release();
        Assert.Same(part, sparks.Spawn(Pose.Zero));
        Assert.Null(part.Object.Parent);
        // The second spawn has to show no trace of the parent's scale of 4 or of the first
        // position.
        Assert.Equal((Vector3.Zero, Vector3.One, 2), (part.Object.Position, part.Object.Scale, part.Object.SpawnCount));
        part.Object.Release();
        // Destroyed while it waits in the pool, so the next spawn must not hand it out.
        part.Object.Destroy();
        Assert.NotSame(part, sparks.Spawn(Pose.Zero));
    }

    [Theory]
    [InlineData("a pool"), InlineData("a long wait"), InlineData("a ray"), InlineData("a blast")]
    public void Unloaded_scenes_are_garbage_collected(string what)
    {
        var scene = PlayIn(what);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        // Frees objects that the first collection kept because their finalizers still had to run.
        GC.Collect();
        Assert.False(scene.IsAlive, $"{what} still holds it");
    }
}
