using Game.Player.Movement;

namespace Tests;

public sealed class SenderClockTests
{
    static MovementSample At(double time) => new(0, 0, (int)(time * 250) << 16);

    /// <summary>A game that froze continues to send while this one is frozen. All its messages then arrive in one frame.</summary>
    [Fact]
    public void Two_devices_may_freeze_one_after_another()
    {
        var clock = new SenderClock();
        double start = clock.TimeOf(At(1), now: 1, out _);
        for (double time = 4; time <= 10; time += .05) Assert.Equal(time - 1, clock.TimeOf(At(time), now: 10, out _) - start, .01);
    }

    [Fact]
    public void A_clock_cannot_run_faster_permanently()
    {
        var clock = new SenderClock();
        double time = clock.TimeOf(At(0), now: 0, out _), latest = 0;
        for (int second = 1; second <= 100; second++) latest = clock.TimeOf(At(2 * second), now: second, out _);
        Assert.InRange(latest - time, 100, 111);
    }
}
