using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Economy.Missions;
using Game.Interface;

namespace Game.Menu.Play;

/// <summary>A mission task with its progress. Tasks that can be completed in the menu have a button that opens the right page.</summary>
sealed class TaskRow : Box
{
    public TaskRow(MissionTask task, MissionTaskInPlay? progress, bool isUnlocked) : base(Theme.Row)
    {
        bool isComplete = progress is { IsCompleted: true };
        float value = progress?.CurrentValue ?? 0, target = Math.Max(1, task.Value);
        Size = new(0, 70);
        var row = Add(new Stack(across: true, gap: 14) { Align = .5f }.Fill(14, 0, 14, 0));
        row.Add(new Picture(isComplete ? "done" : "same", isComplete ? Theme.Teal : Theme.FaintText).Sized(22, 22));
        var texts = row.Add(new Stack(gap: 6) { Grow = 1 }
            .With(new Label(task.Text, Theme.Normal, Weight.Bold, isComplete ? Theme.MutedText : Theme.Text)));
        if (isComplete) return;
        if (task.Goal == MissionGoal.KillInRounds) row.Add(Ui.Text("Not in Survival", Theme.Small, Theme.MutedText));
        var action = isUnlocked ? ActionFor(task) : null;
        if (action is null || task.IsCounted)
        {
            texts.Add(new ProgressBar(Theme.Progress, Theme.BarTrack) { Progress = Math.Clamp(value / target, 0, 1) }.Sized(0, 6));
            row.Add(new Label($"{Texts.Number((int)value)} / {Texts.Number((int)target)}", 15, Weight.Bold, Theme.MutedText));
        }
        if (action is var (caption, open)) row.Add(Ui.Button(caption, open, height: 40));
    }

    static (string, Action)? ActionFor(MissionTask task)
    {
        var menu = MainMenuManager.Instance!;
        return task.Goal switch
        {
            MissionGoal.GunRent => ("Rent Now!", () => menu.GoToGun(task.RequiredGunId)),
            MissionGoal.GunUnlock => ("Unlock Now!", () => menu.GoToGun(task.RequiredGunId)),
            MissionGoal.GunUpgrade => ("Upgrade Now!", () => menu.GoToGun(task.RequiredGunId)),
            MissionGoal.RentCrate or MissionGoal.ClaimFreeCrate => ("Open", () => menu.Go(MenuSection.Supplies)),
            MissionGoal.KillWithGun or MissionGoal.KillInRowWithGun when !GunShop.IsEquipped(task.RequiredGunId) =>
                ("Show me", () => menu.GoToGun(task.RequiredGunId)),
            _ => null,
        };
    }
}
