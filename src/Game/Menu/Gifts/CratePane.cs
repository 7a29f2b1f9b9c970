using Engine.Interface;
using Game.Core;
using Game.Interface;

namespace Game.Menu.Gifts;

/// <summary>A crate with the button that opens it, or the time until it can be opened.</summary>
sealed class CratePane : Pane
{
    /// <summary>Width that fits four panes in a row, or two in a portrait window.</summary>
    public static float Width => MenuUi.IsPortrait ? 328 : 288;

    const float ButtonHeight = 46;

    readonly Button openButton;
    readonly CaptionButton waitButton = Ui.Button("", null, height: ButtonHeight);

    public CratePane(string colour, string name, string description, Button open) : base(Theme.Section, edge: 16)
    {
        (openButton, MainControl, Size, waitButton.Enabled) = (open, open, new(Width, 0), false);
        this.With(new Picture($"CrateUi/{colour}").Sized(0, 100).Growing(), Ui.Text(name, 20, weight: Weight.Bold, align: .5f),
            Ui.Paragraph(description, align: .5f), Ui.Space(2), open, waitButton);
    }

    /// <summary>Updates the countdown, or shows <paramref name="unavailableReason"/> as the reason why the crate can't be opened.</summary>
    public void Refresh(TimeSpan remaining, string unavailableReason = "")
    {
        openButton.Active = remaining == TimeSpan.Zero && unavailableReason == "";
        waitButton.Active = !openButton.Active;
        if (openButton.Active) return;
        if (unavailableReason != "") waitButton.Caption.Set(Texts.Of(unavailableReason));
        else waitButton.Caption.Set($"{Texts.Of("Ready in")} {GameClock.Text(remaining)}");
    }
}
