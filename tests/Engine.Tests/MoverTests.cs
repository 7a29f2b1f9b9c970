using System.Numerics;
using Engine;
using Engine.Physics;

namespace Tests;

/// <summary>Walks a character through small worlds at several frame rates.</summary>
public sealed class MoverTests : GameTest
{
    const float Gravity = 20;

    void Box(Vector3 centre, Vector3 size, float pitch = 0) =>
        World.Add(new SceneObject("box") { LocalPosition = centre, LocalRotation = Turn.Euler(pitch, 0) }).Attach(new BoxCollider(size) { Static = true });

    CharacterMover Walker(Vector3 feet)
    {
        Box(new(0, -1, 0), new(200, 2, 200));
        return World.Add(new SceneObject("walker") { LocalPosition = feet, Layer = 1 }).Attach(new CharacterMover());
    }

    /// <summary>Walks with a constant wish and falls by itself; returns where it ends.</summary>
    Vector3 Go(CharacterMover walker, Vector3 speed, float seconds, float rate = 60)
    {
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
    public void A_wall_stops_and_lets_slide(float rate)
    {
        Box(new(0, 3, 6), new(40, 6, 1));
        var end = Go(Walker(new(0, .1f, 0)), new(3, 0, 6), 2, rate);
        Assert.InRange(end.Z, 4.6f, 4.72f);
        Assert.InRange(end.X, 5.5f, 6.1f);
        Assert.InRange(end.Y, 0, .05f);
    }

    [Theory]
    [InlineData(.3f, true), InlineData(.75f, true), InlineData(.95f, false)]
    public void A_low_edge_is_climbed_and_a_high_one_is_not(float height, bool climbs)
    {
        Box(new(0, height / 2, 10), new(40, height, 12));
        var end = Go(Walker(new(0, .1f, 0)), new(0, 0, 6), 2);
        Assert.Equal(climbs, end.Y > height - .05f);
        Assert.Equal(climbs, end.Z > 8);
    }

    [Theory]
    [InlineData(20, true), InlineData(42, true), InlineData(55, false)]
    public void A_gentle_slope_is_climbed_and_a_steep_one_is_not(float angle, bool climbs)
    {
        var along = new Vector3(0, MathF.Sin(angle * Turn.Degrees), MathF.Cos(angle * Turn.Degrees));
        var up = new Vector3(0, along.Z, -along.Y);
        Box(new Vector3(0, 0, 3) + along * 15 - up * .5f, new(20, 1, 30), -angle);
        var walker = Walker(new(0, .1f, 0));
        var end = Go(walker, new(0, 0, 6), 2);
        Assert.Equal(climbs, end.Y > 2);
        if (!climbs) return;
        Assert.True(walker.Grounded);
        end = Go(walker, new(0, 0, -6), 2.5f);                    // and down again without flying
        Assert.InRange(end.Y, 0, .05f);
    }

    [Fact]
    public void Stairs_are_walked_up_and_down_on_the_ground()
    {
        for (int i = 0; i < 10; i++) Box(new(0, (i + 1) * .25f, 5 + i), new(8, (i + 1) * .5f, 1));
        var walker = Walker(new(0, .1f, 0));
        Assert.InRange(Go(walker, new(0, 0, 6), 2.3f).Y, 4.4f, 5.1f);
        for (int i = 0; i < 60; i++) { Go(walker, new(0, 0, -6), 1 / 60f); Assert.True(walker.Grounded); }
    }

    [Fact]
    public void A_fast_fall_ends_on_a_thin_floor()
    {
        Box(new(0, 20, 0), new(20, .05f, 20));
        var walker = Walker(new(0, 60, 0));
        float speed = -120;
        for (int i = 0; i < 60; i++) { World.Step(1 / 60f); walker.Move(new(0, (walker.Grounded ? 0 : speed) / 60, 0)); }
        Assert.InRange(walker.Object.Position.Y, 20, 20.1f);
    }

    [Fact]
    public void A_low_roof_leaves_room_for_one_who_crouches()
    {
        Box(new(0, 3.4f, 0), new(4, 1, 4));
        var walker = Walker(new(0, .05f, 0));
        World.Step(.02f);
        Assert.False(walker.HasRoom(3.6f));
        Assert.True(walker.HasRoom(2.6f));
    }
}
