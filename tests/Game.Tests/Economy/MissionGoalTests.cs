using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Economy.Missions;
using Game.Match;
using Game.Player;

namespace Tests;

/// <summary>Which actions in a match count for which mission goals.</summary>
public sealed class MissionGoalTests : MatchTest
{
    const string Kills = "kill, headshot, pistol, knife, axe, blast";
    static readonly string[] deeds = [.. Kills.Split(", "), "medkit", "grenade", "smoke", "flashbang", "sonic", "win"];

    [Theory]
    [InlineData(MissionGoal.TotalKill, Kills), InlineData(MissionGoal.KillInRow, Kills), InlineData(MissionGoal.KillInRounds, Kills)]
    [InlineData(MissionGoal.KillWithGun, "kill, headshot"), InlineData(MissionGoal.KillInRowWithGun, "kill, headshot")]
    [InlineData(MissionGoal.KillWithKnife, "knife"), InlineData(MissionGoal.KillWithAxe, "axe")]
    [InlineData(MissionGoal.Headshots, "headshot")]
    [InlineData(MissionGoal.UseMedkit, "medkit"), InlineData(MissionGoal.UseGrenade, "grenade")]
    [InlineData(MissionGoal.UseSmokeBomb, "smoke"), InlineData(MissionGoal.UseFlashBomb, "flashbang")]
    [InlineData(MissionGoal.UseSoundwaveBomb, "sonic")]
    [InlineData(MissionGoal.Victory, "win"), InlineData(MissionGoal.GainExp, "win")]
    public void Goals_count_their_deeds_only(MissionGoal goal, string counted)
    {
        var (me, other) = Duel();
        var missions = MissionsManager.Instance!;
        var (mission, index) = Enumerable.Range(1, MissionTable.Instance.Count).Select(MissionTable.Instance.Get)
            .Select(m => (m, Array.FindIndex(m.MissionTasks, t => t.Goal == goal))).First(static found => found.Item2 >= 0);
        int gun = mission.MissionTasks[index] is { Rule.Weapon: GoalRule.FromTask } task ? task.RequiredGunId : 4;
        Assert.Equal(counted, string.Join(", ", deeds.Where(deed =>
        {
            missions.LoadMissionDataToCurrentMissionOfId(mission.MissionId);
            Do(deed, gun, me, other);
            return missions.CurrentMissionInPlay!.MissionTasks[index].CurrentValue > 0;
        })));
    }

    [Fact]
    public void A_barrel_counts_as_the_gun_that_hit_it()
    {
        var (me, other) = Duel();
        var missions = MissionsManager.Instance!;
        missions.LoadMissionDataToCurrentMissionOfId(7);
        Assert.Equal(me.WeaponManager.CurrentWeaponId, MissionTable.Instance.GetMissionTask(7, 1).RequiredGunId);
        other.PlayerHealth.TakeDamage(new(9999, 0, WeaponIds.ArenaExplosion, me));
        Assert.Equal(1, missions.CurrentMissionInPlay!.MissionTasks[1].CurrentValue);
    }

    static void Do(string deed, int gun, PlayerManager me, PlayerManager other)
    {
        switch (deed)
        {
            case "kill": Kill(gun); break;
            case "headshot": Kill(gun, HitZone.Head); break;
            case "pistol": Kill(22); break;
            case "knife": Kill(WeaponIds.Knife); break;
            case "axe": Kill(WeaponIds.Axe); break;
            case "blast": Kill(WeaponIds.Grenade); break;
            case "medkit": Use(WeaponIds.Medkit); break;
            case "grenade": Use(WeaponIds.Grenade); break;
            case "smoke": Use(WeaponIds.SmokeGrenade); break;
            case "flashbang": Use(WeaponIds.Flashbang); break;
            case "sonic": Use(WeaponIds.SonicGrenade); break;
            case "win": GameManager.Instance!.EndRound(); break;
        }

        void Kill(int weapon, int zone = 0)
        {
            if (!other.IsAlive()) other.Life.Respawn();
            other.PlayerHealth.TakeDamage(new(9999, zone, weapon, me));
        }

        static void Use(int item)
        {
            var supply = Supplies.Current.Of(item)!;
            supply.Add(1);
            Assert.True(supply.Use());
        }
    }
}
