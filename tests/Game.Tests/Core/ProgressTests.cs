using System.Text.Json;
using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;
using Network.Service;

namespace Tests;

/// <summary>Progress that is synchronised between the player's devices.</summary>
public sealed class ProgressTests : RecordTest
{
    /// <summary>Values that aren't synced.</summary>
    static readonly string[] local = ["DoubleXpEnd", "Pending2XClaims", "Notices",
        "GamesAtFreeDiamond", "EquippedPrimaryGunId", "EquippedSecondaryGunId", "FirstPrimaryGunId", "FirstSecondaryGunId",
        "PrimaryGuns", "SecondaryGuns"];

    /// <summary>Add each new value here, or to the local ones if it isn't synced.</summary>
    [Fact]
    public void Synced_progress_restores_the_record_on_another_device()
    {
        var record = Start().GameData;
        GameClock.Computer = static () => new(2030, 5, 7, 0, 0, 0, DateTimeKind.Utc);
        (record.Cash, record.Gold, record.Diamond, record.Kills, record.Victories, record.Deaths) = (900, 80, 3, 77, 6, 55);
        int fullLevel = LevelTable.Instance.GetRequiredXP(5);      // the next level begins with one more
        (record.GamesPlayed, record.MedKit, record.FreeGunUpgrade, record.Level, record.Experience, record.PaidLevel)
            = (11, 1, 2, 5, fullLevel, 4);
        (record.CountryId, record.PlayerName, record.HasSocialReward) = (9, "Ann", true);
        (record.LastGiftDateTime, record.GiftDay, record.GiftCalendarDays) = (new DateTime(2030, 5, 6, 7, 8, 9, DateTimeKind.Utc), 3, 10);
        record.OwnedGuns.Add(12);
        record.UpgradeLevel.AddOrUpdate(12, 0);
        record.UpgradeEnds[12] = GameClock.In(1);
        record.Rent(13, GameClock.In(10));
        record.AmmoCount.AddOrUpdate(29, 1);
        record.KillCount.AddOrUpdate(12, 70);
        record.CompletedMissions.AddOrUpdate(1, 3);
        record.WonCountries.Add(9);
        record.Outfits.UnlockedTextures.Add(20);
        record.Outfits.Equip(3);
        DataManager.Instance!.SaveGameData();

        var other = new GameData();
        RecordProgress.Apply(DataManager.Instance.Players.Active.Progress, other);
        Assert.Equivalent(record, other, strict: true);
        var start = new GameData();
        var same = from property in typeof(GameData).GetProperties()
            where property.CanWrite && !local.Contains(property.Name)
                && JsonSerializer.Serialize(property.GetValue(record))
                    == JsonSerializer.Serialize(property.GetValue(start))
            select property.Name;
        Assert.True(!same.Any(), $"Set these above, or add them to the local ones: {string.Join(", ", same)}");
        Assert.False(RecordProgress.Capture(other, DataManager.Instance.Players.Active.Progress, "other")); // nothing left to sync
    }

    [Theory]
    [InlineData("name", 5, "")]
    [InlineData("country", 5, "far away")]
    [InlineData("pItems", 5, "2:x:5,,9")]
    [InlineData("pItems;x", 5, null)]
    [InlineData("ul9999", 1, null)]
    [InlineData("ul4:", 9999, "1")]
    [InlineData("uGn13:", Progress.HighestRank, null)]
    [InlineData("missions-3", 5, null)]
    [InlineData("lgdt", 5, "soon 1 2")]
    [InlineData("uid", 5, "somebody")]
    [InlineData("kc1234567890+other", 1, null)]
    public void Invalid_entries_are_ignored(string key, long rank, string? text)
    {
        var data = Start();
        (data.GameData.Gold, data.GameData.PlayerName) = (70, "Ann");
        data.GameData.Outfits.Equip(2);
        data.SaveGameData();
        string before = JsonSerializer.Serialize(data.GameData);
        data.Progress.Merge(new Dictionary<string, ProgressEntry> { [key] = new(rank, text) });
        if (key != "pItems") Assert.Equal(before, JsonSerializer.Serialize(data.GameData));
        Assert.Equal(4, data.GameData.OwnedGuns.Count);
    }

    /// <summary>Starts two devices with the same record, changes each separately, and merges them.</summary>
    static (GameData Here, GameData There) Merged(Action<GameData> both, Action<GameData> here, Action<GameData> there)
    {
        var progress = new Progress();
        var first = new GameData();
        both(first);
        RecordProgress.Capture(first, progress, "first");
        var (second, theirs) = (new GameData(), new Progress());
        theirs.Merge(progress.Entries);
        RecordProgress.Apply(theirs, second);
        here(first);
        there(second);
        RecordProgress.Capture(first, progress, "first");
        RecordProgress.Capture(second, theirs, "second");
        progress.Merge(theirs.Entries);
        theirs.Merge(progress.Entries);
        RecordProgress.Apply(progress, first);
        RecordProgress.Apply(theirs, second);
        return (first, second);
    }

    /// <summary>Earlier versions counted kills with whatever weapon another player sent.</summary>
    [Fact]
    public void Kills_with_weapons_that_do_not_exist_are_removed_from_the_record()
    {
        var data = Start();
        data.GameData.AddKillCount(4, 2);
        data.GameData.AddKillCount(1_234_567_890, 9);
        data.SaveGameData();
        Assert.Equal(1, Start().GameData.KillCount.Count);
    }

    /// <summary>The server needs it for the ranking of countries.</summary>
    [Fact]
    public void The_country_is_sent_even_if_the_player_never_changed_it()
    {
        var data = Start();
        data.SaveGameData();
        Assert.Equal("1", data.Players.Active.Progress.Entries["country"].Text);
    }

    /// <summary>Earlier versions ranked gifts by their time.</summary>
    [Fact]
    public void The_gift_calendar_continues_from_the_progress_of_earlier_versions()
    {
        var data = Start();
        data.Progress.Merge(new Dictionary<string, ProgressEntry> { ["lgdt"] = new(63_900_000_000, "4611686018427387904 7 10") });
        Assert.Equal((7, 10), (data.GameData.GiftDay, data.GameData.GiftCalendarDays));
    }

    [Fact]
    public void Merging_keeps_the_changes_of_both_devices()
    {
        var (here, there) = Merged(
            r =>
            {
                (r.Cash, r.Gold, r.Kills) = (100, 100, 7);
                r.AddKillCount(WeaponIds.ArenaExplosion, 3);
            },
            r =>
            {
                (r.Cash, r.Gold, r.Kills) = (150, 20, 9);
                r.AmmoCount.AddOrUpdate(29, 4);                   // of 5 at the start
                r.UpgradeLevel.AddOrUpdate(3, 3);
                r.OwnedGuns.Add(5);
                r.CompletedMissions.AddOrUpdate(1, 1);
                r.PlayerName = "Ann";
                r.AddKillCount(WeaponIds.ArenaExplosion, 1);
            },
            r =>
            {
                (r.Cash, r.Gold, r.Kills) = (130, 30, 10);
                r.AddKillCount(WeaponIds.ArenaExplosion, 1);
                r.AmmoCount.AddOrUpdate(29, 4);
                r.UpgradeLevel.AddOrUpdate(3, 1);
                r.OwnedGuns.Add(7);
                r.CompletedMissions.AddOrUpdate(1, 3);
            });
        Assert.Equal((180, 0, 12, 3), (here.Cash, here.Gold, here.Kills, here.AmmoCount[29])); // the gold was spent twice
        Assert.Equal((5, 5), (here.KillCount[WeaponIds.ArenaExplosion], there.KillCount[WeaponIds.ArenaExplosion]));
        Assert.Equal((3, 3, "Ann", "0,3,22,4,5,7"), (here.GetUpgradeLevel(3), here.CompletedMissions[1],
            there.PlayerName, $"{here.OwnedGuns}"));
        Assert.Equal((here.Cash, here.Gold, here.Kills, 6), (there.Cash, there.Gold, there.Kills, there.OwnedGuns.Count));
    }

    [Fact]
    public void Earnings_after_a_double_spend_are_kept()
    {
        var data = Start();
        data.GameData.Gold = 100;
        data.SaveGameData();
        data.GameData.Gold = 0;
        data.Progress.Merge(new Dictionary<string, ProgressEntry> { ["gold-other"] = new(80) });
        data.GameData.Gold += 30;
        data.SaveGameData();
        data.Progress.Merge(new Dictionary<string, ProgressEntry> { ["gold+other"] = new(5) });
        Assert.Equal(35, data.GameData.Gold);
    }

    [Fact]
    public void Experience_from_two_devices_adds_up_across_levels()
    {
        int first = LevelTable.Instance.GetRequiredXP(1), second = LevelTable.Instance.GetRequiredXP(2);
        var (here, _) = Merged(r => r.Experience = 10, r => (r.Level, r.Experience) = (2, 40), r => r.Experience = first);
        Assert.Equal((2, 40 + first - 10), (here.Level, here.Experience));
        Assert.True(here.Experience <= second, "This table would climb another level.");
    }

    [Fact]
    public void A_gift_claimed_with_a_wrong_clock_does_not_win_every_merge()
    {
        Start();
        DateTime Day(int year) => new(year, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        var (here, there) = Merged(r => (r.LastGiftDateTime, r.GiftDay) = (Day(2035), 4),
            r => (r.LastGiftDateTime, r.GiftDay) = (Day(2026), 5), _ => { });
        Assert.Equal((Day(2026), 5, 5), (here.LastGiftDateTime, here.GiftDay, there.GiftDay));
        Assert.InRange(there.LastGiftDateTime, Day(2026), GameClock.Local);
    }

    [Fact]
    public void Rentals_end_when_the_gun_is_bought_on_another_device()
    {
        var data = Start();
        data.GameData.OwnedGuns.Add(13);
        data.GameData.RentedGuns.Add(13);
        data.GameData.RentalEnds[13] = DateTime.UtcNow.AddHours(1);
        data.GameData.EquippedPrimaryGunId = 13;
        data.SaveGameData();
        Assert.False(data.Players.Active.Progress.Entries.ContainsKey("uGn13"));
        data.Progress.Merge(new Dictionary<string, ProgressEntry> { ["uGn13"] = new(1) });
        Assert.Equal((0, 0, true, 13), (data.GameData.RentedGuns.Count,
            data.GameData.RentalEnds.Count, data.GameData.OwnedGuns.Contains(13), data.GameData.EquippedPrimaryGunId));
    }

    [Fact]
    public void Level_rewards_merge_once_per_player()
    {
        var data = Start();
        data.GameData.Cash = 10;
        Assert.Equal(300, data.Progress.Grant("lvl:1", new(0, 300, 0, 0)).Cash);
        Assert.Equal(0, data.Progress.Grant("lvl:1", new(0, 300, 0, 0)).Cash);
        data.SaveGameData();
        data.Progress.Merge(new Dictionary<string, ProgressEntry> { ["cash+lvl:1"] = new(300), ["cash+other"] = new(1) });
        Assert.Equal(311, data.GameData.Cash);
    }

    [Fact]
    public void Merging_two_players_counts_the_rewards_of_both_once_on_whichever_computer()
    {
        static Progress Ann() => new() { Entries = { ["cash+a"] = new(10), ["cash+lvl:1"] = new(300), ["name"] = new(3, "Ann") } };
        static Progress Ben() => new() { Entries = { ["cash-b"] = new(200), ["cash+lvl:1"] = new(250), ["name"] = new(9, "Ben") } };
        Progress here = Ann(), there = Ben();
        here.MergePlayer(Ben());
        there.MergePlayer(Ann());
        Assert.Equal((360L, "Ann", 360L, "Ben"),
            (here.Sums()["cash"], here.Entries["name"].Text, there.Sums()["cash"], there.Entries["name"].Text));
        Assert.True(here.SharesHistory(there));
        here.Merge(there.Entries);
        here.Merge(Ben().Entries);
        Assert.Equal(360, here.Sums()["cash"]);
    }

    [Fact]
    public void Merging_three_players_in_any_order_counts_each_reward_once()
    {
        static Progress Player(string device) => new() { Entries = { [$"kill+{device}"] = new(1), ["cash+lvl:1"] = new(300) } };
        string[][] orders = [["a", "b", "c"], ["a", "c", "b"], ["b", "a", "c"], ["b", "c", "a"], ["c", "a", "b"], ["c", "b", "a"]];
        var all = new Progress();
        foreach (string[] order in orders)
        {
            var merged = Player(order[0]);
            merged.MergePlayer(Player(order[1]));
            merged.MergePlayer(Player(order[2]));
            Assert.Equal(900, merged.Sums()["cash"]);
            all.Merge(merged.Entries);
        }
        Assert.Equal(900, all.Sums()["cash"]);
    }
}
