using System.Globalization;
using System.Text;
using Engine;
using Game.Core.Tables;

namespace Game.Core;

/// <summary>
/// Values for the placeholders {[VALUE]}, {[ROUND]}, {[GUNNAME]} and {[STATIC]} of a text. <paramref name="Static"/> is inserted without
/// translation: it may be a player's name.
/// </summary>
public readonly record struct TextValues(float Value = 0, int GunId = -1, int Round = 0, string Static = "");

/// <summary>
/// Translations by term, in the player's language. Missing translations fall back to English, unknown terms to the term itself. The text
/// for "TERM/1" is the singular, used when the value is 1.
/// </summary>
public static class Texts
{
    const string English = "en";

    /// <summary>Supported languages: codes and native names.</summary>
    public static readonly IReadOnlyDictionary<string, string> Languages =
        new Dictionary<string, string> { [English] = "English", ["de"] = "Deutsch" };

    static readonly Dictionary<string, NumberFormatInfo> numberFormats = new()
    {
        [English] = NumberFormatInfo.InvariantInfo,
        ["de"] = new() { NumberGroupSeparator = ".", NumberDecimalSeparator = "," },
    };

    static readonly PerWorld<Value<string>> language = new(CreateLanguage);
    static readonly Dictionary<string, Lazy<Dictionary<string, string>>> tables =
        Languages.Keys.ToDictionary(static code => code,
            static code => new Lazy<Dictionary<string, string>>(() => Read(TableFile.In($"texts-{code}"))));

    static Value<string> CreateLanguage()
    {
        var language = new Value<string>(English);
        language.Changed += static () => World.Current.Interface.Numbers = Numbers;
        return language;
    }

    /// <summary>Code of the current language, for controls. Displayed texts must be updated when it changes.</summary>
    public static Value<string> LanguageSetting => language.Value;

    /// <summary>Code of the current language. Codes that aren't in <see cref="Languages"/> are ignored.</summary>
    public static string Language
    {
        get => language.Value.Current;
        set { if (Languages.ContainsKey(value)) language.Value.Current = value; }
    }

    public static bool Knows(string term) => tables[English].Value.ContainsKey(term);

    /// <summary>True if a language has its own translation of a term.</summary>
    public static bool Has(string term, string code) => tables[code].Value.ContainsKey(term);

    public static string Of(string term) =>
        tables[Language].Value.GetValueOrDefault(term) ?? tables[English].Value.GetValueOrDefault(term) ?? term;

    public static string Of(string term, in TextValues values)
    {
        string text = values.Value == 1 && Knows(term + "/1") ? Of(term + "/1") : Of(term);
        if (!text.Contains("{[")) return text;
        return text
            .Replace("{[VALUE]}", values.Value.ToString("#,0.##", Numbers)).Replace("{[ROUND]}", Number(values.Round))
            .Replace("{[GUNNAME]}", Of(WeaponTable.Instance.Get(values.GunId).Name))
            .Replace("{[STATIC]}", values.Static);
    }

    /// <summary>The number format of the current language. Labels use it too.</summary>
    static NumberFormatInfo Numbers => numberFormats[Language];

    /// <summary>A whole number with the separators of the current language: 45,000 or 45.000.</summary>
    public static string Number(long number) => number.ToString("#,0", Numbers);

    /// <summary>Percentage in the current language, such as 5% or 5 %.</summary>
    public static string Percent(float percent) => Of("{[VALUE]}%", new(percent));

    /// <summary>Cleans a name or text from another player: removes control characters and shortens it.</summary>
    public static string PlainName(string name, int maxLength = 16)
    {
        string clean = string.Concat(name.EnumerateRunes().Where(IsVisible)).Trim();
        if (clean.Length <= maxLength) return clean;
        return clean[..(char.IsHighSurrogate(clean[maxLength - 1]) ? maxLength - 1 : maxLength)];
    }

    public static string FirstWord(string name) => name.IndexOf(' ') is > 0 and var end ? name[..end] : name;

    /// <summary>False for control characters, incomplete surrogate pairs and invisible letters.</summary>
    static bool IsVisible(Rune rune) => Rune.GetUnicodeCategory(rune) is not (UnicodeCategory.Control or UnicodeCategory.Format
        or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator or UnicodeCategory.OtherNotAssigned)
        && rune.Value is not (0xFFFD or 0x115F or 0x1160 or 0x2800 or 0x3164 or 0xFFA0);

    /// <summary>Merges translation files. A term may be in several files if the texts are the same.</summary>
    public static Dictionary<string, string> Read(IEnumerable<TableText> files)
    {
        var texts = new Dictionary<string, string>();
        foreach (var file in files)
            foreach (var (term, text) in file.Parse<Dictionary<string, string>>())
                file.Require(texts.TryAdd(term, text) || texts[term] == text,
                    $"says \"{text}\" for \"{term}\", and another file says \"{texts[term]}\"");
        return texts;
    }
}
