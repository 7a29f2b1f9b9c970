using System.Globalization;
using System.Text;
using Engine;
using Game.Core.Tables;

namespace Game.Core;

/// <summary>
/// Values for the placeholders {[VALUE]}, {[ROUND]}, {[GUNNAME]} and {[STATIC]} of a text. <paramref name="Static"/> is inserted as it
/// is: it may be a player's name.
/// </summary>
public readonly record struct TextValues(float Value = 0, int GunId = -1, int Round = 0, string Static = "");

/// <summary>
/// Everything that is shown, by term, in the player's language. A term that a language lacks is shown in English, and one
/// that nobody knows as it is. The text for "TERM/1" replaces that of "TERM" when its value is 1.
/// </summary>
public static class Texts
{
    const string First = "en";

    /// <summary>The languages by their codes, with the name that their speakers use.</summary>
    public static readonly IReadOnlyDictionary<string, string> Languages =
        new Dictionary<string, string> { [First] = "English", ["de"] = "Deutsch" };

    static readonly Dictionary<string, NumberFormatInfo> numberFormats = new()
    {
        [First] = NumberFormatInfo.InvariantInfo,
        ["de"] = new() { NumberGroupSeparator = ".", NumberDecimalSeparator = "," },
    };

    static readonly PerWorld<string> language = new(static () => First);
    static readonly PerWorld<Action?> changed = new();
    static readonly Dictionary<string, Lazy<Dictionary<string, string>>> tables =
        Languages.Keys.ToDictionary(static code => code,
            static code => new Lazy<Dictionary<string, string>>(() => Read(TableFile.In($"texts-{code}"))));

    /// <summary>The words on screen are to be read anew.</summary>
    public static event Action? LanguageChanged { add => changed.Value += value; remove => changed.Value -= value; }

    /// <summary>A code of <see cref="Languages"/>; others are ignored.</summary>
    public static string Language
    {
        get => language.Value;
        set
        {
            if (value == Language || !Languages.ContainsKey(value)) return;
            language.Value = value;
            World.Current.Interface.Numbers = numberFormats[value];
            changed.Value?.Invoke();
        }
    }

    public static bool Knows(string term) => tables[First].Value.ContainsKey(term);

    /// <summary>Whether a language has a text of its own for a term.</summary>
    public static bool Has(string term, string code) => tables[code].Value.ContainsKey(term);

    public static string Of(string term) =>
        tables[Language].Value.GetValueOrDefault(term) ?? tables[First].Value.GetValueOrDefault(term) ?? term;

    public static string Of(string term, in TextValues values)
    {
        string text = values.Value == 1 && Knows(term + "/1") ? Of(term + "/1") : Of(term);
        if (!text.Contains("{[")) return text;
        return text
            .Replace("{[VALUE]}", values.Value.ToString("#,0.##", Numbers)).Replace("{[ROUND]}", Number(values.Round))
            .Replace("{[GUNNAME]}", Of(WeaponUpgradeDataHolder.Instance.GetWeaponUpgradeDataOf(values.GunId).Name))
            .Replace("{[STATIC]}", values.Static);
    }

    /// <summary>The number format of the current language. Labels use it too.</summary>
    static NumberFormatInfo Numbers => numberFormats[Language];

    /// <summary>A whole number with the separators of the current language: 45,000 or 45.000.</summary>
    public static string Number(long number) => number.ToString("#,0", Numbers);

    /// <summary>5% or 5 %, depending on the language.</summary>
    public static string Percent(float percent) => Of("{[VALUE]}%", new(percent));

    /// <summary>Names and lines from others may hold anything: what only steers a text goes, long ones are cut.</summary>
    public static string PlainName(string name, int most = 16)
    {
        string clean = string.Concat(name.EnumerateRunes().Where(Shows)).Trim();
        if (clean.Length <= most) return clean;
        return clean[..(char.IsHighSurrogate(clean[most - 1]) ? most - 1 : most)];
    }

    /// <summary>Not what steers a text, half a letter, or a letter that is made to be empty.</summary>
    static bool Shows(Rune letter) => Rune.GetUnicodeCategory(letter) is not (UnicodeCategory.Control or UnicodeCategory.Format
        or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator or UnicodeCategory.OtherNotAssigned)
        && letter.Value is not (0xFFFD or 0x115F or 0x1160 or 0x2800 or 0x3164 or 0xFFA0);

    /// <summary>Each room of the game has its own file. A term may stand in several, as long as they agree.</summary>
    public static Dictionary<string, string> Read(IEnumerable<TableText> files)
    {
        var texts = new Dictionary<string, string>();
        foreach (var file in files)
            foreach (var (term, text) in file.Parse<Dictionary<string, string>>())
                file.Demand(texts.TryAdd(term, text) || texts[term] == text,
                    $"says \"{text}\" for \"{term}\", and another file says \"{texts[term]}\"");
        return texts;
    }
}
