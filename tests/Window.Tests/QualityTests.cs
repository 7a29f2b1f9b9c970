using Engine.Desktop.Rendering;

namespace Tests;

[Trait("Category", "Process")]
public sealed class QualityTests
{
    static void Play(QualityChooser chooser, double frame, int frames) { for (int i = 0; i < frames; i++) chooser.Measure(frame); }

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
