namespace Engine.Desktop.Rendering;

/// <summary>
/// Keeps the game at 60 frames a second, or at what the screen can show: starts with what the driver promises, and steps down while frames
/// take longer. At the lowest level it draws the scene smaller instead, and tries a larger picture again when there may be time.
/// </summary>
public sealed class QualityChooser(bool softwareDriver, float screenRate = 60)
{
    const int Frames = 45, FirstWait = 4, LongestWait = 64;
    const double Missed = 1.15;                                    // a few late frames are no reason
    const float LeastShare = .64f, Step = .8f;

    readonly double target = 1 / Math.Clamp(screenRate, 30, 60);
    double sum;
    int count, onTarget, wait = FirstWait;
    bool tries;

    public QualityLevel Level { get; private set; } = softwareDriver ? QualityLevel.Low : QualityLevel.High;

    /// <summary>How large the scene is drawn, against what its level asks for.</summary>
    public float Share { get; private set; } = 1;

    public void Measure(double frameSeconds)
    {
        sum += Math.Min(frameSeconds, 4 * target);                 // one hitch says little about all the others
        if (++count < Frames) return;
        bool tooSlow = sum / count > target * Missed;
        (sum, count) = (0, 0);
        if (tooSlow) StepDown(); else if (++onTarget >= wait) StepUp();
    }

    void StepDown()
    {
        // With vertical sync, spare time can't be seen. Each larger picture that was too much makes the next try later.
        if (tries) wait = Math.Min(LongestWait, wait * 2);
        (tries, onTarget) = (false, 0);
        if (Level > QualityLevel.Low) Level--;
        else Share = Math.Max(LeastShare, Share * Step);
    }

    void StepUp()
    {
        onTarget = 0;
        tries = Share < 1;
        Share = Math.Min(1, Share / Step);
    }
}
