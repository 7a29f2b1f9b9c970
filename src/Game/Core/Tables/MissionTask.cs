using System.Text.Json;

namespace Game.Core.Tables;

/// <summary>Action or value that a task counts.</summary>
public enum MissionGoal
{
    KillWithGun, KillInRounds, KillInRow, KillInRowWithGun, KillWithAxe, KillWithKnife, UseMedkit, UseKnife, UseRemoteC4, UseGrenade,
    UsePulsePistol, RentCrate, ClaimFreeCrate, Victory, Headshots, GainExp, TotalKill, GunRent, GunUnlock, GunUpgrade, UseSmokeBomb,
    UseFlashBomb, UseSoundwaveBomb,
}

/// <summary>Comparison between a task's count and its target.</summary>
public enum TaskComparison { GreaterOrEqual, LessOrEqual, Equal, GreaterThan, LessThan }

/// <summary>Text template that describes a task.</summary>
public enum TaskDescription
{
    KillWithGun, KillInRowWithGun, KillInRow, KillInRounds, UseXNonLauncher, UseNonLauncher, Victory, Headshots, GainXp, TotalKill,
    GunUpgrade, GunUnlock, GunRent, RentCrate, ClaimFreeCrate,
}

/// <summary>A task of a mission. RequiredGunId is -1 if any weapon counts.</summary>
public readonly record struct MissionTask(MissionGoal Goal, TaskComparison Comparison, float Value, int RequiredGunId,
    int TotalRounds, TaskDescription Description)
{
    static readonly string[] terms = [.. Enum.GetNames<TaskDescription>().Select(JsonNamingPolicy.CamelCase.ConvertName)];
    static readonly string[] ordinals = ["1st", "2nd", "3rd"];

    /// <summary>Description in the player's language.</summary>
    public string Text => Texts.Of(terms[(int)Description], new(Value, RequiredGunId, TotalRounds, Texts.Of(Ordinal)));

    /// <summary>True if progress is added match by match.</summary>
    public bool IsCounted => Goal is MissionGoal.KillWithGun or MissionGoal.KillInRowWithGun;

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
