using Engine;
using Engine.Interface;
using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;
using Game.Economy;
using Game.Economy.Missions;
using Game.Interface;
using Game.Match;

namespace Game.Hud;

/// <summary>
/// Progress of the mission after a round. A completed mission is paid here, so that the next one starts with the next round.
/// </summary>
sealed class MissionOutcome() : Stack(gap: 8)
{
    const int Stars = 3;

    readonly List<(MissionInPlay Mission, TwoXClaim Claim)> completed = [];

    /// <summary>True if a mission was completed in this round.</summary>
    public bool HasCompleted => completed.Count > 0;

    /// <summary>Shows the progress of the round that has just ended.</summary>
    public void Show()
    {
        completed.Clear();
        Refresh();
    }

    /// <summary>Updates the progress after the reward was doubled, which may complete a mission.</summary>
    public void Refresh()
    {
        foreach (var old in Children) old.Destroy();
        if (MissionsManager.Instance is not { } missions) return;
        while (missions is { AwaitsCelebration: true, CurrentMissionInPlay: { IsCompleted: true } finished })
        {
            completed.Add((finished, missions.Claim()));
            RoundRewards.Instance?.Offer(completed[^1].Claim);
            World.Current.Sound.Play("Level Up");
        }
        foreach (var (finished, claim) in completed)
            Celebrate(finished, Claims.Pending.Contains(claim) ? claim.Reward : claim.Reward + claim.Reward);
        if (missions.CurrentMissionInPlay is not { IsCompleted: false } mission) return;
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
