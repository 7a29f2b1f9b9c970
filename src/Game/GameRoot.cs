using Engine;
using Game.Core;
using Game.Economy;
using Game.Economy.Missions;
using Game.Films;
using Game.Hud;
using Game.Interface;
using Game.Menu;
using Game.Menu.Gifts;
using Game.Menu.Play;
using Game.Modes;
using Game.Weapons.Explosives;

namespace Game;

/// <summary>What lives as long as the program runs, whatever scene is loaded.</summary>
public static class GameRoot
{
    /// <summary>Quitting is the business of the program around it.</summary>
    public static void Build(World world, Action? quit = null)
    {
        Controls.Prepare(world.Input.Bindings, Explosive.Consumables.Select(static kind => kind.Button!));
        var root = new SceneObject("game") { Persistent = true };
        root.Attach(new DataManager());
        root.Attach(new MissionsManager());
        root.Attach(new GunShop());
        root.Attach(new InboxNotices(root.Attach(new Notices())));
        root.Attach(new GameModeManager());
        root.Attach(new MatchSettingsHolder());
        root.Attach(new AudioManager());
        world.Add(root);
        world.Add(new SceneObject("ears") { Persistent = true }).Attach(new PlayerListener());
        world.Add(ScreenFader.Build());
        world.Add(LoadingScreen.Build());
        world.Add(TrailerAdverts.OnCanvas());
        world.Add(NoticeBar.OnCanvas());
        world.Add(MainMenuManager.Build(quit ?? (static () => { }), static () => new TouchLayoutPanel())).Attach(new RoomNavigation());
        world.SceneLoaded += TellOfNewerVersion;

        void TellOfNewerVersion(string scene)
        {
            if (scene != MenuScene.Name) return;
            world.SceneLoaded -= TellOfNewerVersion;
            GameValues.CheckForUpdatedVersion();
        }
    }
}
