/*
 * Fills an arena with eight fighters, loose boxes and triggers and times the steps of the world,
 * rays, path finding and the search for cover. Run builds the scene, keeps the fighters walking
 * for 40 simulated seconds and then hands them to Fall, which turns them into ragdolls. World and
 * random numbers are shared by all methods, so the order of the calls decides what each one draws.
 */
using System.Numerics;
using Engine;
using Engine.Animation;
using Engine.Physics;
using Game.Modes;
using Tests;

namespace Benchmarks;

/// <summary>Measures physics with eight running players in a real arena, including hitboxes, loose objects and triggers.</summary>
static class PhysicsBench
{
    static readonly World world = new();
    /// <summary>
    /// The fixed seed repeats the same scene in each run. One more draw anywhere changes all that
    /// follow.
    /// </summary>
    static readonly Random random = new(1);

    public static void Run()
    {
        using var visit = world.Enter();
        var plan = Resources.Load<ArenaPlan>("RuinKorrid")!;
        var made = new Timing("building the arena");
        made.Time(() => world.Add(plan.Scenery()));
        made.Print();
        var baked = new Timing("baking its navigation grid");
        // The grid has to be ready before random points, paths and cover are asked for below.
        baked.Time(() => world.Navigation.Bake(plan.Name, plan.HalfSize));
        baked.Print();

        PathFollower[] fighters = [.. plan.FreeSpawns.Take(8).Select(Fighter)];
        // The boxes start 4 above the ground point and fall during the first frames.
        for (int i = 0; i < 20; i++) AddLooseObject(world.Navigation.RandomPoint(random) + new Vector3(0, 4, 0));
        for (int i = 0; i < 40; i++)
            world.Add(new SceneObject("volume") { LocalPosition = world.Navigation.RandomPoint(random) })
                .Attach(new BoxCollider(new(5, 5, 5)) { IsTrigger = true });

        Timing frame = new("a frame of 1/60 s with everything"), plans = new("finding a path");
        Timing rays = new("100 rays"), covers = new("looking for cover");
        for (int i = 0; i < 60 * 40; i++)
        {
            // Drops the first 600 of 2400 frames, so start-up costs and falling boxes don't count.
            // The results cover the last 30 s.
            if (i == 60 * 10) foreach (var timing in (Timing[])[frame, plans, rays, covers]) timing.Clear();
            frame.Time(() => world.Step(1 / 60f));
            rays.Time(Shoot);
            // Sends at most one standing fighter on its way per frame. If all are walking, path
            // and cover are not timed, so these two have fewer samples than the others.
            var idle = fighters.FirstOrDefault(f => !f.Walking);
            if (idle is null) continue;
            plans.Time(() => idle.GoTo(world.Navigation.RandomPoint(random)));
            covers.Time(() => world.Navigation.FindCover(idle.Object.Position, fighters[0].Object.Position, 30, uint.MaxValue, out _));
        }
        foreach (var timing in (Timing[])[frame, plans, rays, covers]) timing.Print();
        Fall(fighters);
    }

    /// <summary>Worst case of a match: all players die at the same time.</summary>
    static void Fall(PathFollower[] fighters)
    {
        // Attached once and reused in all ten rounds.
        var dolls = fighters.Select(f => f.Object.Attach(new Ragdoll(HumanoidRagdoll.Plan))).ToArray();
        Timing falling = new("a frame in which eight bodies fall"), lying = new("a frame in which eight bodies lie");
        // A round is 60 measured frames of falling, 360 unmeasured ones to settle and 60 measured
        // ones of lying: 8 s, and 600 samples of each kind in the end.
        for (int round = 0; round < 10; round++)
        {
            foreach (var doll in dolls)
            {
                var pose = doll.Find<HumanoidPose>()!;
                // Starts from the current pose with a random level push. Next excludes its upper
                // bound, so each part is from -8 to 7.
                doll.StartSimulation(pose.BonePositions, pose.BoneRotations, new(random.Next(-8, 8), 0, random.Next(-8, 8)));
            }
            for (int i = 0; i < 60; i++) falling.Time(() => world.Step(1 / 60f));
            for (int i = 0; i < 60 * 6; i++) world.Step(1 / 60f);
            for (int i = 0; i < 60; i++) lying.Time(() => world.Step(1 / 60f));
            // Ends the simulation so that the next round can start it afresh from the pose.
            foreach (var doll in dolls) doll.StopSimulation();
        }
        falling.Print();
        lying.Print();
    }

    static PathFollower Fighter(Vector3 position)
    {
        var body = new SceneObject("fighter") { LocalPosition = position, Layer = 1 };
        body.Attach(new CharacterController());
        var pose = body.Attach(new HumanoidPose(body.Attach(new BodyAnimator())));
        // Gives each bone from Hips up to, but not including, Weapon its own hitbox.
        for (var bone = Bone.Hips; bone < Bone.Weapon; bone++)
            pose.AttachToBone(bone, new SceneObject("part") { Layer = 2 }).Attach(new CapsuleCollider(.2f, .8f) { IsHitbox = true });
        return world.Add(body).Attach(new PathFollower { Speed = 8 });
    }

    static void AddLooseObject(Vector3 position)
    {
        var thing = new SceneObject("loose") { LocalPosition = position };
        thing.Attach(new BoxCollider(new(.6f, .6f, .6f)));
        thing.Attach(new RigidBody());
        world.Add(thing);
    }

    static void Shoot()
    {
        for (int i = 0; i < 100; i++)
        {
            // All rays start at height 3 and run level, since the direction has no vertical part.
            var from = new Vector3(random.Next(-50, 50), 3, random.Next(-38, 38));
            var direction = Vector3.Normalize(new Vector3(random.NextSingle() - .5f, 0, random.NextSingle() - .499f));
            world.Physics.RayCast(from, direction, 100, uint.MaxValue, out _);
        }
    }
}
