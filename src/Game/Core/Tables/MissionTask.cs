using System.Text.Json;

namespace Game.Core.Tables;

/// <summary>Comparison between a task's count and its target.</summary>
public enum TaskComparison { GreaterOrEqual, LessOrEqual, Equal, GreaterThan, LessThan }

/// <summary>A task of a mission. RequiredGunId is -1 if any weapon counts.</summary>
public readonly record struct MissionTask(MissionGoal Goal, TaskComparison Comparison, float Value, int RequiredGunId, int TotalRounds)
{
    static readonly string[] terms = [.. Enum.GetNames<MissionGoal>().Select(JsonNamingPolicy.CamelCase.ConvertName)];
    static readonly string[] ordinals = ["1st", "2nd", "3rd"];

    /// <summary>Term of the description.</summary>
    public string Term => terms[(int)Goal];

    /// <summary>Description in the player's language.</summary>
    public string Text => Texts.Of(Term, new(Value, RequiredGunId, TotalRounds, Texts.Of(Ordinal)));

    public GoalRule Rule => GoalRule.Of(Goal);

    /// <summary>True if only actions with a certain gun count.</summary>
    public bool NeedsEquippedGun => Rule is { Counts: not null, Weapon: GoalRule.FromTask };

    /// <summary>Number to reach. Goals that depend on a gun are either reached or not.</summary>
    public float Target => Rule.Counts is null ? 1 : Math.Max(1, Value);

    string Ordinal => Goal == MissionGoal.GunUpgrade ? ordinals.ElementAtOrDefault((int)Value) ?? "" : "";
}

/// <summary>Reward for a star rating, and the number of rounds it requires.</summary>
public readonly record struct MissionReward(int MinRound, int MaxRound, int CashReward, int GoldReward, int DiamondReward);

/// <summary>A mission of the campaign.</summary>
public sealed record Mission(string MissionName, int MissionId, MissionTask[] MissionTasks, MissionReward OneStar,
    MissionReward TwoStar, MissionReward ThreeStar, MissionReward RetryReward)
{
    public static readonly Mission None = new("", 0, [], default, default, default, default);
}
