using System.Text;

namespace Server;

/// <summary>Sanitizes text from clients, so that it is safe to show and every database accepts it.</summary>
static class PlainText
{
    /// <summary>Removes control characters and incomplete surrogate pairs. Keeps at most <paramref name="most"/> characters.</summary>
    public static string Sanitize(string text, int most)
    {
        var plain = new StringBuilder();
        foreach (var rune in text.EnumerateRunes())
        {
            if (Rune.IsControl(rune) || rune == Rune.ReplacementChar) continue;
            if (plain.Length + rune.Utf16SequenceLength > most) break;
            plain.Append(rune.ToString());
        }
        return plain.ToString();
    }

    public static bool Is(string text, int most) => Sanitize(text, most) == text;
}
