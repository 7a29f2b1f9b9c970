using Content;
using Engine;
using Engine.Input;
using Game;
using Game.Menu;
using Game.Services;

namespace Tests;

/// <summary>The game's own films: who watches one to its end is paid, and the menu is as it was.</summary>
public sealed class FilmTests : GameTest
{
    static FilmTests() => GameContent.Offer();

    readonly Screen screen;
    int paid, missing;

    public FilmTests()
    {
        GameRoot.Build(World);
        World.LoadScene(MenuScene.Name);
        World.Run(1.5f);
        screen = new(World);
    }

    void Watch() => Outside.Adverts.Show("test", () => paid++, () => missing++);

    [Fact]
    public void A_film_pays_at_its_end_and_gives_the_menu_back()
    {
        var (air, eye) = (World.Drawing.Air, World.Drawing.Cameras[0]);
        int views = World.Drawing.Views.Count;
        Watch();
        Watch();                                                          // a second press
        World.Run(10);
        Assert.NotSame(eye, World.Drawing.Cameras[0]);
        Assert.Equal(0, paid);
        World.Run(15);
        Assert.Equal((1, 0), (paid, missing));
        Assert.Equal((air, eye, views), (World.Drawing.Air, World.Drawing.Cameras[0], World.Drawing.Views.Count));
        Watch();
        Assert.Equal(0, missing);
    }

    [Fact]
    public void Who_closes_a_film_is_told_that_it_brings_nothing_yet_and_then_gets_nothing()
    {
        Watch();
        World.Run(5);
        screen.Press(Key.Escape);
        World.Run(30);                                                    // it waits for the answer
        screen.Press(Key.Enter);                                          // "Keep watching"
        Assert.False(screen.Shows("Stop watching?"));
        World.Run(5);
        screen.Press(PadButton.B);
        screen.Click("Close");
        World.Run(30);
        Assert.Equal((0, 0), (paid, missing));
        Assert.True(Outside.Adverts.IsReady);
    }

    [Fact]
    public void In_a_match_there_is_none_and_another_scene_ends_one()
    {
        Watch();
        World.Run(5);
        World.LoadScene("RuinKorrid");
        World.Run(30);
        Assert.Equal((0, 0), (paid, missing));
        Watch();
        Assert.Equal(1, missing);
    }
}
