using Engine.Interface;
using Game.Hud;
using Game.Interface;
using Game.Menu;
using Game.Menu.Popups;

namespace Game.Tutorial;

/// <summary>The result of the first battle. No round follows: players continue by choosing their name.</summary>
sealed class TutorialResult : RoundResult
{
    public TutorialResult() : base(Ui.Primary("Continue", AskForName), hasNextRound: false) { }

    public override Element FirstFocus => LeaveButton;

    /// <summary>Otherwise the match menu would offer to skip the tutorial.</summary>
    public override bool GoBack()
    {
        LeaveButton.Click();
        return true;
    }

    static void AskForName() => MainMenuManager.Instance?.Open(new EnterNamePopup(static () => MainMenuManager.Instance?.ReturnToMenu()));
}
