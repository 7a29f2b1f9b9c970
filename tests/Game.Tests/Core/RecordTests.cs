using System.Text.Json;
using Engine;
using Engine.Input;
using Game.Core;
using Game.Core.Saved;
using Network.Service;

namespace Tests;

/// <summary>The player's record: default values, saving and loading.</summary>
public sealed class RecordTests : RecordTest
{
    [Fact]
    public void A_record_survives_saving_and_loading()
    {
        var data = Start();
        var record = data.GameData;
        Assert.Matches("^Player[0-9]{4}$", record.PlayerName);
        Assert.Equal([0, 3, 22, 4], record.OwnedGuns.Values);
        (record.Cash, record.Gold, record.Level, record.CountryId, record.EquippedPrimaryGunId) = (1234, 56, 7, 4, 3);
        record.LastGiftDateTime = new DateTime(2030, 5, 6, 7, 8, 9, DateTimeKind.Local);
        record.OwnedGuns.Add(12);
        record.UpgradeLevel.AddOrUpdate(0, 2);
        data.Device.GameSettings.AutoFire.Current = false;
        record.Outfits.Equip(2);
        record.CompletedMissions.AddOrUpdate(1, 3);
        record.Pending2XClaims.Add(new(TwoXClaimType.LevelUpgrade, 7, 100, 10, 1, 0));
        data.SaveGameData();

        var again = Start();
        Assert.Equivalent(record, again.GameData, strict: true);
        Assert.False(again.Device.GameSettings.AutoFire);
        Assert.NotSame(record, again.GameData);
        Assert.Equal(2, again.GameData.EquippedOutfit.Character);
        Assert.Equal((2, -1), (again.GameData.GetUpgradeLevel(0), again.GameData.GetUpgradeLevel(3)));
    }

    /// <summary>Windows may end the game without a warning after that, as at a logout.</summary>
    [Fact]
    public void Progress_is_saved_when_the_window_loses_the_focus()
    {
        Start().GameData.Kills = 7;
        World.Input.Feed(new(InputKind.FocusLost));
        World.Run(seconds: .04f);
        Assert.Equal(7, Start().GameData.Kills);
    }

    [Fact]
    public void Settings_keep_their_saved_format_and_their_bounds()
    {
        var data = Start();
        data.Device.GameSettings.RegionCode.Current = CloudRegion.Asia;
        data.SaveGameData();
        var saved = data.LoadData<JsonElement>("device").GetProperty("GameSettings");
        string[] names = ["MouseSensitivity", "MusicVolume", "SfxOn", "LeftHandControls", "AutoFire", "RegionCode"];
        Assert.Equal("4 8 true false true 2", string.Join(' ', names.Select(name => saved.GetProperty(name).GetRawText())));

        data.SaveData(JsonElement.Parse("""
            {"GameSettings":{"MouseSensitivity":3,"MusicVolume":-7,"SfxOn":false,"RegionCode":99,"FromNewerVersion":1}}
            """), "device");
        var settings = Start().Device.GameSettings;
        Assert.Equal((3, 0, false, true, CloudRegion.Russia), (settings.MouseSensitivity.Current, settings.MusicVolume.Current,
            settings.SfxOn.Current, settings.AutoFire.Current, settings.RegionCode.Current));
    }

    [Fact]
    public void An_unreadable_record_is_backed_up()
    {
        Start().SaveData("{ \"Cash\": \"much\" }", "gamedata");
        var data = Start();
        Assert.Equal(0, data.GameData.Cash);
        data.SaveGameData();
        var report = Assert.Single(World.Storage.Reports);
        Assert.True(Texts.Has(report.Format, "de"), report.Format);
        string aside = $"{report}".Split('"')[1];
        Assert.Contains("much", data.LoadData<string>(aside));
    }

    [Fact]
    public void Money_is_followed_when_another_player_becomes_active()
    {
        var data = Start();
        var (first, cash, shown) = (data.GameData, data.GameData.Money.Cash, new List<int>());
        cash.Changed += () => shown.Add(cash);
        first.Cash = 300;
        var account = data.Accounts.Add("here:1", "key");
        data.Accounts.SignIn(data.Players.Active, account, "ann", 7, new Dictionary<string, ProgressEntry>());
        data.Accounts.SignOut(account);
        data.GameData.Cash = -50;
        Assert.Equal((300, 0), (first.Cash, data.GameData.Cash));
        Assert.Equal([300, 0, GameValues.StartingCash, 0], shown);
    }

    /// <summary>Another version of the game might save such a record.</summary>
    [Fact]
    public void Missing_fields_of_a_record_get_default_values()
    {
        var names = typeof(GameData).GetProperties().Where(static p => p.CanWrite && !p.PropertyType.IsValueType)
            .Select(static p => p.Name);
        Start().SaveData(names.ToDictionary(static name => name, static object? (_) => null).Append(new("Cash", int.MaxValue))
            .ToDictionary(),
            "gamedata");
        var record = Start().GameData;
        Assert.Empty(World.Storage.Reports);
        var fresh = new GameData { PlayerName = record.PlayerName, Cash = record.Cash };
        Assert.Equivalent(fresh, record, strict: true);
        record.Cash += 500;
        Assert.Equal(fresh.Cash, record.Cash);
    }

    [Fact]
    public void Signing_out_archives_the_record_and_keeps_country_and_settings()
    {
        var data = Start();
        data.Players.ChooseFirstCharacter(2);
        (data.GameData.CountryId, data.GameData.Kills) = (5, 40);
        data.GameData.OwnedGuns.Add(12);
        data.GameData.OwnedGuns.Add(30);                          // never for sale
        data.GameData.UpgradeEnds[12] = new DateTime(2040, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        (data.Device.GameSettings.MusicVolume.Current, data.Device.NextFreeCrate) = (1, DateTime.MaxValue);
        var account = data.Accounts.Add("here:1", "key");
        var before = data.Players.Active;
        data.Accounts.SignIn(before, account, "ann", 7, new Dictionary<string, ProgressEntry>());
        data.Accounts.SignOut(account);
        Assert.Equal((5, 0, GameValues.StartingCash, GameValues.StartingGold),
            (data.GameData.CountryId, data.GameData.Kills, data.GameData.Cash, data.GameData.Gold));
        Assert.Equal([0, 3, 22, 4, 30], data.GameData.OwnedGuns.Values);
        Assert.Equal((2, 1f, DateTime.MaxValue),
            (data.GameData.EquippedOutfit.Character, data.Device.GameSettings.MusicVolume.Current, data.Device.NextFreeCrate));

        data = Start();                                           // and after a restart
        data.Accounts.SignIn(data.Players.Others[0], data.Players.Others[0].Accounts[0], "ann", 7, new Dictionary<string, ProgressEntry>());
        Assert.Equal((40, 1), (data.GameData.Kills, data.GameData.UpgradeEnds.Count));
    }

    [Theory]
    [InlineData(-5, 0, CloudRegion.Usa)]
    [InlineData(0, -30, CloudRegion.Europe)]
    [InlineData(3, 30, CloudRegion.Europe)]
    [InlineData(4, 0, CloudRegion.Asia)]
    public void The_region_follows_the_time_zone(int hours, int minutes, CloudRegion expected) =>
        Assert.Equal(expected, GameSettings.GetAutomaticRegion(new TimeSpan(hours, minutes, 0)));
}
