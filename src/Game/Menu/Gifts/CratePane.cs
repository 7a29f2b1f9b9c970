using Engine.Interface;
using Game.Core;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Gifts;

/// <summary>A crate with the button that opens it, or the time until it can be opened.</summary>
sealed class CratePane : Pane
{
    /// <summary>Width that fits four panes in a row, or two in an upright window.</summary>
    public static float Wide => MenuUi.IsUpright ? 328 : 288;

    const float High = 46;

    readonly Button open;
    readonly CaptionButton waits = Ui.Button("", null, height: High);

    public CratePane(string colour, string name, string about, Button open) : base(Theme.Ground, edge: 16)
    {
        (this.open, Size, waits.Enabled) = (open, new(Wide, 0), false);
        this.With(new Picture($"CrateUi/{colour}").Sized(0, 100).Growing(), Ui.Text(name, 20, weight: Weight.Bold, align: .5f),
            Ui.Paragraph(about, align: .5f), Ui.Space(2), open, waits);
    }

    /// <summary>Updates the countdown, or shows <paramref name="otherwise"/> as the reason why the crate can't be opened.</summary>
    public void Refresh(TimeSpan left, string otherwise = "")
    {
        open.Active = left == TimeSpan.Zero && otherwise == "";
        waits.Active = !open.Active;
        if (open.Active) return;
        if (otherwise != "") waits.Caption.Set(Texts.Of(otherwise));
        else waits.Caption.Set($"{Texts.Of("Ready in")} {GameClock.Text(left)}");
    }
}
