using Engine.Interface;
using Game.Interface;

namespace Game.Menu;

/// <summary>Asks for confirmation before the game quits.</summary>
public sealed class ExitPanelPopup(Action methodAfterYes) : Popup
{
    CaptionButton stay = null!;

    public override Element FirstFocus => stay;

    protected override Element Layout() => Ui.Window("QUIT ZANTORIX?", 480, 0, Close, Ui.Space(2),
        Ui.Row(stay = Ui.Primary("Stay", Close, height: 50).Growing(),
            Ui.Button("Quit", Quit, Theme.Dangerous, height: 50).Growing()));

    void Quit()
    {
        Close();
        ScreenFader.Instance!.FadeToBlack(.4f, endAction: methodAfterYes);
    }
}
