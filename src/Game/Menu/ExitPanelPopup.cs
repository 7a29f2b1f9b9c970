using Engine.Interface;
using Game.Interface;

namespace Game.Menu;

/// <summary>Asks before the game ends.</summary>
public sealed class ExitPanelPopup(Action methodAfterYes) : Popup
{
    protected override Element Layout() => Ui.Window("LEAVE ZANTORIX?", 440, 0, Close,
        Ui.Row(Ui.Button("Stay", ClickOnNoButton).Growing(), Ui.Button("Exit", ClickOnYesButton, Theme.Dangerous).Growing()));

    void ClickOnYesButton()
    {
        Close();
        ScreenFader.Instance!.FadeIn(.4f, endAction: methodAfterYes);
    }

    void ClickOnNoButton() => Close();
}
