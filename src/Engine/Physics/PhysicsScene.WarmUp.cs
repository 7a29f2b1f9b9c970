using System.Numerics;
using Engine.Animation;
using Engine.Drawing;

namespace Engine.Physics;

/// <summary>Precompiles the solver's code, which would otherwise slow down the first physics steps.</summary>
public sealed partial class PhysicsScene
{
    static readonly Lazy<Task> warmUp = new(static () => Task.Run(SimulateSample));

    /// <summary>Compiles the solver's code in the background. Runs once per process.</summary>
    public static Task WarmUp() => warmUp.Value;

    /// <summary>Runs a small scene that covers everything a match needs.</summary>
    static void SimulateSample()
    {
        var world = new World();
        using var visit = world.Enter();
        world.Add(new SceneObject("floor") { LocalPosition = new(0, -1, 0) }).Attach(new BoxCollider(new(40, 2, 40)) { Static = true });
        world.Add(new SceneObject("wall") { LocalPosition = new(0, 4, 4) }).Attach(new BoxCollider(new(40, 8, 1)) { Static = true });
        world.Add(new SceneObject("volume")).Attach(new SphereCollider(3) { IsTrigger = true });
        var drawn = new MeshBuilder();
        drawn.Box(new(0, 9, 9), Vector3.One, 0);
        world.Add("scenery").Attach(new DrawnCollider(drawn.Build()));
        var character = world.Add("walker").Attach(new CharacterController());
        var body = new SceneObject("body") { LocalPosition = new(3, 0, 0) };
        var ragdoll = body.Attach(new Ragdoll(HumanoidRagdoll.Plan));
        world.Add(body);
        for (int i = 0; i < 12; i++)
        {
            var obj = new SceneObject("thing") { LocalPosition = new(i * 2 - 12, 1 + i % 3, 0) };
            Collider[] shapes = [new BoxCollider(Vector3.One), new SphereCollider(.5f), new CapsuleCollider(.3f, 1)];
            obj.Attach(shapes[i % 3]);
            var loose = obj.Attach(new RigidBody());
            world.Add(obj);
            loose.Velocity = new(0, 0, i * 5);
        }
        ragdoll.StartSimulation([.. Enumerable.Range(0, Humanoid.BoneCount).Select(b => Humanoid.RestPosition((Bone)b) + body.Position)],
            [.. Enumerable.Repeat(Quaternion.Identity, Humanoid.BoneCount)], new(0, 0, 12));
        for (int i = 0; i < 120; i++)
        {
            world.Step(World.PhysicsStep);
            character.Move(new(.01f, -.05f, .2f));
            world.Physics.RayCast(new(0, 3, -10), Vector3.UnitZ, 40, uint.MaxValue, out _);
        }
    }
}
