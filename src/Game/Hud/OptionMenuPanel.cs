using Engine.Interface;
using Game.Interface;

namespace Game.Hud;

/// <summary>The menu in a match: go on, or leave after a warning.</summary>
public sealed class OptionMenuPanel : Panel
{
    Element choices = null!, warningPopup = null!;

    protected override Element Layout() => new Element().Fill().With(
        choices = Ui.Window("Pause", 420, 300, Ui.Primary("Continue", Close), Ui.Button("Leave match", () => Ask(true))),
        warningPopup = Ui.Window("Leave this match?", 460, 270, Ui.Text("What you have reached in this round is lost.", Theme.Normal, Theme.Soft),
            Ui.Button("Leave", OnWarningExitButtonClicked, Theme.Dangerous), Ui.Button("Stay", () => Ask(false))));

    protected override void OnEnabled() { base.OnEnabled(); Ask(false); }

    void Ask(bool sure) => (choices.Active, warningPopup.Active) = (!sure, sure);

    void OnWarningExitButtonClicked() => World.LoadScene("Mainmenu");

    public override bool GoBack()
    {
        if (warningPopup.Active) Ask(false); else Close();
        return true;
    }
}
