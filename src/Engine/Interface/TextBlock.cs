using System.Numerics;

namespace Engine.Interface;

/// <summary>Wraps text into rows at line breaks and at the maximum width.</summary>
sealed class TextBlock
{
    float maxWidth;
    Weight weight;

    public List<TextLine> Rows { get; } = [];
    public float FontSize { get; private set; }
    public float RowHeight => FontSize * 1.28f;

    /// <summary>Distance from the top of a row to its baseline.</summary>
    public float Baseline => FontSize * .98f;
    public Vector2 Size { get; private set; }

    /// <summary>Lays out a text. Reuses the list of the previous one.</summary>
    public void LayOut(ReadOnlySpan<char> text, float size, Weight weight, float width)
    {
        (this.weight, maxWidth, FontSize) = (weight, width, size);
        Rows.Clear();
        Break(text);
        float widest = 0;
        foreach (var row in Rows) widest = Math.Max(widest, row.Width);
        Size = new(widest, Rows.Count * RowHeight);
    }

    void Break(ReadOnlySpan<char> text)
    {
        int begin = 0, at = 0;
        float width = 0;                                          // width of the text between begin and at
        while (at < text.Length)
        {
            if (text[at] == '\n')
            {
                Rows.Add(Line(text[begin..at]));
                (begin, width) = (++at, 0);
                continue;
            }
            int end = WordEnd(text, at);
            if (maxWidth <= 0)
            {
                at = end;
                continue;
            }
            float word = Line(text[at..end].TrimEnd(' ')).Width;
            if (width + word > maxWidth)                          // continue in the next row, after the part of a long word that fits
            {
                int fits = width > 0 ? 0 : LastFit(text[at..end]);
                Rows.Add(Line(fits > 0 ? text[begin..(at + fits)] : text[begin..at].TrimEnd(' ')));
                (begin, width) = (at += fits, 0);
                continue;
            }
            width += Line(text[at..end]).Width;
            at = end;
        }
        Rows.Add(Line(text[begin..]));
    }

    TextLine Line(ReadOnlySpan<char> text) => TextLines.Get(text, FontSize, weight);

    int WordEnd(ReadOnlySpan<char> text, int at)
    {
        if (maxWidth <= 0) return text[at..].IndexOf('\n') is >= 0 and var length ? at + length : text.Length;
        int end = at + 1;
        while (end < text.Length && text[end] != '\n' && text[end - 1] != ' ') end++;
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
            if (Line(word[..middle]).Width <= maxWidth) low = middle; else high = middle - 1;
        }
        return low;
    }
}
