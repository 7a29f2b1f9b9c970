using Engine;
using Game.Core;
using Game.Match;

namespace Game;

/// <summary>What lives as long as the program runs, whatever scene is loaded.</summary>
public static class GameRoot
{
    public static void Build(World world)
    {
        Controls.Prepare(world.Input.Bindings);
        var root = new SceneObject("game") { Persistent = true };
        root.Attach(new GameModeManager());
        root.Attach(new MatchSettingsHolder());
        world.Add(root);
        world.Add(Interface.ScreenFader.Build());
    }
}
