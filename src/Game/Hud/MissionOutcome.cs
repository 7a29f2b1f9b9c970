using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Economy.Missions;
using Game.Interface;
using Game.Match;

namespace Game.Hud;

/// <summary>Missions completed in a round, and the progress of the current one.</summary>
sealed class MissionOutcome() : Stack(gap: 8)
{
    const int Stars = 3;

    public void Refresh()
    {
        foreach (var old in Children) old.Destroy();
        var completed = RoundRewards.Instance?.CompletedMissions ?? [];
        foreach (var (finished, claim) in completed)
            Celebrate(finished, Claims.Pending.Contains(claim) ? claim.Reward : claim.Reward + claim.Reward);
        if (MissionsManager.Instance?.CurrentMissionInPlay is not { IsCompleted: false } mission) return;
        bool isNext = completed.Count > 0 || GameManager.Instance is { IsTutorial: true }; // kills of the first battle don't count
        Add(MenuUi.Caption(isNext ? "NEXT MISSION" : "MISSION"));
        for (int i = 0; i < mission.MissionTasks.Count; i++)
            AddTask(mission.MissionTasks[i], MissionTable.Instance.GetMissionTask(mission.MissionId, i));
    }

    void Celebrate(MissionInPlay mission, Reward reward)
    {
        var row = new Stack(across: true, gap: 6) { Align = .5f };
        for (int i = 0; i < Stars; i++) row.Add(new Picture("star", i < mission.RewardStar ? Theme.Gold : Theme.Border).Sized(22, 22));
        row.With(Ui.Space(4), Ui.Text(mission.MissionName, 15, weight: Weight.Bold), Ui.Space());
        RewardRows.AddTo(row, reward);
        this.With(MenuUi.Caption("MISSION COMPLETE", Theme.Gold), row);
        if (mission.MissionId == MissionTable.Instance.Count) Add(Ui.Text("Campaign complete", 24, Theme.Gold, Weight.Black));
    }

    void AddTask(MissionTaskInPlay task, MissionTask definition) =>
        this.With(new Stack(gap: 5).With(new Stack(across: true, gap: 8) { Align = .5f }.With(
            new Label(task.TextOf(definition), 15, Weight.Bold), Ui.Space(),
            new Label(MissionsManager.ProgressInMatch(task, definition), 15, Weight.Bold, task.IsCompleted ? Theme.Gold : Theme.MutedText)),
            new ProgressBar(Theme.Progress, Theme.BarTrack) { Progress = task.ShareOf(definition) }.Sized(0, 5)));
}
