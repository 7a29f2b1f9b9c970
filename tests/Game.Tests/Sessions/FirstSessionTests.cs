using Engine;
using Engine.Input;
using Game.Core;
using Game.Core.Saved;
using Game.Match;
using Game.Menu;
using Game.Online;

namespace Tests;

/// <summary>
/// A player's first evening, from the first page until they quit. All gifts, purchases and rewards are there the next day.
/// .ci/run plays it in a window.
/// </summary>
[Trait("Category", "Match")]
public sealed class FirstSessionTests() : PlayTest(folder)
{
    const int Brisk = 12, Medic = 4;

    static readonly string folder = Directory.CreateTempSubdirectory("zantorix-evening-").FullName;

    static GameData Record => DataManager.Instance!.GameData;

    [Fact]
    public void All_progress_is_there_the_next_day()
    {
        BeginAsNewcomer();
        Click("Double rewards");
        Click("Continue");
        Name("Marlow");
        Assert.Equal("Marlow", Record.PlayerName);
        TakeGifts();
        LearnTheMenu();
        PlayTheMission();
        Spend();
        var (name, cash, level, guns) = (Record.PlayerName, Record.Cash, Record.Level, Record.OwnedGuns.Values.ToArray());
        DataManager.Instance!.SaveGameData();
        ReturnTomorrow();
        Assert.Equal((name, cash, level), (Record.PlayerName, Record.Cash, Record.Level));
        Assert.Equal(guns, Record.OwnedGuns.Values);
        Assert.Equal(Medic, DataManager.Instance!.GameData.EquippedOutfit.Character);
        World.Storage.Close();
        Directory.Delete(folder, true);
    }

    void Name(string name)
    {
        Wait(1);
        for (int i = 0; i < 2; i++) Press(Key.Up);                // the first press only shows the focus
        for (int i = 0; i < 16; i++) Press(Key.Backspace);
        foreach (char letter in name) World.Input.Feed(InputEvent.Typed(letter));
        Wait(.1f);
        Click("OK");
    }

    void LearnTheMenu()
    {
        foreach (string lit in (string[])["ARMOURY", "Upgrade", "OK", "HOME", "First Steps"])
        {
            Wait(3);
            Click(lit);
        }
        Wait(3);
    }

    /// <summary>A bot plays for the player until the mission is complete.</summary>
    void PlayTheMission()
    {
        PlayerSpawner.IsLocalPlayerAutomated = true;
        Click("START");
        WaitUntil("he is in the match", () => GameManager.Instance is { IsTutorial: false } match && match.LocalPlayer.Exists());
        FinishMission();
        Click("Double rewards");
        Click("Leave");
        WaitUntil("his new levels are celebrated", () => World.ActiveScene == MenuScene.Name && Says("Continue"));
        Wait(1);
        Click("Continue");
    }

    void Spend()
    {
        Wait(2);
        Click("ARMOURY");
        Wait(1);
        Click("Brisk");
        Click("Buy");
        Wait(1);
        Assert.Contains(Brisk, Record.OwnedGuns.Values);
        Click("Not now");
        Wait(1);
        Click("FIGHTER");
        Wait(1);
        Click("Medic");
        Click("Buy Medic");
        Wait(1);
        Click("Equip");
        Assert.Equal(Medic, DataManager.Instance!.GameData.EquippedOutfit.Character);
        Click("SUPPLIES");
        Wait(1);
        Click("Open");                                            // the free one is the first
        Wait(6);
        Click("OK");
    }
}
