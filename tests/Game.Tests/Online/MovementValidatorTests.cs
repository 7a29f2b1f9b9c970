using System.Numerics;
using Game.Player.Movement;

namespace Tests;

public sealed class MovementValidatorTests : GameTest
{
    /// <summary>Others hit a player where this device has never shown them, because it was interrupted or stalled.</summary>
    [Fact]
    public void A_player_can_be_hit_wherever_they_can_be_by_now()
    {
        const float range = 15;
        var target = new MovementValidator();
        target.RecordShownPosition(default, World.RealTime);
        target.AcceptUnreliable(new(0, default, 0, 0, Stance.Alive, 1));
        var away = new Vector3(40, 0, 0);
        Assert.False(target.WasWithin(range, away));
        World.Step(3);
        Assert.True(target.WasWithin(range, away));
        target.AcceptUnreliable(new(3, new(30, 0, 0), 0, 0, Stance.Alive, 1));
        Assert.True(target.WasWithin(range, away));                // not shown there yet
        Assert.False(target.WasWithin(range, -away));
    }

    /// <summary>After an interruption, the messages about a hit arrive together with the target's later movement.</summary>
    [Fact]
    public void A_player_can_be_hit_between_two_distant_samples()
    {
        const float range = 12;
        var target = new MovementValidator();
        target.RecordShownPosition(default, World.RealTime);
        target.AcceptUnreliable(new(0, default, 0, 0, Stance.Alive, 1));
        World.Step(4);
        target.AcceptUnreliable(new(4, new(40, 0, 0), 0, 0, Stance.Alive, 1));
        Assert.True(target.WasWithin(range, new(20, 0, 0)));
        Assert.False(target.WasWithin(range, new(20, 0, 40)));
    }

    /// <summary>After an interruption, a hit can arrive before the movement that led there.</summary>
    [Fact]
    public void A_player_can_be_hit_beyond_a_late_sample()
    {
        const float range = 12;
        var target = new MovementValidator();
        target.RecordShownPosition(default, World.RealTime);
        target.AcceptUnreliable(new(0, default, 0, 0, Stance.Alive, 1));
        World.Step(4);
        target.AcceptUnreliable(new(1, new(10, 0, 0), 0, 0, Stance.Alive, 1));
        Assert.True(target.WasWithin(range, new(40, 0, 0)));
        Assert.False(target.WasWithin(range, new(80, 0, 0)));
    }
}
