using System.Text.Json;

namespace Game.Core.Tables;

/// <summary>What a task counts.</summary>
public enum MissionParamEnum
{
    KillWithGun, KillInRounds, KillInRow, KillInRowWithGun, KillWithAxe, KillWithKnife, UseMedkit, UseKnife, UseRemoteC4, UseGrenade,
    UsePulsePistol, RentCrate, ClaimFreeCrate, Victory, Headshots, GainExp, TotalKill, GunRent, GunUnlock, GunUpgrade, UseSmokeBomb,
    UseFlashBomb, UseSoundwaveBomb,
}

/// <summary>How a count is compared with its target.</summary>
public enum TaskCompletionRules { GreaterOrEqual, LessOrEqual, Equal, GreaterThan, LessThan }

/// <summary>Which sentence tells the player of a task.</summary>
public enum DescriptionEnum
{
    KillWithGun, KillInRowWithGun, KillInRow, KillInRounds, UseXNonLauncher, UseNonLauncher, Victory, Headshots, GainXp, TotalKill,
    GunUpgrade, GunUnlock, GunRent, RentCrate, ClaimFreeCrate,
}

/// <summary>One task of a mission. A gun of -1 is none.</summary>
public readonly record struct MissionTask(MissionParamEnum MissionParam, TaskCompletionRules TaskRule, float Value, int RequiredGunId,
    int TotalRounds, DescriptionEnum Description)
{
    static readonly string[] terms = [.. Enum.GetNames<DescriptionEnum>().Select(JsonNamingPolicy.CamelCase.ConvertName)];
    static readonly string[] ordinals = ["1st", "2nd", "3rd"];

    /// <summary>What is to be done, in the player's language.</summary>
    public string Text => Texts.Of(terms[(int)Description], new(Value, RequiredGunId, TotalRounds, Texts.Of(Ordinal)));

    /// <summary>Progress is made in matches, one by one.</summary>
    public bool IsCounted => MissionParam is MissionParamEnum.KillWithGun or MissionParamEnum.KillInRowWithGun;

    string Ordinal => MissionParam == MissionParamEnum.GunUpgrade ? ordinals.ElementAtOrDefault((int)Value) ?? "" : "";
}

/// <summary>What a star grade brings, and the rounds that it stands for.</summary>
public readonly record struct MissionReward(int MinRound, int MaxRound, int CashReward, int GoldReward, int DiamondReward);

/// <summary>A mission of the campaign.</summary>
public sealed record MissionTasksData(string MissionName, int MissionId, MissionTask[] MissionTasks, MissionReward OneStar,
    MissionReward TwoStar, MissionReward ThreeStar, MissionReward RetryReward)
{
    public static readonly MissionTasksData None = new("", 0, [], default, default, default, default);
}
