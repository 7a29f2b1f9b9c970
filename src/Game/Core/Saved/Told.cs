using System.Globalization;
using System.Reflection;
using Engine;

namespace Game.Core.Saved;

/// <summary>
/// Gives a value of the record a short key: each change is told under it, and a copy of the record that is kept elsewhere brings
/// the value back under it. Screens that show the value hear of it under a name of their own.
/// </summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class ToldAttribute(string key, string shown = "") : Attribute
{
    public string Key => key;
    public string Shown => shown;
}

/// <summary>A part of the record that tells of its own changes.</summary>
public abstract class RecordPart
{
    DataManager? listener;
    string key = "";

    internal void TellTo(DataManager? listener, string key) => (this.listener, this.key) = (listener, key);

    /// <summary>The whole part, or one entry of it.</summary>
    protected void Tell(string text, string entry = "") => listener.IfExists()?.OnDataChanged(key + entry, text);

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
        foreach (var (property, names) in all) if (property.GetValue(record) is RecordPart part) part.TellTo(listener, names.Key);
    }

    public static string Text(object value) => value is DateTime date ? $"{date.ToBinary()}" : $"{value}";

    /// <summary>Sets what a copy elsewhere holds under a key. False, and nothing has changed, when the text makes no sense there.</summary>
    public static bool Take(GameData record, string key, string text)
    {
        string name = key.TrimEnd(digits);                   // values of one weapon end in its id
        if (!properties.TryGetValue(name, out var property)) return true;
        object? value = property.GetValue(record);
        if (value is RecordPart part) return part.Take(key[name.Length..], text);
        value = value is DateTime ? Date(text)
            : int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int n) ? n : null;
        if (value is null) return false;
        property.SetValue(record, value);
        return true;
    }

    static DateTime? Date(string text)
    {
        if (!long.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out long binary)) return null;
        try { return DateTime.FromBinary(binary); }
        catch (ArgumentException) { return null; }
    }
}
