using System.Text.Json.Serialization;
using Game.Core.Tables;

namespace Game.Campaign.Missions;

/// <summary>How far one task has come, as it is saved.</summary>
public sealed class MissionTaskInPlay
{
    public MissionParamEnum Param { get; set; }
    public bool IsCompleted { get; set; }
    public float CurrentValue { get; set; }

    /// <summary>Rounds that have ended since a task which allows only so many began to count.</summary>
    public int Rounds { get; set; }

    /// <summary>The row is broken: what counts next is the first again. What was reached before stays to be seen until then.</summary>
    [JsonIgnore] public bool StartsOver { get; set; }
}

/// <summary>How far a mission has come, as it is saved.</summary>
public sealed class MissionInPlay
{
    public int MissionId { get; set; }
    public string MissionName { get; set; } = "";

    /// <summary>One for each task of the mission, in the same order.</summary>
    public List<MissionTaskInPlay> MissionTasks { get; set; } = [];
    public bool IsCompleted { get; set; }
    public int TotalRoundsPlayed { get; set; }
    public int RewardStar { get; set; }

    public static MissionInPlay Begin(MissionTasksData mission) => new()
    {
        MissionId = mission.MissionId, MissionName = mission.MissionName,
        MissionTasks = [.. mission.MissionTasks.Select(static t => new MissionTaskInPlay { Param = t.MissionParam })],
    };

    /// <summary>The table may have changed since it was saved.</summary>
    public bool Fits(MissionTasksData mission) =>
        MissionTasks.Count > 0
        && MissionTasks.Select(static t => t.Param).SequenceEqual(mission.MissionTasks.Select(static t => t.MissionParam));
}
