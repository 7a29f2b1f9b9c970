/*
 * Runs the game twice, with its first page and with HomePage, and takes a picture at the very
 * start of each. AssertFighter then counts the warm pixels in fixed areas, which tell a fighter
 * from the blue background.
 */
using SkiaSharp;

namespace Tests;

/// <summary>The menu before its scenery is built.</summary>
[Trait("Category", "Process")]
public sealed class FirstPictureTests : IDisposable
{
    static readonly SKRectI scout = new(300, 230, 580, 420), guard = new(700, 230, 980, 420), home = new(680, 210, 890, 560);

    readonly Run run = new();

    public void Dispose() => run.Dispose();

    [DrawnFact]
    public void The_first_picture_of_the_menu_shows_fighters()
    {
        run.Play("--live", "--picture", $"0:{run.File("first-page.png")}", "--quit", "0.01");
        AssertFighter("first-page.png", scout);
        AssertFighter("first-page.png", guard);
        run.Play("--live", "--panel", "HomePage", "--picture", $"0:{run.File("home.png")}", "--quit", "0.5");
        AssertFighter("home.png", home);
    }

    /// <summary>Fighters have warm colours. Everything behind them is blue until the scenery is built.</summary>
    void AssertFighter(string picture, SKRectI area)
    {
        using var bitmap = SKBitmap.Decode(run.File(picture));
        int warm = 0;
        for (int y = area.Top; y < area.Bottom; y++)
            for (int x = area.Left; x < area.Right; x++)
                if (bitmap.GetPixel(x, y) is var colour && colour.Red > colour.Blue + 20) warm++;
        // More than 15 percent of the area must be warm. For scout, with 280 × 190 = 53200 pixels,
        // that is more than 7980.
        Assert.True(warm > area.Width * area.Height * .15f, $"{picture}: only {warm} pixels of a fighter in {area}");
    }
}
