using HarfBuzzSharp;
using SkiaSharp;

namespace Engine.Interface;

/// <summary>System fonts for scripts that the game's own fonts don't cover.</summary>
static class SystemFonts
{
    /// <summary>All font files on Linux, where the drawing library can't look up fonts by character. Opened on first use.</summary>
    static readonly Lazy<SKFont[]> files = new(static () =>
    [
        .. from folder in (string[])["/usr/share/fonts", "/usr/local/share/fonts", Home(".local/share/fonts"), Home(".fonts")]
        where Directory.Exists(folder)
        from file in Directory.EnumerateFiles(folder, "*.?t?", new EnumerationOptions { RecurseSubdirectories = true })
        let typeface = SKTypeface.FromFile(file)
        where typeface is not null
        let name = Path.GetFileNameWithoutExtension(file)
        orderby HasColours(typeface) descending, name.Contains("Sans") descending, name.Contains("Regular") descending, name
        select new SKFont(typeface),
    ]);

    /// <summary>Whether it is a font of coloured emoji. Their file names differ between distributions.</summary>
    static bool HasColours(SKTypeface font) =>
        font.GetTableSize(Tag.Parse("CBDT")) + font.GetTableSize(Tag.Parse("COLR")) > 0;

    static string Home(string folder) => Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), folder);

    /// <summary>A system font that contains the character, or null.</summary>
    public static SKTypeface? For(int letter) => !OperatingSystem.IsLinux() ? SKFontManager.Default.MatchCharacter(letter)
        : Array.Find(files.Value, font => font.ContainsGlyph(letter))?.Typeface;
}
