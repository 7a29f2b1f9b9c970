using Engine.Desktop;

namespace Tests;

public sealed class FramePacingTests
{
    const double Processor = .2;                                  // times are in units of the time between two refreshes
    const int Refreshes = 60 * 60;

    /// <summary>
    /// Plays a minute with a driver that accepts frames in advance. Returns the number of frames shown, and the average time from the
    /// beginning of a frame until it is shown.
    /// </summary>
    static (int Frames, double Lag) Play(double card)
    {
        var pacing = new FramePacing();
        double now = 0, cardReady = 0, shown = 0, lag = 0;
        int frames = 0;
        for (; shown < Refreshes; frames++)
        {
            double start = now, sent = now += Processor, previous = shown;
            cardReady = Math.Max(sent, cardReady) + card;
            shown = Math.Max(Math.Ceiling(cardReady), previous + 1);
            now = Math.Max(sent, pacing.MayLag ? previous : shown);
            pacing.Measure(now - sent);
            lag += shown - start;
        }
        return (frames, lag / frames);
    }

    [Theory]
    [InlineData(.3, 1.02)]                                        // the picture follows the mouse
    [InlineData(.95, 2.05)]                                       // without lag, this card would miss every second refresh
    public void A_card_shows_all_frames_with_as_little_lag_as_possible(double card, double mostLag)
    {
        var (frames, lag) = Play(card);
        Assert.InRange(frames, Refreshes * .99, Refreshes + 1);
        Assert.InRange(lag, 0, mostLag);
    }
}
