using SkiaSharp;

namespace Engine.Interface;

/// <summary>The system's fonts, for scripts that our own lack.</summary>
static class SystemFonts
{
    /// <summary>The drawing library knows none on Linux: there, all files are opened when the first foreign letter comes.</summary>
    static readonly Lazy<SKFont[]> files = new(static () =>
    [
        .. from folder in (string[])["/usr/share/fonts", "/usr/local/share/fonts", Home(".local/share/fonts"), Home(".fonts")]
        where Directory.Exists(folder)
        from file in Directory.EnumerateFiles(folder, "*.?t?", new EnumerationOptions { RecurseSubdirectories = true })
        let name = Path.GetFileNameWithoutExtension(file)
        orderby name.Contains("Sans") descending, name.Contains("Regular") descending, name
        let typeface = SKTypeface.FromFile(file)
        where typeface is not null
        select new SKFont(typeface),
    ]);

    static string Home(string folder) => Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), folder);

    /// <summary>Null when none has the letter.</summary>
    public static SKTypeface? For(int letter) => !OperatingSystem.IsLinux() ? SKFontManager.Default.MatchCharacter(letter)
        : Array.Find(files.Value, font => font.ContainsGlyph(letter))?.Typeface;
}
