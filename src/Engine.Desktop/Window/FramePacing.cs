namespace Engine.Desktop;

/// <summary>
/// Decides how far the graphics card may lag behind. Normally the next frame begins when the card has finished the last one, so that the
/// picture follows the mouse. A card that needs nearly the whole time between two refreshes would then miss every second one, so it may
/// lag one frame behind. This is tried again later, less and less often.
/// </summary>
public sealed class FramePacing
{
    const int FirstBreak = 60, LongestBreak = 3600, Trial = 60;   // in frames
    const double Missed = 1.1;

    int untilTrial, nextBreak = FirstBreak, framesInStep;

    public bool MayLag => untilTrial > 0;

    /// <param name="waited">How long the swap and the card took, in relation to the time between two refreshes.</param>
    public void Measure(double waited)
    {
        if (MayLag)
        {
            untilTrial--;
            framesInStep = 0;
        }
        else if (waited < Missed) framesInStep++;
        else
        {
            nextBreak = framesInStep < Trial ? Math.Min(nextBreak * 2, LongestBreak) : FirstBreak;
            untilTrial = nextBreak;
        }
    }
}
