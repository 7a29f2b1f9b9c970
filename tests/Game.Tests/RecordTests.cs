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
        public bool IsSignedIn => true;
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
        record.Unlockgun.AddOrUpdate(12);
        record.UpgradeLevel.AddOrUpdate(0, 2);
        record.GameSettings.AutoFire = false;
        record.UnlockedPlayerItems[1].IsEquipped = true;
        record.CompletedMissions.AddOrUpdate(1, 3);
        data.SaveGameData(compulsory: false);

        var again = Start();
        var copy = new Elsewhere();
        again.Cloud = copy;
        record = again.Gamedata;
        Assert.Equal((1234, 56, 7, 4, 3), (record.Cash, record.Gold, record.Level, record.CountryId, record.EquippedPrimaryGunId));
        Assert.Equal([0, 3, 22, 4, 12], record.Unlockgun.Values);
        Assert.Equal(2, record.GetUpgradeLevel(0));
        Assert.Equal(-1, record.GetUpgradeLevel(3));
        Assert.False(record.GameSettings.AutoFire);
        Assert.Equal([2], record.UnlockedPlayerItems.Where(i => i.IsEquipped).Select(i => (int)i.ItemId));
        Assert.Equal(3, record.CompletedMissions[1]);
        Assert.Empty(copy.Heard);
    }

    [Fact]
    public void Changes_are_told_under_their_names()
    {
        var data = Start();
        var copy = new Elsewhere();
        data.Cloud = copy;
        var shown = new List<string>();
        data.PropertyValueChanged += (name, value) => shown.Add($"{name}={value}");
        data.Gamedata.Cash = -50;
        data.Gamedata.AddKillCount(29, 1);
        data.Gamedata.AddKillCount(29, 1);
        data.Gamedata.Unlockgun.Remove(3);
        Assert.Equal(["cash=0", "29Kill=1", "29Kill=2"], shown);
        Assert.Equal(["cash=0", "kc29=1", "kc29=2", "uGn=0,22,4"], copy.Heard);
    }

    [Fact]
    public void A_downloaded_record_wins_key_by_key_and_nonsense_in_it_changes_nothing()
    {
        var data = Start();
        data.Gamedata.Gold = 70;
        data.RefreshUserDatabase(new Dictionary<string, string>
        {
            ["cash"] = "500", ["gold"] = "much", ["uGn"] = "0,7", ["pItems"] = "2:1:5;1-3", ["missions"] = "1-3,2-2", ["lvl"] = "900", ["ul0"] = "1", ["rGn"] = "999",
        });
        var record = data.Gamedata;
        Assert.Equal((500, 70, 50, 1), (record.Cash, record.Gold, record.Level, record.GetUpgradeLevel(0)));
        Assert.Equal([0, 3, 22, 4, 7], record.Unlockgun.Values);
        Assert.Equal([2], record.UnlockedPlayerItems.Where(i => i.IsEquipped).Select(i => (int)i.ItemId));
        Assert.Equal([(byte)1, (byte)3], record.UnlockedTextures);
        Assert.Equal((3, 2), (record.CompletedMissions[1], record.CompletedMissions[2]));
        Assert.Equal(0, record.RentgunsList.Count);
    }

    [Fact]
    public void A_new_beginning_keeps_the_country_and_guns_that_were_never_for_sale()
    {
        var data = Start();
        data.Gamedata.CountryId = 5;
        data.Gamedata.Unlockgun.AddOrUpdate(12);
        data.Gamedata.Unlockgun.AddOrUpdate(30);
        data.ClearGameData();
        Assert.Equal((5, UpdateChecker.InitCash, UpdateChecker.InitGold), (data.Gamedata.CountryId, data.Gamedata.Cash, data.Gamedata.Gold));
        Assert.Equal([0, 3, 22, 4, 30], data.Gamedata.Unlockgun.Values);
    }

    [Theory]
    [InlineData(-5, 0, CloudRegion.Usa)]
    [InlineData(0, -30, CloudRegion.Europe)]
    [InlineData(3, 30, CloudRegion.Europe)]
    [InlineData(4, 0, CloudRegion.Asia)]
    public void The_region_follows_the_time_zone(int hours, int minutes, CloudRegion expected) =>
        Assert.Equal(expected, GameSettings.GetAutomaticRegion(new TimeSpan(hours, minutes, 0)));
}
