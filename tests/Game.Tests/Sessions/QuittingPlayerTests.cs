using Game.Core;
using Game.Core.Saved;
using Game.Match;
using Game.Menu;

namespace Tests;

/// <summary>
/// A player who quits at every step and continues the next day. They can play each day and lose nothing. .ci/run plays it in a window.
/// </summary>
[Trait("Category", "Match")]
public sealed class QuittingPlayerTests() : PlayTest(folder)
{
    static readonly string folder = Directory.CreateTempSubdirectory("zantorix-week-").FullName;

    static GameData Record => DataManager.Instance!.GameData;

    [Fact]
    public void Quitting_at_every_step_loses_nothing()
    {
        OpenMenu();                                               // only looks at the first page
        NextDay();
        Click("Scout");
        Click("START");
        WaitUntil("the first battle", () => GameManager.Instance is { LocalPlayer: not null });
        Wait(5);
        NextDay();                                                // during the first battle, which can be resumed
        BeginAsNewcomer();
        NextDay();                                                // at its result, with all rewards
        Assert.Equal((1, false), (Record.Victories, Says("Choose your fighter")));
        WaitUntil("the new level is celebrated", () => Says("Continue"));
        NextDay();
        WaitUntil("a gift waits", () => Says("Collect"));
        NextDay();
        WaitUntil("the gift still waits", () => Says("Collect"));
        Wait(.6f);
        Click("Collect");
        NextDay();
        int gold = Record.Gold;
        WaitUntil("the next gift waits", () => Says("Collect"));
        Wait(.6f);
        Click("Collect");                                         // a gun for an hour, equipped immediately
        WaitUntil("it is there", () => Says("OK") || Says("Not now"));
        Wait(5);
        Click(Says("OK") ? "OK" : "Not now");
        Wait(3);
        Click("ARMOURY");
        Wait(3);
        NextDay();
        Assert.True(Record.Gold >= gold);                         // nothing was spent by accident
        WaitUntil("the calendar", () => Says("Collect"));
        Wait(.6f);
        Press(Engine.Input.Key.Escape);
        Wait(3);
        Click("PLAY NOW");                                        // the first press may only end the dimming
        Wait(1);
        if (World.ActiveScene == MenuScene.Name) Click("PLAY NOW");
        WaitUntil("a match", () => GameManager.Instance is { IsTutorial: false, LocalPlayer: not null });
        World.Storage.Close();
        Directory.Delete(folder, true);
    }

    void OpenMenu()
    {
        OnboardingProgress.IsEnabled = true;
        World.LoadScene(MenuScene.Name);
        Wait(1);
    }

    void NextDay()
    {
        ReturnTomorrow();
        OpenMenu();
    }
}
