using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;
using Game.Services;

namespace Game.Economy;

/// <summary>XP and levels. Level rewards are paid in the menu, which also celebrates them.</summary>
public static class Levels
{
    static GameData Record => DataManager.Instance!.GameData;

    /// <summary>
    /// Adds XP and raises the level as far as it allows. Returns true if at least one level was gained. At
    /// the last level, XP no longer accumulates.
    /// </summary>
    public static bool AddExperience(int experience)
    {
        int before = Record.Level;
        if (Record.Level < LevelTable.Last) Record.Experience += experience;
        Record.LevelUp();
        if (Record.Level > before) Analytics.LogEventWithParam("LevelUpgrade", "levelNo", Record.Level);
        return Record.Level > before;
    }

    /// <summary>Progress to the next level from 0 to 1. At the last level, it is 1.</summary>
    public static float Progress => Record.Level == LevelTable.Last ? 1
        : Record.Experience / (float)Math.Max(1, LevelTable.Instance.GetRequiredXP(Record.Level));

    /// <summary>Completed levels whose rewards aren't paid yet. From is inclusive, To is exclusive.</summary>
    public static (int From, int To) Unpaid => (Math.Min(Record.PaidLevel, Record.Level), Record.Level);

    /// <summary>Total reward of these unpaid levels.</summary>
    public static Reward UnpaidReward
    {
        get
        {
            var sum = new Reward();
            for (var (level, to) = Unpaid; level < to; level++) sum += RewardOf(level);
            return sum;
        }
    }

    static Reward RewardOf(int level) => LevelTable.Instance.GetLevelRewards(level);

    /// <summary>Pays the rewards of all unpaid levels, except those already paid on another device of the player.</summary>
    public static TwoXClaim PayLevels()
    {
        var sum = new Reward();
        for (var (level, to) = Unpaid; level < to; level++) sum += DataManager.Instance!.Progress.Grant($"lvl:{level}", RewardOf(level));
        Record.PaidLevel = Record.Level;
        return Claims.Store(TwoXClaimType.LevelUpgrade, Record.Level - 1, sum);
    }
}
