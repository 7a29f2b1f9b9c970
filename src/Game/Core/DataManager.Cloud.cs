using Game.Core.Saved;

namespace Game.Core;

/// <summary>A copy of the record elsewhere, as texts by short keys. None is the normal case; the game never waits for one.</summary>
public interface ICloudDataset
{
    bool IsSignedIn { get; }
    void OnDataValueChanged(string key, string value);
}

/// <summary>A country in the contest of countries, and the kills of its players.</summary>
public readonly record struct CountryScore(int CountryId, int Score);

/// <summary>The record's side of its copy elsewhere: changes go out one by one, a downloaded copy comes in as a whole.</summary>
public sealed partial class DataManager
{
    public ICloudDataset? Cloud { get; set; }

    internal void OnDataChanged(string key, string value) { if (Cloud is { IsSignedIn: true } cloud) cloud.OnDataValueChanged(key, value); }

    /// <summary>
    /// A returning player has signed in, and this is his copy: it counts over fresh values. Guns on rent stay behind, since only
    /// the device that rented them knows until when.
    /// </summary>
    public void SetUserData(IReadOnlyDictionary<string, string> dataset)
    {
        Replace(new GameData { PlayerName = Gamedata.PlayerName });
        Merge(dataset);
        foreach (int gun in Gamedata.RentgunsList.Values.ToArray())
        {
            Gamedata.RentgunsList.Remove(gun);
            Gamedata.Unlockgun.Remove(gun);
        }
        SaveGameData(compulsory: true);
        RecordReplaced?.Invoke();
    }

    /// <summary>The same player's copy: it counts for every key that it holds, the rest stays.</summary>
    public void RefreshUserDatabase(IReadOnlyDictionary<string, string> dataset)
    {
        int[] known = [.. Gamedata.CompletedMissions.Missions];
        Merge(dataset);
        if (Gamedata.CompletedMissions.Missions.Except(known).ToArray() is { Length: > 0 } news) MissionsCompletedElsewhere?.Invoke(news);
        SaveGameData(compulsory: true);
    }

    /// <summary>On another computer of the same player.</summary>
    public event Action<int[]>? MissionsCompletedElsewhere;

    /// <summary>All that a copy elsewhere should hold now.</summary>
    public Dictionary<string, string> ToldData => ToldValues.All(Gamedata);

    /// <summary>Others have changed the copy while this record went on, too: both count. Before it, both had the same.</summary>
    public void JoinUserData(IReadOnlyDictionary<string, string> before, IReadOnlyDictionary<string, string> news) =>
        RefreshUserDatabase(Merging.Join(Gamedata, before, news));

    void Merge(IReadOnlyDictionary<string, string> dataset)
    {
        foreach (var (key, text) in dataset)
            if (text != "" && !ToldValues.Take(Gamedata, key, text))
                World.Log.Warning($"The downloaded record has no sense under \"{key}\". The present value stays.");
    }

    // ---- the contest of countries, as last heard ----

    /// <summary>The best first.</summary>
    public CountryScore[] TopTenCountries
    {
        get => LoadData<CountryScore[]>("topTenCountries", true) ?? [];
        set => SaveData(value, "topTenCountries", true);
    }

    public int OwnCountryScore { get => LoadData<int>("ownCountryScore", true); set => SaveData(value, "ownCountryScore", true); }
    public int OwnCountryRank { get => LoadData<int>("ownCountryRank", true); set => SaveData(value, "ownCountryRank", true); }
}
