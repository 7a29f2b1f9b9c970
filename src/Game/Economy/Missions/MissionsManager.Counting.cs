using Game.Core.Tables;

namespace Game.Economy.Missions;

/// <summary>Counts the player's actions for mission tasks.</summary>
public sealed partial class MissionsManager
{
    /// <summary>Counts an action for all matching tasks. Tasks that require another weapon ignore it.</summary>
    public void Count(MissionGoal deed, int weaponId = -1, float times = 1)
    {
        if (CurrentMissionInPlay is not { IsCompleted: false } mission) return;
        for (int i = 0; i < mission.MissionTasks.Count; i++)
        {
            var task = mission.MissionTasks[i];
            int asked = Table.GetMissionTask(mission.MissionId, i).RequiredGunId;
            if (task.Param != deed || task.IsCompleted || asked >= 0 && asked != weaponId) continue;
            float before = task.StartsOver ? 0 : task.CurrentValue;
            task.StartsOver = false;
            Reach(mission, i, before + times);
        }
    }

    /// <summary>Counts the use of an item.</summary>
    public void CountUse(int weaponId) { foreach (var deed in uses) Count(deed, weaponId); }

    static readonly MissionGoal[] uses = [.. Enum.GetValues<MissionGoal>().Where(static deed => $"{deed}".StartsWith("Use"))];

    void Reach(MissionInPlay mission, int index, float value)
    {
        var (asked, task) = (Table.GetMissionTask(mission.MissionId, index), mission.MissionTasks[index]);
        task.CurrentValue = value;
        if (!IsConditionSatisfied(asked.Comparison, value, asked.Value)) return;
        task.IsCompleted = true;
        MissionTaskCompleted?.Invoke(asked);
        if (mission.MissionTasks.TrueForAll(static t => t.IsCompleted)) Complete(mission);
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
        var record = Data.GameData;
        for (int i = 0; i < mission.MissionTasks.Count && !mission.IsCompleted; i++)
        {
            if (mission.MissionTasks[i].IsCompleted) continue;
            var asked = Table.GetMissionTask(mission.MissionId, i);
            int level = record.GetUpgradeLevel(asked.RequiredGunId);
            bool atHand = record.OwnedGuns.Contains(asked.RequiredGunId), rented = record.RentedGuns.Contains(asked.RequiredGunId);
            bool done = asked.Goal switch
            {
                MissionGoal.GunRent => atHand,
                MissionGoal.GunUnlock => atHand && !rented,
                MissionGoal.GunUpgrade => level >= asked.Value,
                _ => false,
            };
            if (done) Reach(mission, i, Math.Max(1, level));
        }
    }

    // ---- lives and rounds ----

    /// <summary>Ends kill streaks, at the end of a life, a round or a match.</summary>
    internal void EndRows()
    {
        foreach (var task in CurrentMissionInPlay?.MissionTasks ?? [])
            if (task.Param is MissionGoal.KillInRow or MissionGoal.KillInRowWithGun) task.StartsOver = true;
    }

    /// <summary>Restarts tasks whose round limit is reached.</summary>
    internal void EndRound(bool countsRounds = true)
    {
        EndRows();
        if (!countsRounds || CurrentMissionInPlay is not { IsCompleted: false } mission) return;
        for (int i = 0; i < mission.MissionTasks.Count; i++)
        {
            var task = mission.MissionTasks[i];
            if (task.Param != MissionGoal.KillInRounds || task.IsCompleted
                || ++task.Rounds < Table.GetMissionTask(mission.MissionId, i).TotalRounds) continue;
            (task.Rounds, task.CurrentValue) = (0, 0);
        }
    }

    /// <summary>Counts a round after its result. Star ratings depend on the number of rounds.</summary>
    internal void RoundPlayed() { if (CurrentMissionInPlay is { IsCompleted: false } mission) mission.TotalRoundsPlayed++; }
}
