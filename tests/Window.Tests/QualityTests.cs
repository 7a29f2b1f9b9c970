using Engine.Desktop.Rendering;

namespace Tests;

public sealed class QualityTests
{
    const int RecordedFrames = 6849, FirstMatch = 1500, HalfAMinute = 30 * 60;

    /// <summary>Milliseconds that a graphics card needs for a frame at Low, Medium and High.</summary>
    static readonly double[] fastCard = [2, 4, 7], mediumCard = [5, 11, 22], slowCard = [14, 24, 38], verySlowCard = [40, 90, 180];

    static void Play(QualityChooser chooser, double frame, int frames) { for (int i = 0; i < frames; i++) chooser.Measure(frame); }

    /// <summary>
    /// Replays the recorded start of the game, the menu, and matches in three arenas, as they would be with this graphics card and vertical
    /// sync. After each change of the level, shaders are compiled during three frames. Other programs may use the processors all the time,
    /// or the card for half a minute of the first match.
    /// </summary>
    static QualityChooser PlayRecording(double[] card, double limit = 60, bool isProcessorBusy = false, bool isCardBusy = false,
        bool changesWindow = false)
    {
        const double refresh = 1000 / 60.0, compiling = 100;
        var recorded = File.ReadLines("Scripts/frames.txt").Where(line => line[0] != '#').Select(line => line.Split(' '))
            .ToDictionary(part => int.Parse(part[0]), part => (double.Parse(part[isProcessorBusy ? 2 : 1]), part.Length > 3));
        var chooser = new QualityChooser(softwareDriver: false);
        var (level, changed) = (chooser.Level, -3);
        for (int i = 0; i < RecordedFrames; i++)
        {
            var (processor, isNewScene) = recorded.GetValueOrDefault(i);
            if (isNewScene) chooser.BeginScene();
            if (chooser.Level != level) (level, changed) = (chooser.Level, i);
            if (i < changed + 3) processor += compiling;
            bool isInFirstMatch = i is > FirstMatch and < FirstMatch + HalfAMinute;
            double drawing = card[(int)chooser.Level] * Math.Pow(chooser.ResolutionScale, 2) * (isCardBusy && isInFirstMatch ? 4 : 1);
            double frame = Math.Max(Math.Ceiling(Math.Max(processor, drawing) / refresh) * refresh, 1000 / limit);
            chooser.Measure(frame / 1000);
            for (int hidden = 0; changesWindow && i == FirstMatch && hidden < 60 * 20; hidden++) chooser.Measure(1 / 20.0, hasFocus: false);
        }
        return chooser;
    }

    [Fact]
    public void Only_a_slow_graphics_card_lowers_the_quality()
    {
        QualityChooser[] others = [PlayRecording(fastCard), PlayRecording(fastCard, limit: 30), PlayRecording(fastCard, limit: 40),
            PlayRecording(fastCard, limit: 50), PlayRecording(fastCard, isProcessorBusy: true), PlayRecording(fastCard, isCardBusy: true),
            PlayRecording(fastCard, changesWindow: true)];
        Assert.All(others, chooser => Assert.Equal((QualityLevel.High, 1), (chooser.Level, chooser.ResolutionScale)));
        Assert.Equal(QualityLevel.Medium, PlayRecording(mediumCard).Level); // loading the third arena lowers nothing
        Assert.Equal(QualityLevel.Low, PlayRecording(slowCard).Level);
        Assert.Equal(QualityLevel.Low, PlayRecording(verySlowCard).Level);
    }

    [Fact]
    public void Quality_adapts_to_the_frame_time()
    {
        var chooser = new QualityChooser(softwareDriver: false);
        Play(chooser, 1 / 60.0, 500);
        Assert.Equal((QualityLevel.High, 1), (chooser.Level, chooser.ResolutionScale));
        chooser.Measure(3);                                        // one long hitch changes nothing
        Play(chooser, 1 / 60.0, 500);
        Assert.Equal(QualityLevel.High, chooser.Level);

        Play(chooser, 1 / 15.0, 500);
        Assert.Equal(QualityLevel.Low, chooser.Level);
        Assert.InRange(chooser.ResolutionScale, .5f, .7f);
        Play(chooser, 1 / 60.0, 2000);                             // a temporary slowdown by another program
        Assert.Equal((QualityLevel.Low, 1), (chooser.Level, chooser.ResolutionScale));
    }

    [Fact]
    public void Higher_resolutions_are_retried_less_and_less_often()
    {
        var chooser = new QualityChooser(softwareDriver: true);
        int tries = 0;
        for (int frame = 0; frame < 60 * 600; frame++)
        {
            float before = chooser.ResolutionScale;
            chooser.Measure(before > .7f ? 1 / 40.0 : 1 / 60.0);
            if (chooser.ResolutionScale > before) tries++;
        }
        Assert.InRange(tries, 2, 16);
    }

    [Fact]
    public void A_slow_display_does_not_lower_the_quality()
    {
        var chooser = new QualityChooser(softwareDriver: false, screenRate: 50);
        Play(chooser, 1 / 50.0, 1000);
        Assert.Equal(QualityLevel.High, chooser.Level);
    }
}
