using System.Runtime.InteropServices;
using HarfBuzzSharp;
using SkiaSharp;

namespace Engine.Interface;

public enum Weight : byte { Regular, Medium, Bold, Black }

/// <summary>The game's fonts, with system fonts as a fallback for other scripts. Shared by all worlds.</summary>
public static class Fonts
{
    static readonly List<byte[]> files = [];
    static readonly Dictionary<int, int> fallbacks = [];
    static readonly List<(SKTypeface Typeface, Face Face, bool HasPictures)> all = [.. Enum.GetNames<Weight>().Select(Own)];

    static (SKTypeface, Face, bool) Own(string weight)
    {
        using var file = typeof(Fonts).Assembly.GetManifestResourceStream(weight + ".ttf")!;
        byte[] bytes = new byte[file.Length];
        file.ReadExactly(bytes);
        return Open(bytes, SKTypeface.FromData(SKData.CreateCopy(bytes)));
    }

    /// <summary>Opens a font from pinned memory, which the shaper keeps using. A stream crashed when several threads shaped text.</summary>
    /// <param name="index">Index of the font in its file. Many fonts of Windows and macOS share a file with others.</param>
    static (SKTypeface, Face, bool) Open(byte[] bytes, SKTypeface typeface, int index = 0)
    {
        byte[] pinned = GC.AllocateUninitializedArray<byte>(bytes.Length, pinned: true);
        bytes.CopyTo(pinned, 0);
        files.Add(pinned);
        var blob = new Blob(Marshal.UnsafeAddrOfPinnedArrayElement(pinned, 0), pinned.Length, MemoryMode.ReadOnly);
        bool hasPictures = typeface.GetTableSize(Tag.Parse("CBDT")) + typeface.GetTableSize(Tag.Parse("sbix")) > 0;
        return (typeface, new Face(blob, index), hasPictures);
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
                if (found < 0 && typeface.OpenStream(out int index) is { } stream)
                {
                    byte[] bytes = new byte[stream.Length];
                    stream.Read(bytes, bytes.Length);
                    all.Add(Open(bytes, typeface, index));
                    found = all.Count - 1;
                }
            }
            fallbacks[character] = found;
            return found < 0 ? (int)weight : found;
        }
    }
}
