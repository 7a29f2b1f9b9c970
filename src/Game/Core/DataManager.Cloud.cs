using System.Globalization;
using Game.Core.Saved;
using Game.Core.Tables;

namespace Game.Core;

/// <summary>A copy of the record elsewhere, as texts by short keys. None is the normal case; the game never waits for one.</summary>
public interface ICloudDataset
{
    bool IsSignedIn { get; }
    void OnDataValueChanged(string key, string value);
}

/// <summary>The record's side of its copy elsewhere: changes go out one by one, a downloaded copy comes in as a whole.</summary>
public sealed partial class DataManager
{
    public ICloudDataset? Cloud { get; set; }

    public void OnDataChanged(string key, string value) { if (Cloud is { IsSignedIn: true } cloud) cloud.OnDataValueChanged(key, value); }

    /// <summary>A returning player's copy has arrived. What it holds wins over a fresh record.</summary>
    public void SetUserData(IReadOnlyDictionary<string, string> dataset)
    {
        var values = CloudValues.Read(dataset, World.Log.Warning);     // all of it is read before anything is given up
        ResetGameData(initName: false, isGuest: false);
        Merge(values);
    }

    /// <summary>The same player's copy: it wins for every key that it holds, the rest stays.</summary>
    public void RefreshUserDatabase(IReadOnlyDictionary<string, string> dataset) => Merge(CloudValues.Read(dataset, World.Log.Warning));

    void Merge(CloudValues values)
    {
        foreach (var apply in values.Changes) apply(Gamedata);
        SaveGameData(compulsory: true);
        RecordReplaced?.Invoke();
    }
}

/// <summary>What a downloaded copy changes in a record, key by key. A value that makes no sense is left out and reported.</summary>
sealed class CloudValues
{
    static readonly (string Key, Action<GameData, int> Set)[] numbers =
    [
        ("cash", (d, v) => d.Cash = v), ("gold", (d, v) => d.Gold = v), ("kill", (d, v) => d.Kills = v), ("win", (d, v) => d.Victories = v), ("dth", (d, v) => d.Deaths = v),
        ("gp", (d, v) => d.GamesPlayed = v), ("days", (d, v) => d.DayCount = v), ("med", (d, v) => d.MedKit = v), ("mDay", (d, v) => d.DbMaxDayCount = v),
        ("fUp", (d, v) => d.FreeGunUpgrade = v), ("xp", (d, v) => d.Experience = v), ("lvl", (d, v) => d.Level = Math.Clamp(v, 1, LevelDataHolder.Last)),
        ("dia", (d, v) => d.Diamond = v), ("country", (d, v) => d.CountryId = v),
    ];

    public List<Action<GameData>> Changes { get; } = [];

    public static CloudValues Read(IReadOnlyDictionary<string, string> dataset, Action<string> report)
    {
        var read = new CloudValues();

        void Take(string key, Func<string, Action<GameData>?> parse)
        {
            if (!dataset.TryGetValue(key, out string? text) || text == "") return;
            if (parse(text) is { } change) read.Changes.Add(change); else report($"The downloaded record has no sense under \"{key}\"; the present value stays.");
        }

        foreach (var (key, set) in numbers) Take(key, text => Number(text) is { } v ? d => set(d, v) : null);
        Take("lgdt", text => long.TryParse(text, out long v) && Date(v) is { } date ? d => d.LastGiftDateTime = date : null);
        Take("uGn", text => Ids(text) is { } ids ? d => { foreach (int id in ids) d.Unlockgun.AddOrUpdate(id); } : null);
        Take("rGn", text => Ids(text) is { } ids ? d => { foreach (int id in ids) d.RentgunsList.AddOrUpdate(id); } : null);
        Take("wc", text => Ids(text) is { } ids ? d => d.WonCountries = ids : null);
        Take("pItems", text => PlayerItemDataContainer.FromText(text) is { } items ? d => d.PlayerItems = items : null);
        Take("missions", text => CompletedMissionsList.FromText(text) is { } missions ? d => d.CompletedMissions = missions : null);
        foreach (var weapon in WeaponUpgradeDataHolder.Instance.All)
        {
            int id = weapon.WeaponId;
            Take($"ul{id}", text => Number(text) is { } v ? d => d.UpgradeLevel.AddOrUpdate(id, v) : null);
            Take($"ac{id}", text => Number(text) is { } v ? d => d.AmmoCount.AddOrUpdate(id, v) : null);
            Take($"kc{id}", text => Number(text) is { } v ? d => d.KillCount.AddOrUpdate(id, v) : null);
        }
        return read;
    }

    static int? Number(string text) => int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int n) ? n : null;

    static DateTime? Date(long binary)
    {
        try { return DateTime.FromBinary(binary); }
        catch (ArgumentException) { return null; }
    }

    static List<int>? Ids(string text)
    {
        var ids = new List<int>();
        foreach (string part in text.Split(',', StringSplitOptions.RemoveEmptyEntries)) { if (!byte.TryParse(part, out byte id)) return null; ids.Add(id); }
        return ids;
    }
}
