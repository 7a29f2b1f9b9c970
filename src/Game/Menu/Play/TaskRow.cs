using Engine.Interface;
using Game.Campaign.Missions;
using Game.Core.Tables;
using Game.Interface;

namespace Game.Menu;

/// <summary>One task of a mission and how far it has come; what the menu can fulfil has a button that leads there.</summary>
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
        if (open && WayTo(asked) is var (caption, go)) row.Add(Ui.Button(caption, go, height: 40));
        else
        {
            words.Add(new Bar(Theme.Progress, Theme.BarGround) { Share = Math.Clamp(value / target, 0, 1) }.Sized(0, 6));
            row.Add(new Label($"{value:0} / {target:0}", 15, Weight.Bold, Theme.Soft));
        }
    }

    static (string, Action)? WayTo(MissionTask asked)
    {
        var menu = MainMenuManager.Instance!;
        return asked.MissionParam switch
        {
            MissionParamEnum.GunRent => ("Rent Now!", () => menu.GoToGun(asked.RequiredGunId)),
            MissionParamEnum.GunUnlock => ("Unlock Now!", () => menu.GoToGun(asked.RequiredGunId)),
            MissionParamEnum.GunUpgrade => ("Upgrade Now!", () => menu.GoToGun(asked.RequiredGunId)),
            MissionParamEnum.RentCrate or MissionParamEnum.ClaimFreeCrate => ("Open", () => menu.Go(MenuPlace.Supplies)),
            _ => null,
        };
    }
}
