using Engine;
using Engine.Input;
using Engine.Interface;
using Game.Menu;
using Game.Menu.Account;
using Game.Services;

namespace Tests;

/// <summary>The account window, and the message about progress that is only online.</summary>
public sealed class AccountPopupTests : MenuTest
{
    readonly Screen screen;

    public AccountPopupTests() => screen = OpenMenu();

    [Fact]
    public void A_code_can_be_entered_after_a_failed_sign_in()
    {
        var account = new FakeAccount { State = OnlineState.SignedOut };
        OnlineServices.Account = account;
        MainMenuManager.Instance!.Open(new AccountPopup());
        World.Run(.5f);
        screen.Click("Sign in");
        screen.Click("Sign in");
        screen.All().OfType<TextInput>().Single().Begin();
        foreach (char letter in "abc") World.Input.Feed(InputEvent.Typed(letter));
        screen.Press(Key.Enter);
        Assert.Equal("abc", account.UsedCode);
    }

    [Fact]
    public void Progress_that_is_only_online_is_offered_once_and_stays_in_the_account_window()
    {
        var account = new FakeAccount { HasUnmergedProgress = true };
        while (!MainMenuManager.Instance!.IsHomeUncovered) screen.Press(Key.Escape); // closes the daily gift
        OnlineServices.Account = account;
        World.Run(1);
        screen.Click("Not now");
        World.Run(2);
        Assert.False(screen.Shows("More progress online"));
        MainMenuManager.Instance.Open(new AccountPopup());
        World.Run(1);
        screen.Click("More progress online");
        screen.Click("Get it");
        Assert.False(account.HasUnmergedProgress);
    }

    [Fact]
    public void The_account_window_shows_when_progress_has_been_saved()
    {
        var account = new FakeAccount();
        OnlineServices.Account = account;
        MainMenuManager.Instance!.Open(new AccountPopup());
        foreach (bool isSaved in (bool[])[false, true])
        {
            account.IsSavedOnline = isSaved;
            World.Run(1.1f);
            Assert.Equal(isSaved, screen.All().OfType<Label>().Any(static label => $"{label.Text}".Contains("is saved online")));
        }
    }
}
