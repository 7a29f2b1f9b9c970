using Game.Core;
using Game.Core.Saved;

namespace Game.Economy;

/// <summary>Time-limited double XP. The pro pack and 50% more XP are permanent for every player.</summary>
public static class Boosts
{
    static GameData Record => DataManager.Instance!.GameData;

    /// <summary>Time left of double XP, or zero.</summary>
    public static TimeSpan DoubleExperienceLeft => GameClock.Until(Record.DoubleXpEnd);

    /// <summary>Starts double XP for this many minutes, replacing any time left.</summary>
    internal static void DoubleExperience(int minutes) => Record.DoubleXpEnd = GameClock.In(minutes);
}
