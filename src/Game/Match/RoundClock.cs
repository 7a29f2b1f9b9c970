using Engine;
using Game.Core;
using Game.Player;

namespace Game.Match;

/// <summary>
/// Counts down to the end of a phase. In a match with others it runs on real time, so a frozen or hidden window doesn't slow it down. A
/// match against bots stands still while it is paused or the computer sleeps, and this clock with it.
/// </summary>
public sealed class RoundClock
{
    /// <summary>Difference to the host's clock in seconds that latency can cause. Smaller ones aren't corrected.</summary>
    const float LatencyTolerance = .3f;

    /// <summary>
    /// Seconds by which the host can end a phase earlier or later than this clock expected at its start. That message can have been delayed
    /// by an interruption.
    /// </summary>
    const float Tolerance = FairPlay.MaxInterruption;

    /// <summary>Seconds without a frame after which messages of the others may still be on their way.</summary>
    const double Stall = 1;

    double end, expectedEnd, now, lastStep, resumed;

    public float Left => (float)Math.Max(0, end - now);
    public int SecondsLeft => (int)MathF.Ceiling(Left - 1e-3f);

    internal bool MayEnd => now >= expectedEnd - Tolerance;

    /// <summary>Seconds by which the phase has lasted too long, without those in which this device couldn't hear of its end.</summary>
    internal float Overdue => (float)(now - Math.Max(end, resumed)) - Tolerance;

    public void Begin(float seconds) => end = expectedEnd = now + seconds;

    /// <summary>Synchronises the clock with the host's.</summary>
    /// <param name="isLimited">True to change the end of the phase only within the tolerance.</param>
    /// <returns>False if the host's clock differs by more than that.</returns>
    public bool Correct(float seconds, bool isLimited)
    {
        if (Math.Abs(Left - seconds) <= LatencyTolerance) return true;
        if (isLimited) end = Math.Clamp(now + seconds, expectedEnd - Tolerance, expectedEnd + Tolerance); else Begin(seconds);
        return end == now + seconds;
    }

    /// <summary>Call it in each frame before other code uses the clock. More calls have no effect.</summary>
    internal void Step(World world)
    {
        double elapsed = world.RealTime - lastStep;
        lastStep = world.RealTime;
        now += GameValues.IsSinglePlayer ? Math.Min(elapsed, world.FrameTime) : elapsed;
        if (elapsed > Stall) resumed = now;
    }
}
