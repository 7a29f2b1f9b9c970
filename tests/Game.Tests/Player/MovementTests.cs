using Engine.Input;

namespace Tests;

public sealed class MovementTests : MatchTest
{
    [Fact]
    public void A_jump_pressed_just_before_landing_starts_on_the_ground()
    {
        var me = BeginFight(bots: 0);
        Press(Key.Space);
        Assert.True(World.RunUntil(() => !me.Mover.Grounded));
        Assert.True(World.RunUntil(() => me.Mover.Velocity.Y < 0 && me.Object.Position.Y < .75f));
        Press(Key.Space);
        Assert.False(me.Mover.Grounded);
        Assert.True(World.RunUntil(() => me.Mover.Velocity.Y > 5, .2f));
    }
}
