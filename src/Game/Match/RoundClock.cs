using Engine;

namespace Game.Match;

/// <summary>
/// Counts down to the end of a phase. It runs on real time, so a frozen or hidden window doesn't slow it down; only pausing a
/// single-player match stops it.
/// </summary>
public sealed class RoundClock
{
    /// <summary>Difference to the host's clock in seconds that latency can cause. Smaller ones aren't corrected.</summary>
    const float LatencyTolerance = .3f;

    double end, now;

    public float Left => (float)Math.Max(0, end - now);
    public int SecondsLeft => (int)MathF.Ceiling(Left - 1e-3f);

    public void Begin(float seconds) => end = now + seconds;

    /// <summary>Synchronises the clock with the host's.</summary>
    public void Correct(float seconds) { if (Math.Abs(Left - seconds) > LatencyTolerance) Begin(seconds); }

    /// <summary>Call it once per frame, before other code reads the clock.</summary>
    internal void Step(World world)
    {
        if (world.TimeScale == 0) end += world.RealTime - now;
        now = world.RealTime;
    }
}
