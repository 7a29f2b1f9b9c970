/*
 * Moves character controllers through small worlds made of boxes and checks where they end up,
 * whether they stay on the ground and how evenly they move. Box adds fixed obstacles, Walker adds
 * the floor together with a character, and Go steps the world and then moves the character once
 * per frame, adding gravity while it is in the air. Distances in the assertions follow from the
 * faces of the boxes, so a change to a box's centre or size changes the expected range too.
 * Several tests repeat at different frame rates, as results should hardly depend on them.
 */
using System.Numerics;
using Engine;
using Engine.Physics;

namespace Tests;

/// <summary>Character movement in small worlds at several frame rates.</summary>
public sealed class MoverTests : GameTest
{
    const float Gravity = 20;

    /// <summary>
    /// Takes the full size and not half of it, so a face lies half a size from the centre. The
    /// pitch is in degrees, and a negative one raises the end towards positive z.
    /// </summary>
    void Box(Vector3 centre, Vector3 size, float pitch = 0) =>
        World.Add(new SceneObject("box") { LocalPosition = centre, LocalRotation = Rotations.Euler(pitch, 0) })
            .Attach(new BoxCollider(size) { Static = true });

    /// <summary>
    /// Also lays the floor, whose top is at y = 0, so a test needs just one call; further
    /// characters are added by hand.
    /// </summary>
    CharacterController Walker(Vector3 feet)
    {
        Box(new(0, -1, 0), new(200, 2, 200));
        return World.Add(new SceneObject("walker") { LocalPosition = feet, Layer = 1 }).Attach(new CharacterController());
    }

    /// <summary>Walks with constant input and gravity; returns the final position.</summary>
    Vector3 Go(CharacterController walker, Vector3 speed, float seconds, float rate = 60)
    {
        // The fall speed starts at 0 in each call. At 60 frames per second it grows by 20 / 60 =
        // .33 per frame in the air, and it returns to 0 on the ground.
        float fall = 0;
        for (int i = 0; i < seconds * rate; i++)
        {
            World.Step(1 / rate);
            fall = walker.Grounded ? 0 : fall - Gravity / rate;
            walker.Move((speed + new Vector3(0, fall, 0)) / rate);
        }
        return walker.Object.Position;
    }

    [Theory]
    [InlineData(25), InlineData(60), InlineData(240)]
    public void Characters_slide_along_walls(float rate)
    {
        // The near face is at z = 5.5, and the character stops .78 to .9 before it. Sideways it
        // should still cover nearly the full 3 * 2 = 6 units.
        Box(new(0, 3, 6), new(40, 6, 1));
        var end = Go(Walker(new(0, .1f, 0)), new(3, 0, 6), 2, rate);
        Assert.InRange(end.Z, 4.6f, 4.72f);
        Assert.InRange(end.X, 5.5f, 6.1f);
        Assert.InRange(end.Y, 0, .05f);
    }

    [Theory]
    [InlineData(.3f, true), InlineData(.75f, true), InlineData(.95f, false)]
    public void Characters_climb_low_steps_only(float height, bool climbs)
    {
        // The step reaches from z = 4 to 16. Whoever climbs it gets to about z = 12 in two
        // seconds; the others stop before 4.
        Box(new(0, height / 2, 10), new(40, height, 12));
        var end = Go(Walker(new(0, .1f, 0)), new(0, 0, 6), 2);
        Assert.Equal(climbs, end.Y > height - .05f);
        Assert.Equal(climbs, end.Z > 8);
    }

    [Theory]
    [InlineData(10), InlineData(40)]
    public void Characters_who_run_along_a_wall_climb_the_step_at_its_side(float angle)
    {
        // The wall's face is at x = 1 and the step starts at z = 4, so an end beyond 8 means that
        // the character got up while pressed against the wall.
        Box(new(2, 3, 0), new(2, 6, 60));
        Box(new(0, .15f, 10), new(40, .3f, 12));
        var end = Go(Walker(new(0, .1f, 0)), Vector3.Transform(new(0, 0, 8), Rotations.Yaw(angle)), 2);
        Assert.InRange(end.Z, 8, 16);
    }

    [Theory]
    [InlineData(20, true), InlineData(42, true), InlineData(55, false)]
    public void Characters_climb_gentle_slopes_only(float angle, bool climbs)
    {
        var along = new Vector3(0, MathF.Sin(angle * Rotations.Degree), MathF.Cos(angle * Rotations.Degree));
        var up = new Vector3(0, along.Z, -along.Y);
        // The centre lies half a length up the slope and half a thickness below its surface, so
        // the surface starts on the floor at z = 3 for each angle.
        Box(new Vector3(0, 0, 3) + along * 15 - up * .5f, new(20, 1, 30), -angle);
        var walker = Walker(new(0, .1f, 0));
        var end = Go(walker, new(0, 0, 6), 2);
        Assert.Equal(climbs, end.Y > 2);
        if (!climbs) return;
        Assert.True(walker.Grounded);
        end = Go(walker, new(0, 0, -6), 2.5f);                    // and down again without leaving the ground
        Assert.InRange(end.Y, 0, .05f);
    }

    [Fact]
    public void The_low_side_wall_of_a_ramp_does_not_stop_characters_who_run_down_diagonally()
    {
        const float pitch = 27;
        var above = Vector3.Transform(Vector3.UnitY, Rotations.Euler(-pitch, 0));
        Box(above * -.5f, new(6, 1, 40), -pitch);
        // The side wall rises only .3 above the ramp's surface: its centre is .05 above it and
        // half its height is .25.
        Box(new Vector3(3.2f, 0, 0) + above * .05f, new(.5f, .5f, 40), -pitch);
        var walker = Walker(new(1.9f, 5.2f, 10));
        Go(walker, default, .2f);
        var end = Go(walker, Vector3.Transform(new(0, 0, -10), Rotations.Yaw(-15)), .8f);
        // Without being stopped, the run covers 10 * .8 * cos 15° = 7.7 and ends near z = 2.3.
        Assert.InRange(end.Z, 1, 4);
    }

    [Fact]
    public void Characters_stay_grounded_on_stairs()
    {
        // Each block stands on the floor and is .5 higher than the one before, up to 5. Walking
        // down is checked frame by frame, since a short hop at an edge would not show in the final
        // position.
        for (int i = 0; i < 10; i++) Box(new(0, (i + 1) * .25f, 5 + i), new(8, (i + 1) * .5f, 1));
        var walker = Walker(new(0, .1f, 0));
        Assert.InRange(Go(walker, new(0, 0, 6), 2.3f).Y, 4.4f, 5.1f);
        for (int i = 0; i < 60; i++)
        {
            Go(walker, new(0, 0, -6), 1 / 60f);
            Assert.True(walker.Grounded);
        }
    }

    [Fact]
    public void Fast_falls_do_not_pass_through_thin_floors()
    {
        Box(new(0, 20, 0), new(20, .05f, 20));
        var walker = Walker(new(0, 60, 0));
        // This makes 2 units per frame, 40 times the thickness of the floor, so a check of the end
        // position alone would miss it.
        float speed = -120;
        for (int i = 0; i < 60; i++)
        {
            World.Step(1 / 60f);
            walker.Move(new(0, (walker.Grounded ? 0 : speed) / 60, 0));
        }
        Assert.InRange(walker.Object.Position.Y, 20, 20.1f);
    }

    [Theory]
    [InlineData(90), InlineData(60), InlineData(30), InlineData(15)]
    public void Characters_come_to_rest_in_corners(float angle)
    {
        foreach (int side in new[] { -1, 1 })
        {
            var turn = Rotations.Yaw(side * angle / 2);
            // Places each wall so that its inner face passes through the corner at z = 12. The .5
            // is half its thickness, and with its centre only 10 away from the corner the wall
            // reaches 2 beyond it, which leaves no gap.
            var middle = new Vector3(0, 3, 12) - Vector3.Transform(new(-side * .5f, 0, 10), turn);
            World.Add(new SceneObject("wall") { LocalPosition = middle, LocalRotation = turn })
                .Attach(new BoxCollider(new(1, 6, 24)) { Static = true });
        }
        var walker = Walker(new(0, .1f, -4));
        Go(walker, new(1, 0, 8), 3);
        var before = walker.Object.Position;
        for (int i = 0; i < 30; i++) Assert.InRange(Vector3.Distance(Go(walker, new(1, 0, 8), 1 / 60f), before), 0, .01f);
    }

    [Theory]
    [InlineData(0, 3, 0), InlineData(3, 0, 0)]
    public void Lifts_carry_characters_and_closing_doors_push_them(float x, float y, float z)
    {
        var walker = Walker(new(0, y > 0 ? .3f : .1f, 0));
        var speed = new Vector3(x, y, z);
        var mover = World.Add(new SceneObject("lift or door") { LocalPosition = y > 0 ? new(0, -.3f, 0) : new(-3, 2, 0) });
        // Not static, since it moves. The lift's top is .5 above its centre, where the feet should
        // stay; the door's face is .5 from its centre, and the rest of the distance is the
        // character's own width.
        mover.Attach(new BoxCollider(y > 0 ? new(4, 1, 4) : new(1, 4, 4)));
        for (int i = 0; i < 120; i++)
        {
            mover.Position += speed / 60;
            Go(walker, default, 1 / 60f);
        }
        var apart = walker.Object.Position - mover.Position;
        if (y > 0) Assert.InRange(apart.Y, .4f, .7f);
        else Assert.InRange(apart.X, 1.2f, 1.5f);
    }

    [Theory]
    [InlineData(25), InlineData(60)]
    public void Characters_of_other_devices_push_others_aside_smoothly_and_never_through_walls(float rate)
    {
        const float wall = 1, runSpeed = 11, pushSpeed = 12;
        Box(new(0, 2, wall + .2f), new(40, 4, .4f));
        var walker = Walker(new(0, .1f, 0));
        var other = World.Add(new SceneObject("other") { LocalPosition = new(.1f, 0, -5), Layer = 1 }).Attach(new CharacterController());
        var before = Go(walker, default, .2f, rate);
        for (int i = 0; i < 2 * rate; i++)
        {
            // Sets the position directly instead of calling Move, so this character ignores
            // obstacles and the walker has to give way. It stops exactly at z = 0, one unit before
            // the wall, which leaves the walker only the way to the side.
            other.Object.Position += new Vector3(0, 0, Math.Min(runSpeed / rate, -other.Object.Position.Z));
            var now = Go(walker, default, 1 / rate, rate);
            Assert.InRange(Vector3.Distance(before, now), 0, pushSpeed / rate + .02f);
            Assert.InRange(now.Z, -2, wall);
            before = now;
        }
        Assert.InRange(Vector3.Distance(before, other.Object.Position), 1.55f, 2);
    }

    /// <summary>Runs in each frame, as players do.</summary>
    sealed class Runner(float speed) : Component
    {
        protected override void OnFrame() => Find<CharacterController>()!.Move(new Vector3(0, -.1f, speed) * World.FrameTime);
    }

    [Theory]
    [InlineData(60), InlineData(144)]
    public void Characters_who_run_into_a_slower_one_follow_evenly(float rate)
    {
        const float slow = 7, fast = 11;
        var follower = Walker(new(0, .1f, 0));
        follower.Object.Attach(new Runner(fast));
        var ahead = World.Add(new SceneObject("ahead") { LocalPosition = new(0, .1f, 2), Layer = 1 });
        ahead.Attach(new CharacterController());
        ahead.Attach(new Runner(slow));
        for (int i = 0; i < 2 * rate; i++)
        {
            World.Step(1 / rate);
            // The first second is left out, because the follower needs it to close the gap. Then
            // it should keep the speed of the slower one, 7, without jerks.
            if (i > rate) Assert.InRange(follower.Velocity.Z, slow - .5f, slow + .5f);
        }
    }

    [Fact]
    public void Characters_never_run_out_of_bounds()
    {
        // The fixed seed repeats the same boxes and runs, so a failure can be reproduced from the
        // run number in its message.
        var random = new Random(2);
        var walker = Walker(new(0, 8, 0));
        foreach (int side in new[] { -1, 1 })
        {
            Box(new(side * 15, 10, 0), new(.4f, 20, 30));
            Box(new(0, 10, side * 15), new(30, 20, .4f));
        }
        for (int i = 0; i < 60; i++)
            Box(new(random.Next(-14, 14), random.NextSingle(), random.Next(-14, 14)), new(3, 3, 3), random.Next(-20, 20));
        for (int run = 0; run < 200; run++)
        {
            float way = random.NextSingle() * 6.3f, speed = run % 2 == 0 ? 8 : 60;
            // Runs continue where the last one ended. The worst ones move at 60 with 25 frames per
            // second, which is 2.4 units per frame against walls of .4.
            var end = Go(walker, new(MathF.Sin(way) * speed, run % 3 == 0 ? 10 : 0, MathF.Cos(way) * speed), .5f, run % 5 == 0 ? 25 : 60);
            Assert.True(MathF.Abs(end.X) < 14.3f && MathF.Abs(end.Z) < 14.3f && end.Y > -.05f, $"{end} in run {run}");
        }
    }

    [Fact]
    public void Crouching_characters_fit_under_low_roofs()
    {
        // The underside of the roof is at 2.9, between the two heights asked for.
        Box(new(0, 3.4f, 0), new(4, 1, 4));
        var walker = Walker(new(0, .05f, 0));
        World.Step(.02f);
        Assert.False(walker.HasRoom(3.6f));
        Assert.True(walker.HasRoom(2.6f));
    }

    [Fact]
    public void Characters_who_crouch_where_they_lean_against_a_ledge_can_stand_up_again()
    {
        Box(new(0, 4.9f, 6), new(40, 3, 1));                      // at the height of their head
        var walker = Walker(new(0, .05f, 0));
        // The face is at z = 5.5 as with a full wall, but here the character gets closer, as its
        // head leans in under the edge. That contact must not count as a lack of room.
        Assert.InRange(Go(walker, new(0, 0, 6), 2).Z, 4.8f, 5.2f);
        Assert.True(walker.HasRoom(walker.Height));
    }
}
