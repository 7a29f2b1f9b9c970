using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Economy.Missions;
using Game.Interface;

namespace Game.Menu;

/// <summary>A mission task with its progress. Tasks that can be completed in the menu have a button that opens the right page.</summary>
sealed class TaskRow : Box
{
    public TaskRow(MissionTask asked, MissionTaskInPlay? done, bool open) : base(Theme.Row)
    {
        bool complete = done is { IsCompleted: true };
        float value = done?.CurrentValue ?? 0, target = Math.Max(1, asked.Value);
        Size = new(0, 70);
        var row = Add(new Stack(across: true, gap: 14) { Align = .5f }.Fill(14, 0, 14, 0));
        row.Add(new Picture(complete ? "done" : "same", complete ? Theme.Teal : Theme.Faint).Sized(22, 22));
        var words = row.Add(new Stack(gap: 6) { Grow = 1 }
            .With(new Label(asked.Text, Theme.Normal, Weight.Bold, complete ? Theme.Soft : Theme.Ink)));
        if (complete) return;
        if (asked.MissionParam == MissionGoal.KillInRounds) row.Add(Ui.Text("Not in Survival", Theme.Small, Theme.Soft));
        var way = open ? WayTo(asked) : null;
        if (way is null || asked.IsCounted)
        {
            words.Add(new ProgressBar(Theme.Progress, Theme.BarGround) { Progress = Math.Clamp(value / target, 0, 1) }.Sized(0, 6));
            row.Add(new Label($"{Texts.Number((int)value)} / {Texts.Number((int)target)}", 15, Weight.Bold, Theme.Soft));
        }
        if (way is var (caption, go)) row.Add(Ui.Button(caption, go, height: 40));
    }

    static (string, Action)? WayTo(MissionTask asked)
    {
        var menu = MainMenuManager.Instance!;
        return asked.MissionParam switch
        {
            MissionGoal.GunRent => ("Rent Now!", () => menu.GoToGun(asked.RequiredGunId)),
            MissionGoal.GunUnlock => ("Unlock Now!", () => menu.GoToGun(asked.RequiredGunId)),
            MissionGoal.GunUpgrade => ("Upgrade Now!", () => menu.GoToGun(asked.RequiredGunId)),
            MissionGoal.RentCrate or MissionGoal.ClaimFreeCrate => ("Open", () => menu.Go(MenuSection.Supplies)),
            MissionGoal.KillWithGun or MissionGoal.KillInRowWithGun when !GunShop.IsEquipped(asked.RequiredGunId) =>
                ("Show me", () => menu.GoToGun(asked.RequiredGunId)),
            _ => null,
        };
    }
}
