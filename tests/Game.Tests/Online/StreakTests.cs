using Game.Economy.Missions;
using Game.Match;
using MatchPhase = Game.Modes.MatchPhase;

namespace Tests;

/// <summary>Streaks follow the order in which the room relays deaths. Lost packets would change it.</summary>
public sealed class StreakTests() : MultiDeviceTest(new(5, loss: 0, latency: .04))
{
    void Kill(int device, int killer) => Do(worlds[device], () =>
        Me.PlayerHealth.TakeDamage(new(9999, 0, 4, GameManager.Instance!.FindPlayer(killer))));

    /// <summary>The victim's death is on its way to the killer's device when the killer dies.</summary>
    [Fact]
    public void A_kill_just_before_a_death_belongs_to_the_streak_of_that_life()
    {
        int me = Join(), other = Join();
        const int killThreeInRow = 5;
        Do(worlds[0], static () => MissionsManager.Instance!.LoadMissionDataToCurrentMissionOfId(killThreeInRow));
        Assert.Equal(MatchPhase.Playing, In(worlds[0], static () => GameManager.Instance!.Phase));
        for (int kills = 1; kills <= 4; kills++)
        {
            Kill(1, me);
            Play(.04f);
            if (kills == 3) Kill(0, other);
            Play(5);
            foreach (var world in worlds) Do(world, static () => Me.Life.Respawn());
            Play(1);
        }
        Assert.Equal(("Triple Kill 1, Double Kill 1", true), In(worlds[0], static () =>
            (string.Join(", ", from medal in Medal.ByRank
                where medal.IsStreak && Me.Medals[medal] > 0
                select $"{medal.Title} {Me.Medals[medal]}"),
                MissionsManager.Instance!.CurrentMissionInPlay!.MissionTasks[0].IsCompleted)));
    }
}
