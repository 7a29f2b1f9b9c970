using System.Globalization;
using System.Numerics;
using Engine.Drawing;

namespace Engine.Interface;

/// <summary>A run of text in one style: the start of its baseline within the block, and its row.</summary>
readonly record struct TextPiece(TextLine Line, Vector2 Position, float Size, uint? Colour, int Row);

/// <summary>
/// Wraps text into rows at line breaks and at the maximum width. Optionally interprets the tags size, b and color:
/// <c>&lt;b>Nova&lt;/b> earns &lt;color=#ffc14a>+40&lt;/color></c>. Unknown tags are shown as text.
/// </summary>
sealed class TextBlock(bool tagged)
{
    const float RowHeight = 1.28f, Baseline = .98f;

    record struct Style(float Size, Weight Weight, uint? Ink);

    readonly List<TextPiece> pieces = [];
    readonly List<float> rowWidths = [];
    readonly Stack<Style> outer = new();
    Style style;
    float maxWidth, fontSize, x, y, highest;

    public List<TextPiece> Pieces => pieces;
    public float WidthOf(int row) => rowWidths[row];
    public Vector2 Size { get; private set; }

    /// <summary>Lays out a text. Reuses the lists of the previous one.</summary>
    public void LayOut(ReadOnlySpan<char> text, float size, Weight weight, float width)
    {
        (maxWidth, fontSize, x, y, highest) = (width, size, 0, 0, size);
        style = new(size, weight, null);
        pieces.Clear();
        rowWidths.Clear();
        outer.Clear();
        Break(text);
        float widest = 0;
        foreach (float row in rowWidths) widest = Math.Max(widest, row);
        Size = new(widest, y);
    }

    void Break(ReadOnlySpan<char> text)
    {
        int begin = 0, at = 0;
        float width = 0;                                          // width of the text between begin and at
        while (at < text.Length)
        {
            if (text[at] == '\n')
            {
                End(text[begin..at]);
                (begin, width) = (++at, 0);
                continue;
            }
            if (tagged && text[at] == '<' && TagLength(text[at..]) is > 0 and var length)
            {
                Put(text[begin..at]);
                Change(text.Slice(at + 1, length - 2));
                (begin, width) = (at += length, 0);
                continue;
            }
            int end = WordEnd(text, at);
            if (maxWidth <= 0)
            {
                at = end;
                continue;
            }
            float word = Width(text[at..end].TrimEnd(' '));
            if (x + width + word > maxWidth)                      // continue in the next row, after the part of a long word that fits
            {
                int fits = x + width > 0 ? 0 : LastFit(text[at..end]);
                End(fits > 0 ? text[begin..(at + fits)] : text[begin..at].TrimEnd(' '));
                (begin, width) = (at += fits, 0);
                continue;
            }
            width += Width(text[at..end]);
            at = end;
        }
        End(text[begin..]);
    }

    float Width(ReadOnlySpan<char> text) => text.Length == 0 ? 0 : TextLines.Get(text, style.Size, style.Weight).Width;

    int WordEnd(ReadOnlySpan<char> text, int at)
    {
        if (maxWidth <= 0)
        {
            int stop = tagged ? text[(at + 1)..].IndexOfAny('\n', '<') : text[at..].IndexOf('\n');
            return stop < 0 ? text.Length : tagged ? at + 1 + stop : at + stop;
        }
        int end = at + 1;
        while (end < text.Length && text[end] != '\n' && !(tagged && text[end] == '<') && text[end - 1] != ' ') end++;
        while (end < text.Length && text[end] == ' ') end++;
        return end;
    }

    /// <summary>Number of characters of an overlong word that fit into a row.</summary>
    int LastFit(ReadOnlySpan<char> word)
    {
        int low = 1, high = word.Length;
        while (low < high)
        {
            int middle = (low + high + 1) / 2;
            if (Width(word[..middle]) <= maxWidth) low = middle; else high = middle - 1;
        }
        return low;
    }

    void Put(ReadOnlySpan<char> text)
    {
        if (text.Length == 0) return;
        var line = TextLines.Get(text, style.Size, style.Weight);
        pieces.Add(new(line, new(x, 0), style.Size, style.Ink, rowWidths.Count));
        x += line.Width;
        highest = Math.Max(highest, style.Size);
    }

    void End(ReadOnlySpan<char> text)
    {
        Put(text);
        for (int i = pieces.Count - 1; i >= 0 && pieces[i].Row == rowWidths.Count; i--)
            pieces[i] = pieces[i] with { Position = new(pieces[i].Position.X, y + highest * Baseline) };
        rowWidths.Add(x);
        y += highest * RowHeight;
        (x, highest) = (0, fontSize);
    }

    // ---- tags ----

    static int TagLength(ReadOnlySpan<char> text)
    {
        int end = text.IndexOf('>');
        if (end < 0) return 0;
        var name = text[1..end].TrimStart('/');
        return name is "b" or "size" or "color" || name.StartsWith("size=") || name.StartsWith("color=") ? end + 1 : 0;
    }

    void Change(ReadOnlySpan<char> tag)
    {
        if (tag[0] == '/')
        {
            if (outer.TryPop(out var before)) style = before;
            return;
        }
        outer.Push(style);
        if (tag is "b") style.Weight = Weight.Bold;
        else if (tag.StartsWith("size=") && float.TryParse(tag[5..], NumberStyles.Float, CultureInfo.InvariantCulture, out float size))
            style.Size = Math.Clamp(size, 4, 200);
        else if (tag.StartsWith("color=")) style.Ink = ColourOf(tag[6..]) ?? style.Ink;
    }

    static uint? ColourOf(ReadOnlySpan<char> name)
    {
        if (name.StartsWith("#") && uint.TryParse(name[1..], NumberStyles.HexNumber, CultureInfo.InvariantCulture, out uint hex))
            return name.Length == 9 ? Colour.Hex(hex >> 8, (hex & 255) / 255f) : Colour.Hex(hex);
        return name switch
        {
            "white" => Colour.White, "red" => Colour.Hex(0xff5a4a), "green" => Colour.Hex(0x7fdc5a), "blue" => Colour.Hex(0x5aa0ff),
            "yellow" => Colour.Hex(0xffd24a), "cyan" => Colour.Hex(0x5fe6ff), "orange" => Colour.Hex(0xffa53d), "black" => Colour.Hex(0),
                _ => null,
        };
    }
}
