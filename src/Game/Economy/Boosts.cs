using Game.Core;
using Game.Core.Saved;

namespace Game.Economy;

/// <summary>
/// What makes a round bring more. The pro pack and half as much experience again are everybody's; double experience is for a day.
/// </summary>
public static class Boosts
{
    static GameData Record => DataManager.Instance!.Gamedata;

    /// <summary>How long experience still counts double; nothing when it doesn't.</summary>
    public static TimeSpan DoubleExperienceLeft => GameClock.Until(Record.LastXpandCashBonusTime);

    /// <summary>In place of what was left of the one before.</summary>
    internal static void DoubleExperience(int minutes) => Record.LastXpandCashBonusTime = GameClock.In(minutes);
}
