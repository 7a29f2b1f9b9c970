using Engine.Interface;
using Game.Interface;

namespace Game.Menu.Gifts;

/// <summary>Reports that no video is available, with a retry button.</summary>
public sealed class NoVideoPopup(Action tryAgain) : Popup
{
    Button retryButton = null!;

    public override Element FirstFocus => retryButton;

    protected override Element Layout() => Ui.Window("No video available", 460, Close,
        Ui.Paragraph("Try again in a moment.", Theme.Normal), retryButton = Ui.Primary("Try again", TryAgain));

    void TryAgain()
    {
        Close();
        tryAgain();
    }
}
