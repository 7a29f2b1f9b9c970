using Content;
using Engine.Input;
using Game;
using Game.Core;
using Game.Economy.Missions;
using Game.Menu;
using Game.Menu.Home;
using Game.Menu.Play;

namespace Tests;

/// <summary>Where Escape leads from pages that were opened from another section.</summary>
public sealed class MenuBackTests : GameTest
{
    readonly Screen screen;

    static MenuBackTests() => GameContent.Register();

    public MenuBackTests()
    {
        GameRoot.Build(World);
        World.LoadScene(MenuScene.Name);
        World.Run(1.5f);
        screen = new(World);
    }

    static MainMenuManager Menu => MainMenuManager.Instance!;

    [Fact]
    public void Players_go_back_to_the_mission_from_the_gun_that_it_needs()
    {
        MissionsManager.Instance!.LoadMissionDataToCurrentMissionOfId(15);
        Menu.GoAndClose<MissionsPage>();
        World.Run(1);
        foreach (string choice in (string[])["Get Kestrel", "Secondary"])
        {
            screen.Click(choice);
            World.Run(.5f);
        }
        screen.Press(Key.Escape);
        World.Run(.5f);
        Assert.True(screen.Shows("A Gun of Your Own"));
        screen.Press(Key.Escape);
        Assert.Equal(MenuSection.Home, Menu.Section);
    }

    [Fact]
    public void Going_back_twice_from_the_gun_of_a_tip_leads_home()
    {
        DataManager.Instance!.GameData.Gold = 500;
        Menu.Go<NewsPage>();
        World.Run(1);
        screen.Click("Show me");
        World.Run(1);
        Assert.Equal(MenuSection.Armoury, Menu.Section);
        screen.Press(Key.Escape);
        World.Run(1);
        Assert.True(screen.Shows("Upgrade Vesper"));
        screen.Press(Key.Escape);
        Assert.Equal(MenuSection.Home, Menu.Section);
    }
}
