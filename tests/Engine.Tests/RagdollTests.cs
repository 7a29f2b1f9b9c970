/*
 * Drops ragdolls in a simulated world and checks where their bones end up. Each test builds a body
 * from an animator, a humanoid pose and a ragdoll, hands the bone positions and rotations of the
 * pose to StartSimulation, and then advances the world. The bones come back through Read, which a
 * test either calls with the shared arrays or installs as the override of the pose.
 */
using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Physics;

namespace Tests;

public sealed class RagdollTests : GameTest
{
    readonly Vector3[] places = new Vector3[Humanoid.BoneCount];
    readonly Quaternion[] turns = new Quaternion[Humanoid.BoneCount];

    [Theory]
    [InlineData(0, 0, 0), InlineData(8, 0, 0), InlineData(0, 0, 900), InlineData(0, 600, 300)]
    public void Ragdolls_stay_in_one_piece_and_can_be_reset(float speed, float up, float push)
    {
        World.Add(new SceneObject("floor") { LocalPosition = new(0, -1, 0) }).Attach(new BoxCollider(new(200, 2, 200)) { Static = true });
        World.Add(new SceneObject("wall") { LocalPosition = new(0, 5, 3) }).Attach(new BoxCollider(new(60, 10, .2f)) { Static = true });
        var body = new SceneObject("body");
        var pose = body.Attach(new HumanoidPose(body.Attach(new BodyAnimator())));
        var doll = body.Attach(new Ragdoll(HumanoidRagdoll.Plan));
        World.Add(body);
        World.Step(.02f);
        for (int b = 0; b < Humanoid.BoneCount; b++) (places[b], turns[b]) = (pose.PositionOf((Bone)b), pose.RotationOf((Bone)b));

        doll.StartSimulation(places, turns, new(speed, 0, 0));
        doll.Push(new(0, up, push));
        doll.Read(places, turns);
        Assert.InRange(Vector3.Distance(places[(int)Bone.Head], pose.PositionOf(Bone.Head)), 0, .01f);  // starts in the pose of the body
        for (int i = 0; i < 400; i++)
        {
            World.Step(.02f);
            doll.Read(places, turns);
            // The loop ends before Bone.Weapon, so the weapon isn't checked. The limit of 3.1 is
            // the back of the wall: its centre at 3 plus half its thickness of .2.
            for (var bone = Bone.Hips; bone < Bone.Weapon; bone++)
                Assert.True(places[(int)bone] is { Y: > -.1f, Z: < 3.1f }, $"{bone} at {places[(int)bone]} after {i} steps");
        }
        Assert.InRange(places[(int)Bone.Head].Y, 0, 1.2f);
        Assert.InRange(places[(int)Bone.Hips].Y, 0, 1);
        // 400 steps of .02 s give the doll 8 s to settle. The comparison after another second is
        // exact, so the slightest drift fails.
        var lies = places[(int)Bone.Head];
        World.Run(1);
        doll.Read(places, turns);
        Assert.Equal(lies, places[(int)Bone.Head]);               // asleep
        doll.StopSimulation();
        Assert.DoesNotContain(World.Physics.Near(lies, 1), c => c.Object.Name == "limb");
    }

    [Fact]
    public void Legs_of_fallen_bodies_lie_beside_each_other()
    {
        World.Add(new SceneObject("floor") { LocalPosition = new(0, -1, 0) }).Attach(new BoxCollider(new(200, 2, 200)) { Static = true });
        Ragdoll[] dolls = [.. Enumerable.Range(0, 12).Select(i =>
        {
            var body = new SceneObject("body") { LocalPosition = new(i * 12 - 66, 0, 0) };
            var pose = body.Attach(new HumanoidPose(body.Attach(new BodyAnimator())));
            var doll = body.Attach(new Ragdoll(HumanoidRagdoll.Plan));
            World.Add(body);
            doll.StartSimulation(pose.BonePositions, pose.BoneRotations, default);
            // Twelve yaws in steps of 30 degrees cover the full circle. The bodies stand 12 apart,
            // from x = -66 to 66, which leaves each one room to fall alone.
            doll.Push(Rotations.Yaw(i * 30).Forward() * 60);
            return doll;
        })];
        World.Run(4);
        foreach (var doll in dolls)
        {
            doll.Read(places, turns);
            Assert.InRange(Vector3.Distance(Middle(Bone.LeftShin), Middle(Bone.RightShin)), .5f, 3);
        }

        // Relies on the order of Bone: the entry after a shin is taken as the other end of it.
        Vector3 Middle(Bone shin) => (places[(int)shin] + places[(int)shin + 1]) / 2;
    }

    /// <summary>At most frame rates, some frames have no physics step. A falling body that is drawn without interpolation shakes.</summary>
    [Theory]
    [InlineData(60), InlineData(144)]
    public void Ragdolls_fall_smoothly_at_any_frame_rate(int framesPerSecond)
    {
        var body = new SceneObject("body");
        var pose = body.Attach(new HumanoidPose(body.Attach(new BodyAnimator())));
        var doll = body.Attach(new Ragdoll(HumanoidRagdoll.Plan));
        World.Add(body);
        doll.StartSimulation(pose.BonePositions, pose.BoneRotations, new(0, 0, 10));
        pose.PoseOverride = doll.Read;
        World.Run(.1f);
        float last = pose.PositionOf(Bone.Hips).Z;
        for (int i = 0; i < framesPerSecond; i++)
        {
            World.Step(1f / framesPerSecond);
            // The distance of one frame as a speed, which stays near the initial 10 because no
            // floor stops the body. Without interpolation, at 144 frames per second, a frame
            // without a physics step would give 0 and one with a step of .02 s would give .2 * 144
            // = 28.8.
            float moved = (pose.PositionOf(Bone.Hips).Z - last) * framesPerSecond;
            last += moved / framesPerSecond;
            Assert.InRange(moved, 5, 15);
        }
    }
}
