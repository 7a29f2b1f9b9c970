using Engine.Interface;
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
        bool isComplete = progress?.IsCompleted == true;
        progress ??= new();
        Size = new(0, 70);
        var row = Add(new Stack(across: true, gap: 14) { Align = .5f }.Fill(14, 0, 14, 0));
        row.Add(new Picture(isComplete ? "done" : task.Rule.Icon, isComplete ? Theme.Teal : Theme.MutedText).Sized(22, 22));
        var texts = row.Add(new Stack(gap: 6) { Grow = 1 }
            .With(new Label(progress.TextOf(task), Theme.Normal, Weight.Bold, isComplete ? Theme.MutedText : Theme.Text)));
        if (isComplete) return;
        if (task.Rule.HasRoundLimit) row.Add(Ui.Text("Not in Survival", Theme.Small, Theme.MutedText));
        if (task.NeedsEquippedGun && GunShop.IsOwned(task.RequiredGunId) && !GunShop.IsEquipped(task.RequiredGunId))
            row.Add(Ui.Text("Not equipped", Theme.Small, Theme.MutedText));
        var action = isUnlocked ? ActionFor(task) : null;
        if (action is null || task.Rule.Counts == Deed.Kill)
        {
            texts.Add(new ProgressBar(Theme.Progress, Theme.BarTrack) { Progress = progress.ShareOf(task) }.Sized(0, 6));
            row.Add(new Label(progress.ProgressOf(task), 15, Weight.Bold, Theme.MutedText));
        }
        if (action is var (caption, open)) row.Add(Ui.Button(caption, open, height: 40));
    }

    static (string, Action)? ActionFor(MissionTask task)
    {
        var menu = MainMenuManager.Instance!;
        var rule = task.Rule;
        if (rule.Counts is Deed.FreeCrate or Deed.GunCrate) return ("Open", () => menu.Go(MenuSection.Supplies, returns: true));
        if (rule.Weapon != GoalRule.FromTask || rule.Counts is not null && GunShop.IsOwned(task.RequiredGunId)) return null;
        return (rule.Counts is null ? rule.GunAction : "Show me", () => menu.GoToGun(task.RequiredGunId));
    }
}
