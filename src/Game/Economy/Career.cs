using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;
using Game.Services;

namespace Game.Economy;

/// <summary>Experience and levels. What a level brings is paid in the menu, where it can be celebrated.</summary>
public static class Career
{
    static GameData Record => DataManager.Instance!.Gamedata;

    /// <summary>
    /// Takes the experience over and climbs as far as it reaches; true when that was a level or more. At the last level nothing is
    /// gathered any more.
    /// </summary>
    public static bool Gain(int experience)
    {
        int before = Record.Level;
        if (Record.Level < LevelDataHolder.Last) Record.Experience += experience;
        while (Record.Level < LevelDataHolder.Last && LevelDataHolder.Instance.GetRequiredXP(Record.Level) is > 0 and var needed
            && Record.Experience > needed)
        {
            Record.Experience -= needed;
            Record.Level++;
        }
        if (Record.Level > before) Analytics.LogEventWithParam("LevelUpgrade", "levelNo", Record.Level);
        return Record.Level > before;
    }

    /// <summary>The completed levels whose rewards aren't paid yet: from the first, up to but without the last.</summary>
    public static (int From, int To) Unpaid => (Math.Min(Record.PaidLevel, Record.Level), Record.Level);

    /// <summary>What the menu will pay for these levels.</summary>
    public static Reward Waiting
    {
        get
        {
            var sum = new Reward();
            for (var (level, to) = Unpaid; level < to; level++) sum += RewardOf(level);
            return sum;
        }
    }

    static Reward RewardOf(int level)
    {
        var (cash, gold, diamonds) = LevelDataHolder.Instance.GetLevelRewards(level);
        return new(0, cash, gold, diamonds);
    }

    /// <summary>Pays the rewards of these levels. What was paid on another device of the player is left out.</summary>
    public static TwoXClaim PayLevels()
    {
        var sum = new Reward();
        for (var (level, to) = Unpaid; level < to; level++) sum += DataManager.Instance!.Grant($"lvl:{level}", RewardOf(level));
        Record.PaidLevel = Record.Level;
        return Claims.Keep(TwoXClaimType.LevelUpgrade, Record.Level - 1, sum);
    }
}
