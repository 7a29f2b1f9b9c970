using Engine;
using Engine.Sound;
using Game.Campaign.Missions;
using Game.Core;
using Game.Economy;
using Game.Interface;
using Game.Match;
using Game.Menu;

namespace Game;

/// <summary>What lives as long as the program runs, whatever scene is loaded.</summary>
public static class GameRoot
{
    /// <summary>How loud things are, as the player has set it.</summary>
    public static void ApplySound(World world)
    {
        var settings = DataManager.Instance!.Gamedata.GameSettings;
        world.Sound.SetVolume(SoundCategory.Music, settings.MusicVolume / 10);
        world.Sound.SetVolume(SoundCategory.SFX, settings.SfxOn ? 1 : 0);
    }

    /// <summary>Quitting is the business of the program around it.</summary>
    public static void Build(World world, Action? quit = null)
    {
        Controls.Prepare(world.Input.Bindings);
        var root = new SceneObject("game") { Persistent = true };
        root.Attach(new DataManager());
        root.Attach(new MissionsManager());
        root.Attach(new GunShop());
        root.Attach(new GameModeManager());
        root.Attach(new MatchSettingsHolder());
        world.Add(root);
        world.Add(ScreenFader.Build());
        world.Add(StartScreenUIManager.Build());
        world.Add(MainMenuManager.Build(quit ?? (static () => { })));
        ApplySound(world);
    }
}
