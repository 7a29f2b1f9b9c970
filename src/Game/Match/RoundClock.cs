using Engine;
using Game.Player;

namespace Game.Match;

/// <summary>
/// Counts down to the end of a phase. It runs on real time, so a frozen or hidden window doesn't slow it down; only pausing a
/// single-player match stops it.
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

    double end, expectedEnd, now;

    public float Left => (float)Math.Max(0, end - now);
    public int SecondsLeft => (int)MathF.Ceiling(Left - 1e-3f);

    internal bool MayEnd => now >= expectedEnd - Tolerance;

    /// <summary>Seconds by which the phase has lasted too long.</summary>
    internal float Overdue => (float)(now - end) - Tolerance;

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
        if (world.TimeScale == 0) (end, expectedEnd) = (end + world.RealTime - now, expectedEnd + world.RealTime - now);
        now = world.RealTime;
    }
}
