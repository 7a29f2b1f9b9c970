using System.Text.Json;
using System.Text.Json.Serialization;

namespace Game.Core.Saved;

/// <summary>Hears of every change of the record: what screens show, and what a copy elsewhere keeps.</summary>
public interface IRecordChanges
{
    void OnPropertyValueChanged(string propertyName, object value);

    /// <summary>Under a short key, as text.</summary>
    void OnDataChanged(string key, string value);
}

/// <summary>A number for each weapon. It tells of each change under its prefix and the weapon's id.</summary>
[JsonConverter(typeof(IntValuedDictionaryFormat))]
public sealed class IntValuedDictionary
{
    readonly List<KeyValuePair<int, int>> entries = [];
    IRecordChanges? changes;
    string prefix = "";

    public IReadOnlyList<KeyValuePair<int, int>> Entries => entries;
    public int Count => entries.Count;

    internal void Initialize(string propertyPrefix, IRecordChanges? listener) => (prefix, changes) = (propertyPrefix, listener);

    int IndexOf(int key) => entries.FindIndex(e => e.Key == key);

    public bool Contains(int key) => IndexOf(key) >= 0;

    /// <summary>0 for an unknown key; setting an unknown key changes nothing.</summary>
    public int this[int key]
    {
        get => IndexOf(key) is >= 0 and var i ? entries[i].Value : 0;
        set { if (Contains(key)) AddOrUpdate(key, value); }
    }

    public void Add(int key, int value) { if (!Contains(key)) AddOrUpdate(key, value); }

    public void AddOrUpdate(int key, int value)
    {
        var entry = new KeyValuePair<int, int>(key, value);
        if (IndexOf(key) is >= 0 and var i) entries[i] = entry; else entries.Add(entry);
        changes?.OnDataChanged($"{prefix}{key}", $"{value}");
    }

    public void Remove(int key) => entries.RemoveAll(e => e.Key == key);

    /// <summary>-1 when no value is above 0; of equals the first.</summary>
    public int FindKeyOfMaxValue()
    {
        var (best, key) = (0, -1);
        foreach (var entry in entries) if (entry.Value > best) (best, key) = (entry.Value, entry.Key);
        return key;
    }

    public void MakeAllEntriesDirty() { foreach (var entry in entries) changes?.OnDataChanged($"{prefix}{entry.Key}", $"{entry.Value}"); }
}

/// <summary>A list of ids that tells of each change with its whole content.</summary>
[JsonConverter(typeof(ObservableIntListFormat))]
public sealed class ObservableIntList
{
    readonly List<int> values = [];
    IRecordChanges? changes;
    string name = "";

    public IReadOnlyList<int> Values => values;
    public int Count => values.Count;
    public int this[int index] => values[index];

    internal void Initialize(string propertyName, IRecordChanges? listener) => (name, changes) = (propertyName, listener);

    /// <summary>Fills an empty list without telling.</summary>
    internal void Default(params ReadOnlySpan<int> ids) { if (values.Count == 0) values.AddRange(ids); }

    public bool Contains(int value) => values.Contains(value);

    public void AddOrUpdate(int value)
    {
        if (!Contains(value)) values.Add(value);
        Tell();
    }

    public void Remove(int value) { if (values.Remove(value)) Tell(); }
    public void Clear() => values.Clear();

    void Tell() => changes?.OnDataChanged(name, ToString());

    public override string ToString() => string.Join(',', values);
}

sealed class IntValuedDictionaryFormat : JsonConverter<IntValuedDictionary>
{
    public override IntValuedDictionary Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
    {
        var read = new IntValuedDictionary();
        foreach (int[] pair in JsonSerializer.Deserialize<int[][]>(ref reader, options) ?? []) if (pair.Length == 2) read.Add(pair[0], pair[1]);
        return read;
    }

    public override void Write(Utf8JsonWriter writer, IntValuedDictionary value, JsonSerializerOptions options) =>
        JsonSerializer.Serialize(writer, value.Entries.Select(e => (int[])[e.Key, e.Value]), options);
}

sealed class ObservableIntListFormat : JsonConverter<ObservableIntList>
{
    public override ObservableIntList Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
    {
        var read = new ObservableIntList();
        read.Default(JsonSerializer.Deserialize<int[]>(ref reader, options) ?? []);
        return read;
    }

    public override void Write(Utf8JsonWriter writer, ObservableIntList value, JsonSerializerOptions options) => JsonSerializer.Serialize(writer, value.Values, options);
}
