using System.Reflection;
using Network.Service;

namespace Game.Core.Saved;

/// <summary>How the copies of a value merge when several devices have changed it.</summary>
public enum As
{
    /// <summary>The latest choice wins.</summary>
    Choice,

    /// <summary>Everything that any device has added and spent counts.</summary>
    Sum,

    /// <summary>The highest value wins, so nothing that was reached or bought is lost.</summary>
    Highest,
}

/// <summary>A value of the record that belongs to the player's <see cref="Progress"/>, with its key there.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class MergedAttribute(string key, As how) : Attribute
{
    public string Key => key;
    public As How => how;
}

/// <summary>A part of the record that holds several values: one for each gun, mission or texture.</summary>
public abstract class RecordPart
{
    /// <summary>All values, each with what follows the part's key in the entry's.</summary>
    internal abstract IEnumerable<(string Entry, long Value)> Entries { get; }

    /// <summary>Takes a value that came from elsewhere. One without meaning changes nothing.</summary>
    internal abstract void Set(string entry, long value);

    /// <summary>The value of a new player, for entries that are counted.</summary>
    internal virtual long StartOf(string entry) => 0;
}

/// <summary>The merged values of <see cref="GameData"/>, found once by reflection.</summary>
static class MergedValues
{
    public readonly record struct Value(PropertyInfo Property, string Key, As How)
    {
        public object Of(GameData record) => Property.GetValue(record)!;
    }

    public static readonly Value[] All = [.. from property in typeof(GameData).GetProperties()
        let merged = property.GetCustomAttribute<MergedAttribute>() where merged is not null
        select new Value(property, merged.Key, merged.How)];

    static readonly Dictionary<string, Value> byKey = All.ToDictionary(static v => v.Key);

    /// <summary>The value that an entry belongs to, and what follows the value's key in that of the entry.</summary>
    public static bool Find(string key, As how, out Value value, out string entry)
    {
        string name = Progress.NameOf(key);
        entry = key[name.Length..];
        return byKey.TryGetValue(name, out value) && value.How == how;
    }
}
