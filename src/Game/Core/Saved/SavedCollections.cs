using System.Globalization;
using System.Text.Json.Serialization;
using Game.Core.Tables;

namespace Game.Core.Saved;

/// <summary>Ids, each once, in the order in which they were added.</summary>
public sealed class IntList : RecordPart
{
    [JsonInclude] internal List<int> ids = [];

    public IntList(params ReadOnlySpan<int> ids) => this.ids.AddRange(ids);

    [JsonConstructor] public IntList() { }

    public IReadOnlyList<int> Values => ids;
    public int Count => ids.Count;
    public bool Contains(int id) => ids.Contains(id);

    public void Add(int id) { if (!Contains(id)) ids.Add(id); }
    public void Remove(int id) => ids.Remove(id);

    public override string ToString() => string.Join(',', ids);

    internal override IEnumerable<(string, long)> Entries => ids.Select(static id => ($"{id}", 1L));

    internal override void Set(string entry, long value) { if (byte.TryParse(entry, NumberStyles.None, null, out byte id)) Add(id); }
}

/// <summary>A number for each weapon, in the order in which they were added.</summary>
public class WeaponCounts : RecordPart
{
    [JsonInclude] internal Dictionary<int, int> values = [];

    public int Count => values.Count;
    public bool Contains(int weaponId) => values.ContainsKey(weaponId);

    /// <summary>0 for an unknown weapon.</summary>
    public int this[int weaponId] => values.GetValueOrDefault(weaponId);

    public void AddOrUpdate(int weaponId, int value) => values[weaponId] = value;

    /// <summary>The weapon with the largest number, of equals the first; -1 when none is above 0.</summary>
    public int FindKeyOfMaxValue()
    {
        var (best, key) = (0, -1);
        foreach (var entry in values) if (entry.Value > best) (best, key) = (entry.Value, entry.Key);
        return key;
    }

    internal override IEnumerable<(string, long)> Entries => values.Select(static v => ($"{v.Key}", (long)v.Value));

    internal override void Set(string entry, long value)
    {
        if (int.TryParse(entry, NumberStyles.None, null, out int weaponId) && WeaponUpgradeDataHolder.Instance.Has(weaponId))
            AddOrUpdate(weaponId, (int)Math.Min(value, GameData.Most));
    }
}

/// <summary>What a player carries of each kind. It begins with what the table of weapons gives everybody.</summary>
public sealed class AmmoCounts : WeaponCounts
{
    internal override long StartOf(string entry) => int.TryParse(entry, NumberStyles.None, null, out int weaponId)
        ? WeaponUpgradeDataHolder.Instance.GetWeaponUpgradeDataOf(weaponId).DefaultParameters.DefaultAmmo : 0;
}

/// <summary>The upgrade level of each weapon, from 0.</summary>
public sealed class UpgradeLevels : WeaponCounts
{
    internal override IEnumerable<(string, long)> Entries => values.Select(static v => ($"{v.Key}", v.Value + 1L));
    internal override void Set(string entry, long value) => base.Set(entry, value - 1);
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

    public void AddOrUpdate(int missionId, int earned) => stars[missionId] = earned;

    internal override IEnumerable<(string, long)> Entries => stars.Select(static m => ($"{m.Key}", m.Value + 1L));

    internal override void Set(string entry, long value)
    {
        if (byte.TryParse(entry, NumberStyles.None, null, out byte mission) && value is > 0 and < 100) stars[mission] = (int)value - 1;
    }
}
