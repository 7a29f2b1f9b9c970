namespace Game.Player.Movement;

/// <summary>
/// Clock of a remote device, read from the samples it sends. It may gain a few seconds on the local clock, for example after an
/// interruption, but not run faster permanently.
/// </summary>
sealed class SenderClock
{
    /// <summary>Seconds the clock may gain, and the fraction by which it may run faster.</summary>
    const double MaxGain = FairPlay.MaxInterruption, Drift = .02;

    /// <summary>Time assigned to the first sample. It leaves room for older samples that arrive later.</summary>
    const double Start = 1000;

    MovementSample latest;
    double time = Start, received, allowedGain = MaxGain;
    bool isSet;

    /// <summary>Time at which a sample was taken, by this clock.</summary>
    /// <param name="isNewest">True if the sample is later than all before it.</param>
    public double TimeOf(in MovementSample sample, double now, out bool isNewest)
    {
        double elapsed = isSet ? sample.SecondsSince(latest) : 0;
        isNewest = !isSet || elapsed > 0;
        if (!isNewest) return time + elapsed;
        allowedGain += (now - received) * (1 + Drift);
        elapsed = Math.Min(elapsed, allowedGain);
        allowedGain = Math.Min(MaxGain, allowedGain - elapsed);
        (isSet, latest, received) = (true, sample, now);
        return time += elapsed;
    }
}
