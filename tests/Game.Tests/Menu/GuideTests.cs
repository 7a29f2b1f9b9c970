using Content;
using Engine.Input;
using Game;
using Game.Core;
using Game.Match;
using Game.Menu;

namespace Tests;

/// <summary>The menu shows new players the button that comes next.</summary>
public sealed class GuideTests : GameTest
{
    readonly Screen screen;

    static GuideTests() => GameContent.Register();

    public GuideTests()
    {
        GameRoot.Build(World);
        World.LoadScene(MenuScene.Name);
        World.Run(1.5f);
        screen = new(World);
    }

    static void BeginGuide()
    {
        DataManager.Instance!.GameData.LastGiftDateTime = GameClock.Local; // no window opens by itself
        OnboardingProgress.IsEnabled = true;
        OnboardingProgress.EndTutorial();
    }

    [Theory]
    [InlineData(PadButton.B), InlineData(PadButton.Start)]
    public void Players_can_go_elsewhere_while_the_guide_highlights_a_button(PadButton leave)
    {
        BeginGuide();
        World.Run(2);
        var highlighted = World.Interface.Focus;
        screen.Press(PadButton.Up);
        Assert.Equal(highlighted, World.Interface.ShownFocus);
        Assert.Throws<InvalidOperationException>(() => screen.Click("PLAY NOW"));
        screen.Press(leave);
        screen.Press(PadButton.Up);
        Assert.NotEqual(highlighted, World.Interface.ShownFocus);
        screen.Click("PLAY NOW");
        Assert.True(World.RunUntil(static () => GameManager.Instance is not null, 10));
    }

    [Fact]
    public void A_dimmed_play_button_starts_a_match_with_the_first_click()
    {
        BeginGuide();
        World.Run(3);
        screen.ClickThrough("PLAY NOW");
        Assert.True(World.RunUntil(static () => GameManager.Instance is not null, 10));
    }

    [Fact]
    public void Windows_open_before_the_guide_highlights_a_button()
    {
        const string hint = "Complete missions for cash, gold and diamonds";
        BeginGuide();
        DataManager.Instance!.GameData.Level = 2;                 // its reward is waiting, as after the first battle
        LoadingScreen.Instance!.Show();
        World.Run(2);
        World.LoadScene(MenuScene.Name);
        Assert.True(World.RunUntil(() => screen.Shows("LEVEL 2") || screen.Shows(hint), 5));
        Assert.False(screen.Shows(hint));
    }

    [Fact]
    public void Other_pages_are_not_covered_after_players_have_gone_elsewhere()
    {
        BeginGuide();
        World.Run(3);
        screen.Press(PadButton.B);
        screen.Click("FIGHTER");
        World.Run(1);
        Assert.False(screen.Shows("Back to Home"));
        screen.Click("HOME");
        World.Run(1);
        Assert.True(screen.Shows("Complete missions for cash, gold and diamonds"));
    }

    [Fact]
    public void The_guide_ends_when_players_go_online()
    {
        BeginGuide();
        World.Run(3);
        _ = MainMenuManager.Instance!.QuickPlay();
        Assert.False(OnboardingProgress.HighlightsMenu);
    }

    [Fact]
    public void A_press_counts_if_the_guide_appears_at_that_moment()
    {
        BeginGuide();
        Assert.True(World.RunUntil(() => screen.Shows("Complete missions for cash, gold and diamonds"), 3));
        screen.Click("PLAY NOW");
        Assert.True(World.RunUntil(static () => GameManager.Instance is not null, 10));
    }
}
