using Game.Core;
using Game.Core.Tables;
using Game.Modes;

namespace Game.Economy.Missions;

/// <summary>Counts the player's actions for mission tasks.</summary>
public sealed partial class MissionsManager
{
    /// <summary>True if rounds count for stars and round limits. Those with one life per player are too short.</summary>
    internal static bool CountsRounds => MatchSettings.Current.Mode.Respawns;

    /// <summary>True for tasks with a round limit in modes whose rounds don't count.</summary>
    public static bool IsPaused(MissionTask task) => task.Rule.HasRoundLimit && !CountsRounds;

    /// <summary>Progress in numbers, or a note that the task doesn't count in this match.</summary>
    public static string ProgressInMatch(MissionTaskInPlay progress, in MissionTask task) =>
        !progress.IsCompleted && IsPaused(task) ? Texts.Of("Not in Survival") : progress.ProgressOf(task);

    /// <summary>Counts a deed for all tasks of the current mission that ask for it.</summary>
    public void Count(Deed deed, int weaponId = -1, float times = 1)
    {
        if (CurrentMissionInPlay is not { IsCompleted: false } mission) return;
        for (int i = 0; i < mission.MissionTasks.Count; i++)
        {
            var (task, asked) = (mission.MissionTasks[i], Table.GetMissionTask(mission.MissionId, i));
            if (task.IsCompleted || asked.Rule.Counts != deed || asked.RequiredGunId >= 0 && asked.RequiredGunId != weaponId
                || IsPaused(asked)) continue;
            Reach(mission, i, task.CurrentValue + times);
        }
    }

    void Reach(MissionInPlay mission, int index, float value)
    {
        var (asked, task) = (Table.GetMissionTask(mission.MissionId, index), mission.MissionTasks[index]);
        task.CurrentValue = value;
        if (!IsConditionSatisfied(asked.Comparison, value, asked.Value)) return;
        task.IsCompleted = true;
        MissionTaskCompleted?.Invoke(asked);
        if (mission.MissionTasks.TrueForAll(static t => t.IsCompleted)) Complete(mission);
        GunShop.Instance?.PutAwayGuns();
    }

    public static bool IsConditionSatisfied(TaskComparison rule, float currentValue, float targetValue) => rule switch
    {
        TaskComparison.GreaterOrEqual => currentValue >= targetValue,
        TaskComparison.LessOrEqual => currentValue <= targetValue,
        TaskComparison.Equal => currentValue == targetValue,
        TaskComparison.GreaterThan => currentValue > targetValue,
        TaskComparison.LessThan => currentValue < targetValue,
        _ => true,
    };

    /// <summary>Updates tasks about owned, rented or upgraded guns. Earlier purchases count too.</summary>
    public void GunsChanged()
    {
        if (CurrentMissionInPlay is not { IsCompleted: false } mission) return;
        for (int i = 0; i < mission.MissionTasks.Count && !mission.IsCompleted; i++)
        {
            var asked = Table.GetMissionTask(mission.MissionId, i);
            if (!mission.MissionTasks[i].IsCompleted && asked.Rule.IsFulfilled(Data.GameData, asked))
                Reach(mission, i, Math.Max(1, Data.GameData.GetUpgradeLevel(asked.RequiredGunId)));
        }
    }

    // ---- lives and rounds ----

    /// <summary>Ends kill streaks, at the end of a life, a round or a match.</summary>
    internal void EndStreaks()
    {
        foreach (var task in CurrentMissionInPlay?.MissionTasks ?? [])
            if (!task.IsCompleted && GoalRule.Of(task.Param).IsStreak) task.CurrentValue = 0;
    }

    /// <summary>Restarts tasks whose round limit is reached.</summary>
    internal void EndRound()
    {
        EndStreaks();
        if (CurrentMissionInPlay is not { IsCompleted: false } mission) return;
        for (int i = 0; i < mission.MissionTasks.Count; i++)
        {
            var (task, asked) = (mission.MissionTasks[i], Table.GetMissionTask(mission.MissionId, i));
            if (!asked.Rule.HasRoundLimit || task.IsCompleted || IsPaused(asked) || ++task.Rounds < asked.TotalRounds) continue;
            (task.Rounds, task.CurrentValue) = (0, 0);
        }
    }

    /// <summary>Counts a round after its result. Star ratings depend on the number of rounds.</summary>
    internal void RoundPlayed()
    {
        if (CountsRounds && CurrentMissionInPlay is { IsCompleted: false } mission) mission.TotalRoundsPlayed++;
    }
}
