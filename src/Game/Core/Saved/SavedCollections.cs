using System.Globalization;
using System.Text.Json.Serialization;
using Game.Core.Tables;

namespace Game.Core.Saved;

/// <summary>Ids, each once, in the order in which they came. Each change tells the whole list.</summary>
public sealed class ObservableIntList : RecordPart
{
    [JsonInclude] internal List<int> ids = [];

    public ObservableIntList(params ReadOnlySpan<int> ids) => this.ids.AddRange(ids);

    [JsonConstructor] public ObservableIntList() { }

    public IReadOnlyList<int> Values => ids;
    public int Count => ids.Count;
    public bool Contains(int id) => ids.Contains(id);

    public void Add(int id)
    {
        if (Contains(id)) return;
        ids.Add(id);
        Tell(ToString());
    }

    public void Remove(int id) { if (ids.Remove(id)) Tell(ToString()); }

    public override string ToString() => string.Join(',', ids);

    internal override IEnumerable<(string, string)> All() => [("", ToString())];

    internal override string Join(string mine, string theirs) => string.Join(',', theirs.Split(',').Union(mine.Split(',')));

    /// <summary>Nobody loses a gun that he has: the ids are added to those that are here. What a player has won counts as told.</summary>
    internal override bool Take(string entry, string text)
    {
        if (Ids(text, ',') is not { } told) return false;
        if (Names.Replaced) ids.Clear();
        foreach (byte id in told) Add(id);
        return true;
    }
}

/// <summary>A number for each weapon, in the order in which they came. Each change tells that weapon's number.</summary>
public sealed class IntValuedDictionary : RecordPart
{
    [JsonInclude] internal Dictionary<int, int> values = [];

    public int Count => values.Count;
    public bool Contains(int weaponId) => values.ContainsKey(weaponId);

    /// <summary>0 for an unknown weapon.</summary>
    public int this[int weaponId] => values.GetValueOrDefault(weaponId);

    public void AddOrUpdate(int weaponId, int value)
    {
        values[weaponId] = value;
        Tell($"{value}", $"{weaponId}");
    }

    /// <summary>The weapon with the largest number, of equals the first; -1 when none is above 0.</summary>
    public int FindKeyOfMaxValue()
    {
        var (best, key) = (0, -1);
        foreach (var entry in values) if (entry.Value > best) (best, key) = (entry.Value, entry.Key);
        return key;
    }

    internal override IEnumerable<(string, string)> All() => values.Select(static v => ($"{v.Key}", $"{v.Value}"));

    internal override bool Take(string entry, string text)
    {
        if (!int.TryParse(entry, out int weaponId) || !WeaponUpgradeDataHolder.Instance.Has(weaponId)) return false;
        if (!int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int value)) return false;
        if (value is < -1 or > ToldAttribute.Plenty) return false;
        AddOrUpdate(weaponId, value);
        return true;
    }
}

/// <summary>The missions that were completed, with the stars earned.</summary>
public sealed class CompletedMissionsList : RecordPart
{
    [JsonInclude] internal Dictionary<int, int> stars = [];

    public int Count => stars.Count;
    public IEnumerable<int> Missions => stars.Keys;
    public bool Contains(int missionId) => stars.ContainsKey(missionId);

    /// <summary>0 for a mission that was not completed.</summary>
    public int this[int missionId] => stars.GetValueOrDefault(missionId);

    public void AddOrUpdate(int missionId, int earned)
    {
        stars[missionId] = earned;
        Tell(ToString());
    }

    public override string ToString() => string.Join(',', stars.Select(static m => $"{m.Key}-{m.Value}"));
    internal override IEnumerable<(string, string)> All() => [("", ToString())];

    /// <summary>Each mission with the better result.</summary>
    internal override string Join(string mine, string theirs)
    {
        if (Read(theirs) is not { } told) return mine;
        foreach (var (mission, earned) in Read(mine) ?? []) told[mission] = Math.Max(earned, told.GetValueOrDefault(mission));
        return string.Join(',', told.Select(static m => $"{m.Key}-{m.Value}"));
    }

    internal override bool Take(string entry, string text)
    {
        if (Read(text) is not { } told) return false;
        stars = told;
        return true;
    }

    static Dictionary<int, int>? Read(string text)
    {
        var told = new Dictionary<int, int>();
        foreach (string mission in text.Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            if (Ids(mission, '-') is not [var id, var earned]) return null;
            told.TryAdd(id, earned);
        }
        return told;
    }
}
