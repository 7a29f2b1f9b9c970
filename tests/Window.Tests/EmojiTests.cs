using SkiaSharp;

namespace Tests;

/// <summary>Emoji in names and chat. On Linux and macOS, their fonts contain pictures instead of outlines.</summary>
[Trait("Category", "Process")]
public sealed class EmojiTests : IDisposable
{
    readonly Run run = new();

    public void Dispose() => run.Dispose();

    /// <summary>Other fonts, such as DejaVu Sans, contain some of the faces, too, but without colours.</summary>
    [DrawnFact]
    public void Emoji_in_a_name_are_visible_with_a_narrow_space_between_them()
    {
        var fonts = Directory.CreateDirectory(run.File("home/.local/share/fonts"));
        string font = Path.Combine(fonts.FullName, "Colours.ttf");
        File.Copy(Path.Combine(AppContext.BaseDirectory, "Emoji.ttf"), font); // a red square
        using (var file = File.OpenWrite(font)) file.SetLength(3L << 30); // too large to be read as a whole, which would interrupt a match
        File.WriteAllText(run.File("type.txt"), "2 type 😀 😀");
        using (var game = run.Start(["--panel", "EnterNamePopup", "--input", run.File("type.txt"), "--picture",
            $"3:{run.File("name.png")}", "--quit", "3.1"], home: run.File("home"))) game.WaitForExit();
        using var picture = SKBitmap.Decode(run.File("name.png"));
        Assert.Equal((true, false, true), (IsRed(605), IsRed(608), IsRed(612)));

        bool IsRed(int x) => picture.GetPixel(x, 350) == SKColors.Red;
    }
}
