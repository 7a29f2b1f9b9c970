using Engine.Input;
using Engine.Interface;
using Game.Core;
using Game.Economy;
using Game.Economy.Missions;
using Game.Interface;
using Game.Menu;
using Game.Menu.Home;
using Game.Menu.Play;

namespace Tests;

/// <summary>Where Escape leads from pages that were opened from another section.</summary>
public sealed class MenuBackTests : MenuTest
{
    readonly Screen screen;

    public MenuBackTests() => screen = OpenMenu(isNewPlayer: true);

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

    /// <summary>Players may look for diamonds while they choose a fighter, or for a gun that isn't for sale.</summary>
    [Theory]
    [InlineData(MenuSection.Fighter, "Rocketeer", "5,000"), InlineData(MenuSection.Armoury, "Aurora", "Go to rewards")]
    public void Going_back_from_the_exchange_or_rewards_leads_to_what_was_selected(MenuSection section, string selected, string link)
    {
        DataManager.Instance!.GameData.Cash = 5000;
        Menu.Go(section);
        World.Run(1.5f);
        var card = screen.Find(selected)!;
        for (var e = card.Parent; e is not null; e = e.Parent) if (e is ScrollList list) list.ScrollPosition = 1;
        World.Run(.6f);
        foreach (string choice in (string[])[selected, link])
        {
            screen.Click(choice);
            World.Run(.6f);
        }
        Assert.Equal(MenuSection.Supplies, Menu.Section);
        screen.Press(Key.Escape);
        World.Run(.6f);
        Assert.Equal(section, Menu.Section);
        Assert.Equal(Theme.SelectedCard, ((Button)card).Style);
        screen.Press(Key.Escape);
        Assert.Equal(MenuSection.Home, Menu.Section);
    }

    [Fact]
    public void The_armoury_scrolls_to_the_equipped_gun()
    {
        var record = DataManager.Instance!.GameData;
        record.Own(10);
        GunShop.Instance!.Equip(10);
        Menu.Go(MenuSection.Armoury);
        World.Run(1);
        screen.Click("Wayfinder");                                // fails if it isn't in view
    }
}
