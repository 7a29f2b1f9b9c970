using System.Runtime.InteropServices;
using HarfBuzzSharp;
using SkiaSharp;

namespace Engine.Interface;

public enum Weight : byte { Regular, Medium, Bold, Black }

/// <summary>The game's fonts, with system fonts as a fallback for other scripts. Shared by all worlds.</summary>
public static class Fonts
{
    static readonly Dictionary<int, int> fallbacks = [];
    static readonly List<(SKTypeface Typeface, Face Face, bool HasPictures)> all = [.. Enum.GetNames<Weight>().Select(Own)];

    static (SKTypeface, Face, bool) Own(string weight)
    {
        using var file = typeof(Fonts).Assembly.GetManifestResourceStream(weight + ".ttf")!;
        return Open(SKTypeface.FromData(SKData.Create(file)));
    }

    /// <summary>
    /// Opens a font for the shaper, which reads only the tables that it needs. Fonts with emoji or Chinese have up to 200 MB, so reading
    /// a whole one would interrupt the match.
    /// </summary>
    static (SKTypeface, Face, bool) Open(SKTypeface typeface)
    {
        bool hasPictures = typeface.GetTableSize(Tag.Parse("CBDT")) + typeface.GetTableSize(Tag.Parse("sbix")) > 0;
        return (typeface, new Face((_, table) => Read(typeface, table)), hasPictures);
    }

    /// <summary>Copies a table of a font. Thread-safe.</summary>
    static Blob Read(SKTypeface typeface, uint table)
    {
        int length = typeface.GetTableSize(table);
        if (length == 0) return Blob.Empty;
        nint copy = Marshal.AllocHGlobal(length);
        typeface.TryGetTableData(table, 0, length, copy);
        return new Blob(copy, length, MemoryMode.ReadOnly, () => Marshal.FreeHGlobal(copy));
    }

    [ThreadStatic] static List<Font?>? shapers;

    public static SKTypeface Typeface(int font) { lock (fallbacks) return all[font].Typeface; }

    /// <summary>Whether a font contains coloured pictures instead of outlines, such as the emoji of Linux and macOS.</summary>
    internal static bool HasPictures(int font) { lock (fallbacks) return all[font].HasPictures; }

    /// <summary>The current thread's shaper for a font.</summary>
    internal static Font Shaper(int font)
    {
        shapers ??= [];
        while (shapers.Count <= font) shapers.Add(null);
        if (shapers[font] is { } known) return known;
        Face face;
        lock (fallbacks) face = all[font].Face;
        var shaper = new Font(face);
        shaper.SetFunctionsOpenType();
        shaper.SetScale(Scale, Scale);
        return shapers[font] = shaper;
    }

    internal const int Scale = 1 << 16;

    /// <summary>Looks for a font with emoji, which takes long the first time. Call it on a background thread.</summary>
    public static void FindSystemFonts() => SystemFonts.For(0x1f600);

    /// <summary>
    /// The font for a character: the requested weight, else a system font, else the missing-glyph box of the requested weight.
    /// </summary>
    internal static int For(int character, Weight weight)
    {
        if (character < 0x250) return (int)weight;
        lock (fallbacks)
        {
            if (new SKFont(all[(int)weight].Typeface).ContainsGlyph(character)) return (int)weight;
            if (fallbacks.TryGetValue(character, out int known)) return known < 0 ? (int)weight : known;
            int found = -1;
            if (SystemFonts.For(character) is { } typeface)
            {
                found = all.FindIndex(f => f.Typeface.FamilyName == typeface.FamilyName);
                if (found < 0)
                {
                    all.Add(Open(typeface));
                    found = all.Count - 1;
                }
            }
            fallbacks[character] = found;
            return found < 0 ? (int)weight : found;
        }
    }
}
