using Engine.Desktop.Rendering;

namespace Tests;

public sealed class QualityTests
{
    static void Play(QualityChooser chooser, double frame, int frames) { for (int i = 0; i < frames; i++) chooser.Measure(frame); }

    [Fact]
    public void Quality_follows_what_the_machine_can_do()
    {
        var chooser = new QualityChooser(softwareDriver: false);
        Play(chooser, 1 / 60.0, 500);
        Assert.Equal((QualityLevel.High, 1), (chooser.Level, chooser.Share));
        chooser.Measure(3);                                        // one long hitch changes nothing
        Play(chooser, 1 / 60.0, 500);
        Assert.Equal(QualityLevel.High, chooser.Level);

        Play(chooser, 1 / 15.0, 500);
        Assert.Equal(QualityLevel.Low, chooser.Level);
        Assert.InRange(chooser.Share, .5f, .7f);
        Play(chooser, 1 / 60.0, 2000);                             // another program was busy, no more
        Assert.Equal((QualityLevel.Low, 1), (chooser.Level, chooser.Share));
    }

    [Fact]
    public void A_larger_picture_is_tried_ever_more_rarely_while_it_is_too_much()
    {
        var chooser = new QualityChooser(softwareDriver: true);
        int tries = 0;
        for (int frame = 0; frame < 60 * 600; frame++)
        {
            float before = chooser.Share;
            chooser.Measure(before > .7f ? 1 / 40.0 : 1 / 60.0);
            if (chooser.Share > before) tries++;
        }
        Assert.InRange(tries, 2, 16);
    }

    [Fact]
    public void A_slow_screen_is_no_slow_machine()
    {
        var chooser = new QualityChooser(softwareDriver: false, screenRate: 50);
        Play(chooser, 1 / 50.0, 1000);
        Assert.Equal(QualityLevel.High, chooser.Level);
    }
}
