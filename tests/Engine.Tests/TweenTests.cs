using System.Numerics;
using Engine;

namespace Tests;

public sealed class TweenTests : GameTest
{
    [Fact]
    public void Tweens_start_from_the_value_after_their_delay()
    {
        var thing = World.Add("thing");
        bool begun = false, done = false;
        World.Tweens.Move(thing, new(10, 0, 0), .5f).Delay(.5f).OnStart(() => begun = true).OnComplete(() => done = true);
        World.Run(.4f);
        thing.LocalPosition = new(4, 0, 0);
        Assert.False(begun);
        World.Run(.36f);
        Assert.InRange(thing.LocalPosition.X, 6.5f, 7.5f);
        World.Run(.3f);
        Assert.Equal((true, new Vector3(10, 0, 0)), (done, thing.LocalPosition));
    }

    [Fact]
    public void Tweens_end_with_their_object()
    {
        var thing = World.Add("thing");
        var tween = World.Tweens.MoveAxis(thing, 1, 8, 5);
        thing.Destroy();
        World.Run(.1f);
        Assert.False(tween.Running);
    }

    [Fact]
    public void A_failing_tween_is_logged_once_and_removed()
    {
        float other = 0;
        World.Tweens.Start(1, _ => throw new InvalidOperationException("no"));
        World.Tweens.Start(.1f, t => other = t);
        World.Run(.3f);
        Assert.Contains("no", Assert.Single(World.Log.TakeErrors()));
        Assert.Equal(1, other);
    }
}
