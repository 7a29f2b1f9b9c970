using Engine.Interface;
using Game.Interface;

namespace Game.Menu.Popups;

/// <summary>Asks for confirmation before the game quits.</summary>
public sealed class QuitPopup(Action quit) : Popup
{
    CaptionButton stayButton = null!;

    public override Element FirstFocus => stayButton;

    protected override Element Layout() => Ui.Window("Quit Zantorix?", 480, Close, Ui.Space(2),
        Ui.Row(Ui.Button("Quit", FadeAndQuit, Theme.Dangerous, height: 50).Growing(),
            stayButton = Ui.Primary("Stay", Close, height: 50).Growing()));

    void FadeAndQuit()
    {
        Close();
        ScreenFader.Instance!.FadeToBlack(.4f, quit);
    }
}
