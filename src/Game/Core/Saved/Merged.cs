using System.Reflection;
using Network.Service;

namespace Game.Core.Saved;

/// <summary>How a value merges when several devices have changed it.</summary>
public enum MergeRule
{
    /// <summary>Last write wins.</summary>
    Choice,

    /// <summary>Adds up the changes of all devices.</summary>
    Sum,

    /// <summary>Highest value wins, so that no progress or purchase is lost.</summary>
    Highest,
}

/// <summary>Marks a record value that is part of the synchronised <see cref="Progress"/>, with its key.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class MergedAttribute(string key, MergeRule how) : Attribute
{
    public string Key => key;
    public MergeRule How => how;
}

/// <summary>Part of the record with several values, such as one per gun, mission or texture.</summary>
public abstract class RecordPart
{
    /// <summary>All values, with the suffix of their entry's key.</summary>
    internal abstract IEnumerable<(string Entry, long Value)> Entries { get; }

    /// <summary>Sets a value received from elsewhere. Invalid ones are ignored.</summary>
    internal abstract void Set(string entry, long value);

    /// <summary>Initial value of a counted entry.</summary>
    internal virtual long StartOf(string entry) => 0;
}

/// <summary>All merged values of <see cref="GameData"/>, collected once by reflection.</summary>
static class MergedValues
{
    public readonly record struct Value(PropertyInfo Property, string Key, MergeRule How)
    {
        public object Of(GameData record) => Property.GetValue(record)!;
    }

    public static readonly Value[] All = [.. from property in typeof(GameData).GetProperties()
        let merged = property.GetCustomAttribute<MergedAttribute>() where merged is not null
        select new Value(property, merged.Key, merged.How)];

    static readonly Dictionary<string, Value> byKey = All.ToDictionary(static v => v.Key);

    /// <summary>Finds the value for an entry's key, and the key's remaining suffix.</summary>
    public static bool Find(string key, MergeRule how, out Value value, out string entry)
    {
        string name = Progress.NameOf(key);
        entry = key[name.Length..];
        return byKey.TryGetValue(name, out value) && value.How == how;
    }
}
