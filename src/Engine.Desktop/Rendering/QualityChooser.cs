namespace Engine.Desktop.Rendering;

/// <summary>
/// Adapts the quality to reach 60 frames per second, or the refresh rate of the screen if that is lower. Lowers the level first, then the
/// resolution, and tries a higher resolution again later.
/// </summary>
public sealed class QualityChooser(bool softwareDriver, float screenRate = 60)
{
    const int Frames = 45, FirstWait = 4, LongestWait = 64;
    const double Tolerance = 1.15;                                // allows for a few late frames
    const float MinScale = .68f, ScaleStep = .95f, LargestStep = .8f;

    readonly double target = 1 / Math.Clamp(screenRate, 30, 60);
    double sum;
    int count, onTarget, wait = FirstWait;
    bool isTryingLarger;

    public QualityLevel Level { get; private set; } = softwareDriver ? QualityLevel.Low : QualityLevel.High;

    /// <summary>Resolution relative to that of the quality level.</summary>
    public float ResolutionScale { get; private set; } = 1;

    public void Measure(double frameSeconds)
    {
        sum += Math.Min(frameSeconds, 4 * target);                // limits the influence of a single hitch
        if (++count < Frames) return;
        double slowness = sum / count / target;
        (sum, count) = (0, 0);
        if (slowness > Tolerance) StepDown(slowness); else if (++onTarget >= wait) StepUp();
    }

    void StepDown(double slowness)
    {
        // With vertical sync, spare time can't be measured. Each failed try of a higher resolution doubles the wait for the next.
        if (isTryingLarger) wait = Math.Min(LongestWait, wait * 2);
        (isTryingLarger, onTarget) = (false, 0);
        if (Level > QualityLevel.Low) Level--;
        else ResolutionScale = Math.Max(MinScale, ResolutionScale * Math.Clamp(1 / MathF.Sqrt((float)slowness), LargestStep, ScaleStep));
    }

    void StepUp()
    {
        onTarget = 0;
        isTryingLarger = ResolutionScale < 1;
        ResolutionScale = Math.Min(1, ResolutionScale / ScaleStep);
    }
}
