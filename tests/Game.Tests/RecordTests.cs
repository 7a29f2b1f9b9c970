using Content;
using Engine;
using Game.Core;
using Game.Core.Saved;

namespace Tests;

/// <summary>The player's record: what it begins with, what it tells, and what survives.</summary>
public sealed class RecordTests : GameTest
{
    static RecordTests() => GameContent.Offer();

    sealed class Elsewhere : ICloudDataset
    {
        public readonly List<string> Heard = [];
        public bool IsSignedIn { get; set; } = true;
        public void OnDataValueChanged(string key, string value) => Heard.Add($"{key}={value}");
    }

    DataManager Start()
    {
        World.Find("data")?.Destroy();
        World.Step(0);
        return World.Add("data").Attach(new DataManager());
    }

    [Fact]
    public void A_saved_record_comes_back_whole_and_tells_nobody_while_it_is_read()
    {
        var data = Start();
        var record = data.Gamedata;
        Assert.Matches("^Player[0-9]{4}$", record.PlayerName);
        Assert.Equal([0, 3, 22, 4], record.Unlockgun.Values);
        (record.Cash, record.Gold, record.Level, record.CountryId, record.EquippedPrimaryGunId) = (1234, 56, 7, 4, 3);
        record.LastGiftDateTime = new DateTime(2030, 5, 6, 7, 8, 9, DateTimeKind.Local);
        record.Unlockgun.Add(12);
        record.UpgradeLevel.AddOrUpdate(0, 2);
        data.Device.GameSettings.AutoFire = false;
        record.PlayerItems.Equip(2);
        record.CompletedMissions.AddOrUpdate(1, 3);
        record.Pending2XClaims.Add(new(TwoXClaimType.LevelUpgrade, 7, 100, 10, 1, 0));
        data.SaveGameData(compulsory: false);

        var again = Start();
        var copy = new Elsewhere();
        again.Cloud = copy;
        Assert.Equivalent(record, again.Gamedata, strict: true);
        Assert.False(again.Device.GameSettings.AutoFire);
        Assert.NotSame(record, again.Gamedata);
        Assert.Equal(2, again.GetEquippedPlayerCombinationId());
        Assert.Equal((2, -1), (again.Gamedata.GetUpgradeLevel(0), again.Gamedata.GetUpgradeLevel(3)));
        Assert.Empty(copy.Heard);
    }

    [Fact]
    public void A_record_that_nobody_understands_is_kept_beside_the_new_one()
    {
        Start().SaveData("{ \"Cash\": \"much\" }", "gamedata", usePreferencesStore: true);
        var data = Start();
        Assert.Equal(0, data.Gamedata.Cash);
        data.SaveGameData(compulsory: true);
        string aside = Assert.Single(World.Storage.Reports).Split('"')[1];
        Assert.Contains("much", data.LoadData<string>(aside, usePreferencesStore: true));
    }

    [Fact]
    public void Changes_are_told_under_their_names()
    {
        var data = Start();
        var copy = new Elsewhere();
        data.Cloud = copy;
        var shown = new List<string>();
        data.PropertyValueChanged += (name, value) => shown.Add($"{name}={value}");
        var record = data.Gamedata;
        record.Cash = -50;
        record.AddKillCount(29, 1);
        record.AddKillCount(29, 1);
        record.Unlockgun.Remove(3);
        record.Unlockgun.Add(0);                                   // he has it already
        record.CompletedMissions.AddOrUpdate(1, 3);
        record.CompletedMissions.AddOrUpdate(2, 1);
        record.PlayerItems.Equip(1);
        Assert.Equal(["cash=0", "29Kill=1", "29Kill=2"], shown);
        Assert.Equal(["cash=0", "kc29=1", "kc29=2", "uGn=0,22,4", "missions=1-3", "missions=1-3,2-1",
            "pItems=1:1:1,2:0:2,3:0:3;1-2-3-4-5-6-7-8-9-10-11-12-13-14"], copy.Heard);
    }

    [Fact]
    public void What_was_told_elsewhere_brings_another_device_to_the_same_record()
    {
        var told = new Elsewhere();
        var data = Start();
        data.Cloud = told;
        var record = data.Gamedata;
        (record.Cash, record.Diamond, record.Level, record.Kills) = (900, 12, 5, 77);
        record.LastGiftDateTime = new DateTime(2030, 5, 6, 7, 8, 9, DateTimeKind.Local);
        record.Unlockgun.Add(12);
        record.RentgunsList.Add(13);
        record.UpgradeLevel.AddOrUpdate(12, 2);
        record.PlayerItems.Equip(3);
        record.WonCountries.Add(9);

        data.ClearGameData();
        data.SetUserData(told.Heard.Select(static h => h.Split('=')).GroupBy(static h => h[0])
            .ToDictionary(static h => h.Key, static h => h.Last()[1]));
        Assert.Equal(0, data.Gamedata.RentgunsList.Count);
        record.RentgunsList.Remove(13);
        record.PlayerName = data.Gamedata.PlayerName;
        Assert.Equivalent(record, data.Gamedata, strict: true);
    }

    [Theory]                                                       // a key, a text, and what it leaves of a record with 70 gold
    [InlineData("gold", "500", 500)]
    [InlineData("gold", "much", 70)]
    [InlineData("gold", "99999999999", 70)]
    [InlineData("gold", "-5", 70)]
    [InlineData("lvl", "0", 70)]
    [InlineData("lvl", "51", 70)]
    [InlineData("gold", "", 70)]
    [InlineData("pItems", "2:1:5", 70)]
    [InlineData("missions", "1-3,2", 70)]
    [InlineData("uGn", "0,999", 70)]
    [InlineData("ul9999", "1", 70)]
    [InlineData("lgdt", "soon", 70)]
    [InlineData("uid", "somebody", 70)]
    public void Nonsense_in_a_downloaded_record_changes_nothing(string key, string text, int gold)
    {
        var data = Start();
        var record = data.Gamedata;
        record.Gold = 70;
        data.SaveGameData(compulsory: true);
        data.RefreshUserDatabase(new Dictionary<string, string> { [key] = text });
        Assert.Equal(gold, record.Gold);
        record.Gold = 70;
        Assert.Equivalent(Start().Gamedata.PlayerItems, new PlayerItemDataContainer(), strict: true);
        Assert.Equal((1, 4, 0, 0, default),
            (record.Level, record.Unlockgun.Count, record.UpgradeLevel.Count, record.CompletedMissions.Count, record.LastGiftDateTime));
    }

    [Fact]
    public void A_downloaded_record_adds_guns_and_replaces_what_was_won()
    {
        var record = Start().Gamedata;
        record.WonCountries.Add(5);
        DataManager.Instance!.RefreshUserDatabase(new Dictionary<string, string> { ["uGn"] = "0,7", ["wc"] = "7,9" });
        Assert.Equal(("0,3,22,4,7", "7,9"), ($"{record.Unlockgun}", $"{record.WonCountries}"));
    }

    /// <summary>As another version of the game might leave it.</summary>
    [Fact]
    public void Missing_parts_of_a_record_are_as_at_the_start()
    {
        var names = typeof(GameData).GetProperties().Where(static p => p.CanWrite && !p.PropertyType.IsValueType)
            .Select(static p => p.Name);
        Start().SaveData(names.ToDictionary(static name => name, static object? (_) => null).Append(new("Cash", int.MaxValue))
            .ToDictionary(),
            "gamedata", usePreferencesStore: true);
        var record = Start().Gamedata;
        Assert.Empty(World.Storage.Reports);
        var fresh = new GameData { PlayerName = record.PlayerName, Cash = record.Cash };
        Assert.Equivalent(fresh, record, strict: true);
        record.Cash += 500;
        Assert.Equal(fresh.Cash, record.Cash);
    }

    /// <summary>Both had the same at breakfast; then each was changed without a network.</summary>
    [Theory]
    [InlineData("cash", "100", "150", "130", "180")]               // 50 earned here, 30 there
    [InlineData("gold", "100", "20", "30", "0")]                   // the same money spent twice: nobody owes anything
    [InlineData("kc3", "7", "9", "10", "12")]
    [InlineData("ul3", "1", "4", "2", "4")]
    [InlineData("uGn", "0,3", "0,3,5", "0,3,7", "0,3,5,7")]
    [InlineData("missions", "1-2", "1-3,2-1", "1-2,3-2", "1-3,2-1,3-2")]
    [InlineData("pItems", "1:1:1;1", "1:1:1,4:0:2;1-8", "1:0:1,2:1:2;1-9", "1:0:1,2:1:2,4:0:2;1-8-9")]
    [InlineData("name", "Ann", "Anne", "Anna", "Anna")]
    [InlineData("cash", "100", "100", "130", "130")]               // nothing has changed here
    [InlineData("cash", "100", "150", "100", "150")]               // nor there
    public void What_two_computers_have_changed_is_put_together(string key, string before, string here, string there, string both)
    {
        var data = Start();
        data.Gamedata.UnlockedPlayerItems.Clear();
        data.Gamedata.Unlockgun.ids.Clear();
        data.RefreshUserDatabase(new Dictionary<string, string> { [key] = here });
        data.JoinUserData(new Dictionary<string, string> { [key] = before }, new Dictionary<string, string> { [key] = there });
        static IEnumerable<string> Parts(string text) => text.Split(',', ';', '-').Order();
        Assert.Equal(Parts(both), Parts(data.ToldData[key]));
    }

    [Fact]
    public void Experience_of_two_computers_adds_up_over_levels()
    {
        var data = Start();
        int first = Game.Core.Tables.LevelDataHolder.Instance.GetRequiredXP(1),
            second = Game.Core.Tables.LevelDataHolder.Instance.GetRequiredXP(2);
        var record = data.Gamedata;
        (record.Level, record.Experience) = (2, 40);               // gained here: a level and 30
        data.JoinUserData(new Dictionary<string, string> { ["lvl"] = "1", ["xp"] = "10" },
            new Dictionary<string, string> { ["xp"] = $"{first}" });
        Assert.Equal((2, 40 + first - 10), (record.Level, record.Experience));
        Assert.True(record.Experience <= second, "This table would climb another level.");
    }

    [Fact]
    public void Guns_on_rent_stay_on_the_device_that_rented_them()
    {
        var record = Start().Gamedata;
        record.Unlockgun.Add(13);
        record.RentgunsList.Add(13);
        Assert.Equal("0,3,22,4", DataManager.Instance!.ToldData["uGn"]);
        Assert.False(DataManager.Instance.ToldData.ContainsKey("rGn"));
    }

    [Fact]
    public void A_new_beginning_keeps_the_country_and_guns_that_were_never_for_sale()
    {
        var data = Start();
        data.SaveData(2, "Gender", usePreferencesStore: true);
        data.Gamedata.CountryId = 5;
        data.Gamedata.Unlockgun.Add(12);
        data.Gamedata.Unlockgun.Add(30);
        data.ClearGameData();
        Assert.Equal((5, UpdateChecker.InitCash, UpdateChecker.InitGold),
            (data.Gamedata.CountryId, data.Gamedata.Cash, data.Gamedata.Gold));
        Assert.Equal([0, 3, 22, 4, 30], data.Gamedata.Unlockgun.Values);
        Assert.Equal(2, data.GetEquippedPlayerCombinationId());
    }

    [Theory]
    [InlineData(-5, 0, CloudRegion.Usa)]
    [InlineData(0, -30, CloudRegion.Europe)]
    [InlineData(3, 30, CloudRegion.Europe)]
    [InlineData(4, 0, CloudRegion.Asia)]
    public void The_region_follows_the_time_zone(int hours, int minutes, CloudRegion expected) =>
        Assert.Equal(expected, GameSettings.GetAutomaticRegion(new TimeSpan(hours, minutes, 0)));
}
