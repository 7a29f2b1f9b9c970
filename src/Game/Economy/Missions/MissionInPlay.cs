using System.Text.Json.Serialization;
using Game.Core;
using Game.Core.Tables;

namespace Game.Economy.Missions;

/// <summary>Saved progress of one mission task.</summary>
public sealed class MissionTaskInPlay
{
    public MissionGoal Param { get; set; }
    public bool IsCompleted { get; set; }
    public float CurrentValue { get; set; }

    /// <summary>Rounds completed since a task with a round limit began to count.</summary>
    public int Rounds { get; set; }

    /// <summary>Description of the task, and the rounds that are left before its count starts over.</summary>
    public string TextOf(in MissionTask task) => IsCompleted || Rounds == 0 ? task.Text
        : $"{task.Text}, {Texts.Of("{[VALUE]} left", new(task.TotalRounds - Rounds))}";

    /// <summary>Progress from 0 to 1.</summary>
    public float ShareOf(in MissionTask task) => IsCompleted ? 1 : Math.Clamp(CurrentValue / task.Target, 0, 1);

    /// <summary>Progress in numbers: "3 / 8".</summary>
    public string ProgressOf(in MissionTask task) =>
        $"{Texts.Number((int)(IsCompleted ? task.Target : CurrentValue))} / {Texts.Number((int)task.Target)}";
}

/// <summary>Saved progress of a mission.</summary>
public sealed class MissionInPlay
{
    public int MissionId { get; set; }
    public string MissionName { get; set; } = "";

    /// <summary>Progress of each task, in the mission's order.</summary>
    public List<MissionTaskInPlay> MissionTasks { get; set; } = [];
    public bool IsCompleted { get; set; }
    public int TotalRoundsPlayed { get; set; }
    public int RewardStar { get; set; }

    /// <summary>The player has chosen another gun than the one that the mission needs. Their choice stays.</summary>
    public bool HasOtherGun { get; set; }

    public static MissionInPlay Begin(Mission mission) => new()
    {
        MissionId = mission.MissionId, MissionName = mission.MissionName,
        MissionTasks = [.. mission.MissionTasks.Select(static t => new MissionTaskInPlay { Param = t.Goal })],
    };

    /// <summary>False if the mission table has changed since the progress was saved.</summary>
    public bool Fits(Mission mission) =>
        MissionTasks.Count > 0
        && MissionTasks.Select(static t => t.Param).SequenceEqual(mission.MissionTasks.Select(static t => t.Goal));
}

[JsonSerializable(typeof(MissionInPlay))]
[JsonSourceGenerationOptions(IncludeFields = true, IgnoreReadOnlyProperties = true)]
sealed partial class MissionRecords : JsonSerializerContext;
