using System.Globalization;
using System.Reflection;
using Engine;

namespace Game.Core.Saved;

/// <summary>
/// Gives a value of the record a short key: each change is told under it, and a copy of the record that is kept elsewhere brings
/// the value back under it. Screens that show the value hear of it under a name of their own.
/// </summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class ToldAttribute(string key, string shown = "", Of with = Of.Theirs) : Attribute
{
    public string Key => key;
    public string Shown => shown;

    /// <summary>What becomes of it when this computer and another have both changed it.</summary>
    public Of With => with;

    /// <summary>A number never leaves these bounds. Two that are within them can be added without an overflow.</summary>
    public int Least { get; set; }
    public int Most { get; set; } = Plenty;
    public const int Plenty = 1_000_000_000;

    /// <summary>A list that comes from elsewhere takes the place of the one here; others are put together.</summary>
    public bool Replaced { get; set; }
}

/// <summary>What counts when two computers have changed the same value without knowing of each other.</summary>
public enum Of
{
    /// <summary>The copy's value.</summary>
    Theirs,

    /// <summary>What both have added and taken.</summary>
    Both,
    Better,

    /// <summary>The value of the computer that has had the latest gift.</summary>
    LaterGift,
}

/// <summary>A part of the record that tells of its own changes.</summary>
public abstract class RecordPart
{
    DataManager? listener;

    /// <summary>Whose they are it learns when it becomes part of a record.</summary>
    internal ToldAttribute Names { get; private set; } = ToldValues.Nothing;

    internal void TellTo(DataManager? listener, ToldAttribute names) => (this.listener, Names) = (listener, names);

    /// <summary>The whole part, or one entry of it.</summary>
    protected void Tell(string text, string entry = "") => listener.IfExists()?.OnDataChanged(Names.Key + entry, text);

    /// <summary>All of it, as it would be told.</summary>
    internal abstract IEnumerable<(string Entry, string Text)> All();

    /// <summary>What two computers have made of it, put together. Not asked for where numbers will do.</summary>
    internal virtual string Join(string mine, string theirs) => theirs;

    /// <summary>Takes over what a copy elsewhere has told. False, and nothing has changed, when it makes no sense.</summary>
    internal abstract bool Take(string entry, string text);

    /// <summary>Ids with a mark between them; null when one is none.</summary>
    protected static List<byte>? Ids(string text, char mark)
    {
        var ids = new List<byte>();
        foreach (string part in text.Split(mark, StringSplitOptions.RemoveEmptyEntries))
        {
            if (!byte.TryParse(part, NumberStyles.None, CultureInfo.InvariantCulture, out byte id)) return null;
            ids.Add(id);
        }
        return ids;
    }
}

/// <summary>The values of the record that have a key, found once.</summary>
static class ToldValues
{
    static readonly char[] digits = [.. "0123456789"];
    static readonly (PropertyInfo Property, ToldAttribute Names)[] all =
        [.. from p in typeof(GameData).GetProperties()
            let names = p.GetCustomAttribute<ToldAttribute>() where names is not null select (p, names)];
    static readonly Dictionary<string, ToldAttribute> names = all.ToDictionary(static v => v.Property.Name, static v => v.Names);
    static readonly Dictionary<string, PropertyInfo> properties = all.ToDictionary(static v => v.Names.Key, static v => v.Property);

    public static ToldAttribute NamesOf(string property) => names[property];

    public static void Listen(GameData record, DataManager? listener)
    {
        foreach (var (property, names) in all) if (property.GetValue(record) is RecordPart part) part.TellTo(listener, names);
    }

    public static string Text(object value) => value switch
    {
        DateTime date => $"{date.ToBinary()}",
        bool yes => yes ? "1" : "0",
        _ => $"{value}",
    };

    public static ToldAttribute NamesAt(string key) =>
        properties.TryGetValue(key.TrimEnd(digits), out var property) ? names[property.Name] : Nothing;
    public static readonly ToldAttribute Nothing = new("");

    public static RecordPart? PartAt(GameData record, string key) =>
        properties.GetValueOrDefault(key.TrimEnd(digits))?.GetValue(record) as RecordPart;

    /// <summary>
    /// The whole record as a copy elsewhere has it. What is on rent is not in it: only the device that rented it knows until when.
    /// </summary>
    public static Dictionary<string, string> All(GameData record)
    {
        var texts = new Dictionary<string, string>();
        foreach (var (property, names) in all)
        {
            object value = property.GetValue(record)!;
            if (value == record.RentgunsList) continue;
            if (value == record.Unlockgun)
                texts[names.Key] = string.Join(',', record.Unlockgun.Values.Where(gun => !record.RentgunsList.Contains(gun)));
            else if (value is RecordPart part) foreach (var (entry, text) in part.All()) texts[names.Key + entry] = text;
            else texts[names.Key] = Text(value);
        }
        return texts;
    }

    /// <summary>Sets what a copy elsewhere holds under a key. False, and nothing has changed, when the text makes no sense there.</summary>
    public static bool Take(GameData record, string key, string text)
    {
        string name = key.TrimEnd(digits);                   // values of one weapon end in its id
        if (!properties.TryGetValue(name, out var property)) return true;
        object? value = property.GetValue(record);
        if (value is RecordPart part) return part.Take(key[name.Length..], text);
        value = value switch
        {
            string => Texts.PlainName(text) is not "" and var plain ? plain : null,
            DateTime => Date(text),
            bool => text is "1" or "0" ? text == "1" : null,
            _ => int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int n)
                && names[property.Name] is var bounds && n >= bounds.Least && n <= bounds.Most ? n : null,
        };
        if (value is null) return false;
        property.SetValue(record, value);
        return true;
    }

    public static DateTime? Date(string text)
    {
        if (!long.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out long binary)) return null;
        try { return DateTime.FromBinary(binary); }
        catch (ArgumentException) { return null; }
    }
}
