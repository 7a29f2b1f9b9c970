using Engine;
using Game.Core;
using Game.Core.Tables;

namespace Game.Economy;

/// <summary>Experience and levels. What a level brings is paid in the menu, where it can be celebrated.</summary>
public static class Career
{
    const string OldLevel = "OldLevel", NewLevel = "NewLevel";

    static DataManager Data => DataManager.Instance!;

    /// <summary>
    /// Takes the experience over and climbs as far as it reaches; true when that was a level or more. At the last level nothing is
    /// gathered any more.
    /// </summary>
    public static bool Gain(int experience)
    {
        var record = Data.Gamedata;
        int before = record.Level;
        if (record.Level < LevelDataHolder.Last) record.Experience += experience;
        while (record.Level < LevelDataHolder.Last && LevelDataHolder.Instance.GetRequiredXP(record.Level) is > 0 and var needed
            && record.Experience > needed)
        {
            record.Experience -= needed;
            record.Level++;
        }
        if (record.Level == before) return false;
        var choices = World.Current.Storage.Preferences;
        if (Unpaid.From == Unpaid.To) choices.Set(OldLevel, before);
        choices.Set(NewLevel, record.Level);
        return true;
    }

    /// <summary>The levels that were left behind and not yet paid for: from the first, up to but without the last.</summary>
    public static (int From, int To) Unpaid
    {
        get
        {
            var choices = World.Current.Storage.Preferences;
            return (choices.Int(OldLevel, 1), choices.Int(NewLevel, 1));
        }
    }

    /// <summary>Pays for them, once.</summary>
    public static Reward PayLevels()
    {
        var (from, to) = Unpaid;
        var sum = new Reward();
        for (int level = from; level < to; level++)
        {
            var (cash, gold, diamonds) = LevelDataHolder.Instance.GetLevelRewards(level);
            sum += new Reward(0, cash, gold, diamonds);
        }
        World.Current.Storage.Preferences.Set(OldLevel, to);
        sum.PayMoney();
        return sum;
    }
}
