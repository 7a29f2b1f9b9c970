/*
 * Checks how a BodyAnimator and a HumanoidPose animate a body together. Tests get both from Body,
 * which attaches them to one object in the test's world. They then play motions or move the object
 * by hand, step the world in small frames, and measure the motion, the bones or the bob. Several
 * skip the first frames, in which the body is still changing from standing to the movement under
 * test.
 */
using System.Numerics;
using Engine;
using Engine.Animation;

namespace Tests;

public sealed class AnimationTests : GameTest
{
    (BodyAnimator Animator, HumanoidPose Pose) Body()
    {
        // The animator comes first because the pose is built on it.
        var body = new SceneObject("body");
        var animator = body.Attach(new BodyAnimator());
        var pose = body.Attach(new HumanoidPose(animator));
        World.Add(body);
        return (animator, pose);
    }

    /// <summary>
    /// Twelve seconds at .12 seconds a shot make 100 shots, give or take one. At 60 frames a second
    /// a shot lasts 7.2 frames. If each began afresh at the next frame it would take 8, and 720
    /// frames would hold just 90 shots, so the animator has to carry the remainder over.
    /// </summary>
    [Theory]
    [InlineData(25), InlineData(60), InlineData(240)]
    public void The_fire_rate_is_independent_of_the_frame_rate(int frames)
    {
        var (animator, _) = Body();
        int shots = 0;
        for (int i = 0; i < 12 * frames; i++)
        {
            World.Step(1f / frames);
            using var visit = World.Enter();
            if (animator.Motion == Motion.Fire) continue;
            animator.Play(Motion.Fire, .12f);
            shots++;
        }
        Assert.InRange(shots, 99, 101);
    }

    /// <summary>
    /// The motion of one second is still there after .9 seconds and gone after 1.04. With a speed
    /// of 0, five seconds pass without ending it.
    /// </summary>
    [Fact]
    public void Hands_are_ready_after_a_motion_and_paused_ones_keep_it()
    {
        var (animator, _) = Body();
        animator.Play(Motion.Reload, seconds: 1);
        World.Run(.9f);
        Assert.Equal(Motion.Reload, animator.Motion);
        World.Run(.14f);
        Assert.Equal(Motion.Ready, animator.Motion);
        animator.Play(Motion.Reload, seconds: 1);
        animator.Speed = 0;
        World.Run(5);
        Assert.Equal(Motion.Reload, animator.Motion);
    }

    [Theory]
    [InlineData(1.5f, 0), InlineData(4, 0), InlineData(8, 0), InlineData(6, 60), InlineData(6, 90), InlineData(6, 180), InlineData(7, -135)]
    [InlineData(6, 0, 90)]                                        // while the player looks around
    public void Feet_do_not_slide(float speed, float degrees, float turnSpeed = 0)
    {
        var (_, pose) = Body();
        // Direction relative to the body. The loop turns it by the body's rotation, so a turning
        // body walks in a curve.
        var way = Rotations.Yaw(degrees).Forward() * speed;
        float slid = 0, walked = 0;
        var feet = new Vector3[2];
        for (int i = 0; i < 600; i++)
        {
            pose.Object.Rotation = Rotations.Yaw(turnSpeed * i * .01f);
            pose.Object.Position += Vector3.Transform(way, pose.Object.Rotation) * .01f;
            World.Step(.01f);
            for (int side = 0; side < 2; side++)
            {
                var foot = pose.PositionOf(side == 0 ? Bone.LeftFoot : Bone.RightFoot);
                var moved = (foot - feet[side]) with { Y = 0 };
                // Remembered before the check below, even in the air. Otherwise the first frame on
                // the ground would count the whole swing as sliding.
                feet[side] = foot;
                if (i < 200 || foot.Y > .19f) continue;           // in the air
                // Over the same frames, slid adds how far a grounded foot moved and walked how far
                // the body did. A foot that is simply dragged along gives equal sums, and the test
                // allows 12 percent. At speed 6 the body moves .06 a frame, so a foot may slide
                // .0072 on average.
                slid += moved.Length();
                walked += speed * .01f;
            }
        }
        // Each grounded foot adds speed * .01 a frame, so this asks for more than about 100 such
        // frames out of 800.
        Assert.True(walked > speed, "no foot was ever on the ground");
        Assert.True(slid < walked * .12f, $"feet slid {slid:0.00} of {walked:0.00}");
    }

    /// <summary>
    /// Adding the body's own step to the old knee position leaves the movement of the leg alone,
    /// which may be at most .25 in the first three frames. The body stands for a second before each
    /// walk, and walks last from 15 to 34 frames.
    /// </summary>
    [Fact]
    public void Legs_do_not_leap_into_the_first_step()
    {
        var (_, pose) = Body();
        for (int walk = 0; walk < 20; walk++)                     // each ends in another phase of a stride
        {
            World.Run(1);
            for (int i = 0; i < 15 + walk; i++)
            {
                var knee = pose.PositionOf(Bone.RightShin);
                var step = Vector3.UnitZ * 7 / 60;
                pose.Object.Position += step;
                World.Step(1 / 60f);
                if (i < 3) Assert.InRange(Vector3.Distance(knee + step, pose.PositionOf(Bone.RightShin)), 0, .25f);
            }
        }
    }

    /// <summary>Players see this movement in their gun all the time.</summary>
    [Theory]
    [InlineData(7, false, 5), InlineData(2.6f, true, 1)]
    public void What_players_carry_moves_calmly_while_they_run_or_crouch(float speed, bool isCrouching, float max)
    {
        var (animator, pose) = Body();
        animator.IsCrouching = isCrouching;
        float moved = 0;
        // Sums rises and falls alike, so going up by .1 and back counts as .2. The 200 frames
        // measured last two seconds, hence the division by 2 below.
        for (int i = 0; i < 300; i++)
        {
            float height = pose.Bob.Y;
            pose.Object.Position += Vector3.UnitX * speed * .01f;
            World.Step(.01f);
            if (i >= 100) moved += MathF.Abs(pose.Bob.Y - height);
        }
        Assert.InRange(moved / 2, 0, max);                        // per second
    }

    /// <summary>
    /// The direction flips every 70 frames, at 7 units a second either way. No frames are skipped,
    /// so the start from standing has to be smooth as well.
    /// </summary>
    [Fact]
    public void What_players_carry_does_not_leap_when_they_change_direction()
    {
        var (_, pose) = Body();
        for (int i = 0; i < 600; i++)
        {
            var before = pose.Bob;
            pose.Object.Position += Vector3.UnitX * (i / 70 % 2 == 0 ? .07f : -.07f);
            World.Step(.01f);
            Assert.InRange(Vector2.Distance(pose.Bob, before), 0, .15f);
        }
    }

    [Theory]
    [InlineData(0, 0), InlineData(1.3f, 0), InlineData(2.6f, 0), InlineData(2.6f, 45), InlineData(2.6f, 90), InlineData(2.6f, 135)]
    [InlineData(2.6f, 180), InlineData(2.6f, -135), InlineData(2.6f, -90), InlineData(2.6f, -45)]
    public void Crouching_knees_and_toes_stay_above_the_ground_and_out_of_the_chest(float speed, float degrees)
    {
        var (animator, pose) = Body();
        animator.IsCrouching = true;
        var way = Rotations.Yaw(degrees).Forward() * speed;
        for (int i = 0; i < 400; i++)
        {
            pose.Object.Position += way * .01f;
            World.Step(.01f);
            if (i < 100) continue;                                // until the body is down
            foreach (var shin in (ReadOnlySpan<Bone>)[Bone.LeftShin, Bone.RightShin])
            {
                Assert.InRange(pose.PositionOf(shin).Y, .15f, 1);
                Assert.InRange(Vector3.Distance(pose.PositionOf(shin), pose.PositionOf(Bone.Chest)), .5f, 3);
                // Relies on the foot following its shin in Bone. The offset is in the foot's own
                // space, .17 down and .33 ahead, so it has to be turned by the foot's rotation.
                // Toes may dip .06 below the ground.
                var toes = pose.PositionOf(shin + 1) + Vector3.Transform(new(0, -.17f, .33f), pose.RotationOf(shin + 1));
                Assert.InRange(toes.Y, -.06f, 1);
            }
        }
    }

    /// <summary>On slow machines, a landing or a hit once made players invisible until they left the match.</summary>
    [Fact]
    public void Bodies_stay_in_place_at_a_low_frame_rate()
    {
        // Eight frames a second. A flinch or landing that overshoots more with each long step
        // would carry the head away during the 60 seconds that follow. The head is compared with
        // its place before both.
        var (animator, pose) = Body();
        World.Step(.125f);
        var head = pose.PositionOf(Bone.Head);
        pose.Flinch(Vector3.UnitX, 1);
        animator.IsInAir = true;
        World.Step(.125f);
        animator.IsInAir = false;                                 // lands
        for (int i = 0; i < 60 * 8; i++) World.Step(.125f);
        Assert.InRange(Vector3.Distance(head, pose.PositionOf(Bone.Head)), 0, .1f);
    }

    [Fact]
    public void Animating_does_not_allocate()
    {
        var (animator, pose) = Body();
        // The frames mix walking, jumps of 20 frames out of 50, and shots that end before the next
        // begins, so that none of these may allocate.
        void Animate()
        {
            for (int i = 0; i < 200; i++) Frame(i);
        }
        void Frame(int i)
        {
            pose.Object.Position += new Vector3(.1f, 0, .05f);
            animator.IsInAir = i % 50 < 20;
            if (i % 10 == 0) animator.Play(Motion.Fire, .08f);
            World.Step(.02f);
        }
        Assert.Equal(0, Allocations.Of(Animate));
    }

    /// <summary>
    /// The item is out of reach, yet both palms must land on its grips within .001. The arrays are
    /// indexed by bone, and the hand is expected two places after its arm. The item isn't rotated,
    /// so a grip's position can simply be added to the item's.
    /// </summary>
    [Fact]
    public void Shoulders_that_are_hidden_let_hands_reach_any_grip()
    {
        var (_, pose) = Body();
        var (positions, rotations) = (new Vector3[Humanoid.BoneCount], new Quaternion[Humanoid.BoneCount]);
        var item = new Pose(new(0, 0, 3), Quaternion.Identity);   // three times as far as an arm is long
        pose.Hands.PlaceHands(positions, rotations, item, Quaternion.Identity, -Vector3.UnitY, -Vector3.UnitY, reach: .9f);
        foreach (var (arm, grip) in new[] { (Bone.LeftArm, pose.Hands.Pose.Left), (Bone.RightArm, pose.Hands.Pose.Right) })
        {
            var palm = positions[(int)arm + 2] + Vector3.Transform(Humanoid.Palm(arm), rotations[(int)arm + 2]);
            Assert.InRange(Vector3.Distance(palm, item.Position + grip.Position), 0, .001f);
        }
    }
}
