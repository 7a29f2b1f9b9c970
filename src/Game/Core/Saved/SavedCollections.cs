using System.Globalization;
using System.Text.Json.Serialization;
using Game.Core.Tables;

namespace Game.Core.Saved;

/// <summary>Set of ids, in the order in which they were added.</summary>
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

/// <summary>A number per weapon, in the order in which they were added.</summary>
public class WeaponCounts : RecordPart
{
    [JsonInclude] internal Dictionary<int, int> values = [];

    public int Count => values.Count;
    public bool Contains(int weaponId) => values.ContainsKey(weaponId);

    /// <summary>Number for a weapon, or 0 if there is none.</summary>
    public int this[int weaponId] => values.GetValueOrDefault(weaponId);

    public void AddOrUpdate(int weaponId, int value) => values[weaponId] = value;

    internal void RemoveUnknown()
    {
        foreach (int weaponId in values.Keys) if (!WeaponTable.Instance.CanKill(weaponId)) values.Remove(weaponId);
    }

    /// <summary>Weapon with the highest number, or -1 if all are 0. The first of several equal ones wins.</summary>
    public int FindKeyOfMaxValue()
    {
        var (best, key) = (0, -1);
        foreach (var entry in values) if (entry.Value > best) (best, key) = (entry.Value, entry.Key);
        return key;
    }

    internal override IEnumerable<(string, long)> Entries => values.Select(static v => ($"{v.Key}", (long)v.Value));

    internal override void Set(string entry, long value)
    {
        if (int.TryParse(entry, NumberStyles.None, null, out int weaponId) && WeaponTable.Instance.CanKill(weaponId))
            AddOrUpdate(weaponId, (int)Math.Min(value, GameData.MaxValue));
    }
}

/// <summary>Consumables carried by the player. Initial amounts come from the weapon table.</summary>
public sealed class AmmoCounts : WeaponCounts
{
    internal override long StartOf(string entry) => int.TryParse(entry, NumberStyles.None, null, out int weaponId)
        ? WeaponTable.Instance.Get(weaponId).DefaultParameters.Ammo : 0;
}

/// <summary>Upgrade level per weapon, from 0.</summary>
public sealed class UpgradeLevels : WeaponCounts
{
    internal override IEnumerable<(string, long)> Entries => values.Select(static v => ($"{v.Key}", v.Value + 1L));
    internal override void Set(string entry, long value) => base.Set(entry, value - 1);
}

/// <summary>Completed missions with their stars.</summary>
public sealed class CompletedMissionsList : RecordPart
{
    [JsonInclude] internal Dictionary<int, int> stars = [];

    public int Count => stars.Count;
    public IEnumerable<int> Missions => stars.Keys;
    public bool Contains(int missionId) => stars.ContainsKey(missionId);

    /// <summary>Stars of a mission, or 0 if it isn't completed.</summary>
    public int this[int missionId] => stars.GetValueOrDefault(missionId);

    public void AddOrUpdate(int missionId, int earned) => stars[missionId] = earned;

    internal override IEnumerable<(string, long)> Entries => stars.Select(static m => ($"{m.Key}", m.Value + 1L));

    internal override void Set(string entry, long value)
    {
        if (byte.TryParse(entry, NumberStyles.None, null, out byte mission) && value is > 0 and < 100) stars[mission] = (int)value - 1;
    }
}
