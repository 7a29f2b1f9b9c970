using Engine;

namespace Game.Match;

/// <summary>
/// Counts down to the end of a phase. It runs on real time, so a frozen or hidden window doesn't slow it down; only pausing a
/// single-player match stops it.
/// </summary>
public sealed class RoundClock
{
    /// <summary>Seconds that latency changes from one message to the next.</summary>
    const float Jitter = .3f;

    double end, now;

    public float Left => (float)Math.Max(0, end - now);
    public int SecondsLeft => (int)MathF.Ceiling(Left - 1e-3f);

    public void Begin(float seconds) => end = now + seconds;

    /// <summary>Follows the clock of the host.</summary>
    public void Correct(float seconds) { if (Math.Abs(Left - seconds) > Jitter) Begin(seconds); }

    /// <summary>Once a frame, before anything reads it.</summary>
    internal void Step(World world)
    {
        if (world.TimeScale == 0) end += world.RealTime - now;
        now = world.RealTime;
    }
}
