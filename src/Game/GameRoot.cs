using System.Text.Json.Serialization.Metadata;
using Engine;
using Game.Core;
using Game.Core.Saved;
using Game.Economy;
using Game.Economy.Missions;
using Game.Films;
using Game.Hud;
using Game.Interface;
using Game.Menu;
using Game.Menu.Gifts;
using Game.Menu.Play;
using Game.Weapons.Explosives;

namespace Game;

/// <summary>Objects that exist as long as the game runs, whatever scene is loaded: managers, menu, notifications.</summary>
public static class GameRoot
{
    /// <summary>Types that are saved. Others would need reflection, which takes long at the start.</summary>
    static readonly IJsonTypeInfoResolver savedTypes = JsonTypeInfoResolver.Combine(RecordTypes.Default, MissionRecords.Default);

    /// <param name="quit">Ends the program.</param>
    public static void Build(World world, Action? quit = null)
    {
        Controls.SetDefaults(world.Input.Bindings, Explosive.Consumables.Select(static kind => kind.Button!));
        var root = new SceneObject("game") { Persistent = true };
        root.Attach(new DataManager { SavedTypes = savedTypes });
        root.Attach(new MissionsManager());
        root.Attach(new GunShop());
        root.Attach(new InboxNotices(root.Attach(new Notices())));
        root.Attach(new AudioManager());
        world.Add(root);
        world.Add(new SceneObject("audio listener") { Persistent = true }).Attach(new AudioListener());
        world.Add(ScreenFader.Build());
        world.Add(LoadingScreen.Build());
        world.Add(TrailerAdverts.OnCanvas());
        world.Add(NoticeBar.OnCanvas());
        world.Add(MainMenuManager.Build(quit ?? (static () => { }), static () => new TouchLayoutPanel())).Attach(new RoomNavigation());
    }
}
