using Content;
using Game;
using Game.Core;
using Game.Menu;

namespace Tests;

/// <summary>Base class for tests in the menu of players who know it.</summary>
public abstract class MenuTest : GameTest
{
    static MenuTest() => GameContent.Register();

    protected Screen OpenMenu()
    {
        GameRoot.Build(World);
        OnboardingProgress.End();
        World.LoadScene(MenuScene.Name);
        World.Run(2);
        return new(World);
    }
}
