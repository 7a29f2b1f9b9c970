using System.Numerics;
using Content;
using Engine;
using Engine.Input;
using Game;
using Game.Core;
using Game.Menu;
using Game.Menu.Home;
using Game.Modes;
using Game.Services;

namespace Tests;

/// <summary>The game's own films pay if watched to the end, and return to the menu.</summary>
public sealed class FilmTests : GameTest
{
    static FilmTests() => GameContent.Register();

    readonly Screen screen;
    int paid, missing;

    public FilmTests()
    {
        GameRoot.Build(World);
        World.LoadScene(MenuScene.Name);
        World.Run(1.5f);
        screen = new(World);
    }

    void Watch() => OnlineServices.Adverts.Show("test", () => paid++, () => missing++);

    [Fact]
    public void A_film_pays_at_its_end_and_returns_to_the_menu()
    {
        var (air, eye) = (World.Drawing.Atmosphere, World.Drawing.Cameras[0]);
        int views = World.Drawing.Views.Count;
        Watch();
        Watch();                                                          // a second press
        World.Run(10);
        Assert.NotSame(eye, World.Drawing.Cameras[0]);
        Assert.Equal(0, paid);
        World.Run(15);
        Assert.Equal((1, 0), (paid, missing));
        Assert.Equal((air, eye, views), (World.Drawing.Atmosphere, World.Drawing.Cameras[0], World.Drawing.Views.Count));
        Watch();
        Assert.Equal(0, missing);
    }

    [Fact]
    public void No_wall_hides_the_fighter()
    {
        foreach (string arena in ArenaPlan.Names)                         // each film shows the next one
        {
            Watch();
            World.Run(7);
            for (int second = 7; second < 20; second++)
            {
                var fighter = World.Find("film")!.Descendant("fighter")!.Position + new Vector3(0, 2.5f, 0);
                var eye = World.Drawing.Cameras[0].Object.Position;
                Assert.False(World.Physics.RayCast(fighter, Vector3.Normalize(eye - fighter), Vector3.Distance(eye, fighter),
                    GameLayers.Solid, out _), $"{arena}, second {second}");
                World.Run(1);
            }
            World.Run(2);
        }
    }

    [Fact]
    public void A_film_is_heard_from_its_camera()
    {
        Watch();
        World.Run(15);                                                    // the fighter fires
        Assert.Equal(World.Drawing.Cameras[0].Object.Position, World.Sound.Listener!.Position);
    }

    [Fact]
    public void Closing_a_film_early_warns_first_and_pays_nothing()
    {
        Watch();
        World.Run(5);
        screen.Press(Key.Escape);
        World.Run(30);                                                    // the confirmation stays open
        screen.Press(Key.Enter);                                          // "Keep watching"
        Assert.False(screen.Shows("Stop watching?"));
        World.Run(5);
        screen.Press(PadButton.B);
        screen.Click("Close");
        World.Run(30);
        Assert.Equal((0, 0), (paid, missing));
        Assert.True(OnlineServices.Adverts.IsReady);
    }

    [Fact]
    public void A_film_goes_on_when_players_press_A_and_is_offered_again_after_closing_it()
    {
        MainMenuManager.Instance!.Go<NewsPage>();
        World.Run(1);
        screen.Click("Watch");
        World.Run(5);
        screen.Press(PadButton.A);
        World.Run(1);
        screen.Press(PadButton.A);
        Assert.False(screen.Shows("Stop watching?"));
        screen.Press(PadButton.B);
        screen.Click("Close");
        World.Run(1);
        Assert.True(screen.Shows("Video crate"));
    }

    [Fact]
    public void Films_are_unavailable_in_matches_and_end_with_their_scene()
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
