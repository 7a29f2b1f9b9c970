namespace Game.Player.Movement;

/// <summary>
/// The clock of another device, read from the samples it sends. It may gain some seconds on this device's clock, as after an interruption,
/// but not run faster all the time.
/// </summary>
sealed class SenderClock
{
    /// <summary>Seconds that the clock may gain, and the share by which it may always be faster.</summary>
    const double MostGain = FairPlay.Patience, Drift = .02;

    /// <summary>Time of the first sample. Older ones can follow it and have positive times, too.</summary>
    const double Start = 1000;

    MovementSample latest;
    double time = Start, received, supply = MostGain;
    bool isSet;

    /// <param name="isNewest">The sample is later than all before it.</param>
    public double TimeOf(in MovementSample sample, double now, out bool isNewest)
    {
        double passed = isSet ? sample.SecondsSince(latest) : 0;
        isNewest = !isSet || passed > 0;
        if (!isNewest) return time + passed;
        supply = Math.Min(MostGain, supply + (now - received) * (1 + Drift));
        passed = Math.Min(passed, supply);
        supply -= passed;
        (isSet, latest, received) = (true, sample, now);
        return time += passed;
    }
}
