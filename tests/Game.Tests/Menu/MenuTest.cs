using Content;
using Game;
using Game.Core;
using Game.Core.Saved;
using Game.Menu;

namespace Tests;

/// <summary>Base class for tests in the menu.</summary>
public abstract class MenuTest : GameTest
{
    static MenuTest() => GameContent.Register();

    protected static MainMenuManager Menu => MainMenuManager.Instance!;
    protected static GameData Record => DataManager.Instance!.GameData;

    /// <param name="isNewPlayer">Otherwise, the player knows the menu, and the guide doesn't appear.</param>
    protected Screen OpenMenu(bool isNewPlayer = false, Action? quit = null)
    {
        GameRoot.Build(World, quit);
        if (!isNewPlayer) OnboardingProgress.End();
        World.LoadScene(MenuScene.Name);
        World.Run(2);
        return new(World);
    }
}
