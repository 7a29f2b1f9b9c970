using Content;
using Game.Core;
using Game.Core.Tables;
using Game.Economy.Missions;
using Game.Modes;
using Network.Service;

namespace Tests;

/// <summary>The campaign: counting, completing and resuming missions.</summary>
public sealed class MissionTests : GameTest
{
    static MissionTests() => GameContent.Register();

    /// <summary>Gun of the second mission.</summary>
    const int FirstGun = 4;

    readonly MissionsManager missions;

    public MissionTests()
    {
        var root = World.Add("game");
        root.Attach(new DataManager());
        missions = root.Attach(new MissionsManager());
        World.Step(0);
    }

    MissionTaskInPlay Task(int index = 0) => missions.CurrentMissionInPlay!.MissionTasks[index];

    void Begin(int missionId) => missions.LoadMissionDataToCurrentMissionOfId(missionId);

    void Kill(int times, int weapon = FirstGun) => missions.Count(Deed.Kill, weapon, times);

    [Fact]
    public void Completing_the_last_task_unlocks_the_next_mission()
    {
        Kill(4);
        Assert.False(missions.CurrentMissionInPlay!.IsCompleted);
        Kill(1);
        Assert.Equal((true, 3, true),
            (missions.CurrentMissionInPlay.IsCompleted, DataManager.Instance!.GameData.CompletedMissions[1], missions.IsNewMission));
        missions.LoadNextMission();
        Assert.Equal((2, true, false), (missions.CurrentMissionInPlay.MissionId, missions.IsUnlocked(2), missions.IsUnlocked(3)));
    }

    [Fact]
    public void Short_rounds_of_survival_cost_no_stars()
    {
        MatchSettings.Current.Mode = GameMode.Of("SurvivalMatch")!;
        for (int i = 0; i < 9; i++) missions.RoundPlayed();
        Kill(5);
        Assert.Equal(3, missions.CurrentMissionInPlay!.RewardStar);
    }

    [Fact]
    public void The_last_mission_can_be_replayed()
    {
        for (int id = 1; id <= MissionTable.Instance.Count; id++) DataManager.Instance!.GameData.CompletedMissions.AddOrUpdate(id, 1);
        Begin(MissionTable.Instance.Count);
        missions.Count(Deed.Kill, times: 99);
        missions.Count(Deed.Headshot, times: 99);
        missions.Count(Deed.Victory, times: 9);
        missions.Claim();
        Begin(1);
        Kill(5);
        missions.Claim();
        Assert.True(missions.CurrentMissionInPlay is { IsCompleted: true }); // no mission begins by itself
        Begin(MissionTable.Instance.Count);
        Assert.Equal((false, 0), (missions.CurrentMissionInPlay.IsCompleted, (int)Task().CurrentValue));
    }

    [Fact]
    public void Starting_another_mission_pays_the_completed_one()
    {
        int cash = DataManager.Instance!.GameData.Cash;
        Kill(5);
        Begin(2);
        Begin(2);
        Assert.Equal((cash + MissionTable.Instance.Get(1).ThreeStar.CashReward, 2),
            (DataManager.Instance.GameData.Cash, missions.CurrentMissionInPlay!.MissionId));
    }

    [Theory]
    [InlineData(0, 3)]
    [InlineData(1, 3)]
    [InlineData(3, 2)]
    [InlineData(4, 1)]
    public void Stars_depend_on_rounds_played_and_never_decrease(int rounds, int stars)
    {
        for (int i = 0; i < rounds; i++) missions.RoundPlayed();
        Kill(5);
        Assert.Equal(stars, DataManager.Instance!.GameData.CompletedMissions[1]);
        Begin(1);
        Kill(5);
        Assert.Equal((3, false), (missions.CurrentMissionInPlay!.RewardStar, missions.IsNewMission));
        Begin(1);
        for (int i = 0; i < 9; i++) missions.RoundPlayed();
        Kill(5);
        Assert.Equal(3, DataManager.Instance.GameData.CompletedMissions[1]);
    }

    [Fact]
    public void A_completed_mission_is_paid_although_an_update_has_changed_its_tasks()
    {
        Kill(5);
        missions.CurrentMissionInPlay!.MissionTasks.Add(new());   // as before the update
        missions.SaveCurrentMission();
        missions.LoadCurrentMission();
        Assert.True(missions.Claim().Cash > 0);
        Assert.Equal(2, missions.CurrentMissionInPlay.MissionId);
    }

    [Fact]
    public void A_mission_added_by_an_update_begins_although_the_campaign_was_completed()
    {
        int added = MissionTable.Instance.Count;
        for (int id = 1; id < added; id++) DataManager.Instance!.GameData.CompletedMissions.AddOrUpdate(id, 1);
        missions.CurrentMissionInPlay!.IsCompleted = true;        // the last one played, already paid
        missions.SaveCurrentMission();
        missions.LoadCurrentMission();
        Assert.Equal((added, false), (missions.CurrentMissionInPlay.MissionId, missions.CurrentMissionInPlay.IsCompleted));
    }

    [Fact]
    public void An_unfinished_mission_resumes_with_its_progress()
    {
        Kill(3);
        missions.RoundPlayed();
        Begin(2);
        Begin(1);
        Assert.Equal((3, 1), (Task().CurrentValue, missions.CurrentMissionInPlay!.TotalRoundsPlayed));
        Begin(1);                                                 // restarts the current one
        Assert.Equal(0, Task().CurrentValue);
    }

    [Theory]
    [InlineData("1-3,2-1,3-2", 4, 0)]                             // includes the current one
    [InlineData("1-3", 2, 3)]                                     // the current one continues
    public void The_campaign_skips_missions_completed_on_another_device(string completed, int current, int kills)
    {
        Begin(2);
        Kill(3);
        DataManager.Instance!.Progress.Merge(
            completed.Split(',').ToDictionary(static m => $"missions{m[0]}", static m => new ProgressEntry(m[2] - '0' + 1)));
        Assert.Equal((current, kills), (missions.CurrentMissionInPlay!.MissionId, (int)Task().CurrentValue));
    }

    [Fact]
    public void Only_kills_with_the_required_weapon_count()
    {
        Begin(2);
        Kill(3, weapon: 22);
        Kill(2);
        Assert.Equal(2, Task().CurrentValue);
    }

    [Fact]
    public void A_kill_streak_starts_over_after_death_and_in_the_next_match()
    {
        Begin(5);
        Kill(2);
        missions.EndStreaks();
        Assert.Equal("0 / 3", Progress());
        Kill(1);
        Assert.Equal("1 / 3", Progress());
        missions.SaveCurrentMission();                            // the player quits during the match
        missions.LoadCurrentMission();
        Assert.Equal("0 / 3", Progress());

        string Progress() => Task().ProgressOf(MissionTable.Instance.GetMissionTask(5, 0));
    }

    [Fact]
    public void Kills_within_N_rounds_reset_after_those_rounds()
    {
        Begin(6);
        Kill(9);
        missions.EndRound();
        Kill(1);
        Assert.Equal((10, "Get 15 kills in 2 rounds, 1 left"), (Task().CurrentValue, Text()));
        missions.EndRound();
        Assert.Equal((0, "Get 15 kills in 2 rounds"), (Task().CurrentValue, Text()));

        string Text() => Task().TextOf(MissionTable.Instance.GetMissionTask(6, 0));
    }

    [Fact]
    public void Guns_already_owned_or_upgraded_count_immediately()
    {
        var record = DataManager.Instance!.GameData;
        record.OwnedGuns.Add(12);
        record.RentedGuns.Add(12);
        record.UpgradeLevel.AddOrUpdate(0, 0);
        Begin(11);
        Assert.True(Task().IsCompleted);
        Begin(7);
        Assert.Equal((true, false), (Task().IsCompleted, Task(1).IsCompleted));
    }

    [Fact]
    public void Each_player_resumes_their_own_mission()
    {
        Begin(2);
        Kill(3);
        var data = DataManager.Instance!;
        var account = data.Accounts.Add("", "key");
        data.Accounts.SignIn(data.Players.Active, account, "ann", 7, new Dictionary<string, ProgressEntry>());
        data.Accounts.SignOut(account);
        Assert.Equal((1, 0f), (missions.CurrentMissionInPlay!.MissionId, Task().CurrentValue));
        data.Accounts.SignIn(data.Players.Others[0], account, "ann", 7, new Dictionary<string, ProgressEntry>());
        Assert.Equal((2, 3f), (missions.CurrentMissionInPlay!.MissionId, Task().CurrentValue));
    }
}
