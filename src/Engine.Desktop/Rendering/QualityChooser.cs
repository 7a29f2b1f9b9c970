namespace Engine.Desktop.Rendering;

/// <summary>
/// Starts with what the driver promises and steps down while frames take too long. At the lowest level it draws the scene
/// smaller instead, and larger again when there is time.
/// </summary>
public sealed class QualityChooser(bool softwareDriver)
{
    const int Frames = 45;
    const double TooSlow = 1 / 28.0, Quick = 1 / 42.0;
    const float LeastShare = .64f, Step = .8f;
    double sum;
    int count, quickTimes;

    public QualityLevel Level { get; private set; } = softwareDriver ? QualityLevel.Low : QualityLevel.High;

    /// <summary>How large the scene is drawn, against what its level asks for.</summary>
    public float Share { get; private set; } = 1;

    public void Measure(double frameSeconds)
    {
        sum += Math.Min(frameSeconds, 4 * TooSlow);               // one hitch says little about all the others
        if (++count < Frames) return;
        double mean = sum / count;
        (sum, count) = (0, 0);
        quickTimes = mean < Quick ? quickTimes + 1 : 0;
        if (mean > TooSlow)
        {
            if (Level > QualityLevel.Low) Level--;
            else Share = Math.Max(LeastShare, Share * Step);
        }
        else if (quickTimes >= 4) (Share, quickTimes) = (Math.Min(1, Share / Step), 0);
    }
}
