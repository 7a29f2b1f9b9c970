namespace Game.Core.Tables;

/// <summary>Campaign missions, numbered from 1 without gaps.</summary>
public sealed class MissionTable
{
    static readonly Lazy<MissionTable> table = new(static () =>
        TableFile.Load("missions", static text => Read(text, WeaponTable.Instance)));

    public static MissionTable Instance => table.Value;

    Mission[] missions = [];

    /// <param name="Do">Action to perform <paramref name="Value"/> times.</param>
    /// <param name="Gun">Required weapon. Not needed where the action implies it, as for knife or grenade.</param>
    /// <param name="Rounds">Round limit.</param>
    internal sealed record Task(MissionGoal Do, float Value = 1, int Gun = -1, int Rounds = 0,
        TaskComparison Rule = TaskComparison.GreaterOrEqual);

    /// <param name="Stars">Maximum number of rounds before the last one, for three and for two stars.</param>
    internal sealed record MissionRow(int Id, string Name, int[] Stars, int Cash, int Gold = 0, int Diamonds = 0, params Task[] Tasks);

    public static MissionTable Read(TableText text, WeaponTable weapons)
    {
        var rows = text.Parse<MissionRow[]>();
        return new() { missions = [.. rows.Select((row, i) => Make(text, row, i + 1, weapons))] };
    }

    static Mission Make(TableText text, MissionRow row, int id, WeaponTable weapons)
    {
        text.Require(row.Id == id, $"has mission {row.Id} in the place of mission {id}");
        text.Require(row.Stars is [> 0, _] && row.Stars[1] > row.Stars[0],
            $"needs two rising numbers of rounds for the stars of mission {id}");
        text.Require(row.Tasks.Length > 0, $"gives mission {id} no tasks");
        int three = row.Stars[0], two = row.Stars[1];
        return new(row.Name, id, [.. row.Tasks.Select(task => Make(text, task, id, weapons))],
            OneStar: Reward(two + 1, int.MaxValue, 3), TwoStar: Reward(three + 1, two, 2), ThreeStar: Reward(1, three, 1),
            RetryReward: Reward(1, int.MaxValue, 4));

        MissionReward Reward(int from, int to, int divisor) =>
            new(from, to, row.Cash / divisor, row.Gold / divisor, row.Diamonds / divisor);
    }

    static MissionTask Make(TableText text, Task task, int mission, WeaponTable weapons)
    {
        string description = $"the task {task.Do} of mission {mission}";
        int gun = task.Gun >= 0 ? task.Gun : GoalRule.Of(task.Do).Weapon;
        text.Require(task.Value > 0, $"gives {description} no value");
        text.Require(gun != GoalRule.FromTask, $"names no gun for {description}");
        text.Require(gun < 0 || weapons.Has(gun), $"names the unknown weapon {gun} for {description}");
        text.Require(task.Rounds > 0 || !GoalRule.Of(task.Do).HasRoundLimit, $"gives {description} no rounds");
        // Upgrade levels count from 0: the first upgrade is level 0.
        float value = task.Do == MissionGoal.GunUpgrade ? task.Value - 1 : task.Value;
        return new(task.Do, task.Rule, value, gun, task.Rounds);
    }

    public int Count => missions.Length;

    public Mission Get(int missionId) =>
        missionId >= 1 && missionId <= missions.Length ? missions[missionId - 1] : Mission.None;

    public Mission Get(string missionName)
    {
        foreach (var mission in missions) if (mission.MissionName == missionName) return mission;
        return Mission.None;
    }

    public MissionTask GetMissionTask(int missionId, int index)
    {
        var tasks = Get(missionId).MissionTasks;
        return (uint)index < (uint)tasks.Length ? tasks[index] : default;
    }
}
