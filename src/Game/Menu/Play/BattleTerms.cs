using Engine;
using Engine.Storage;
using Game.Core;
using Game.Match;

namespace Game.Menu;

/// <summary>
/// What a battle is to be like. It is chosen once, on the page Battle, and holds for bots, the network and a room; the next BATTLE
/// starts the same again.
/// </summary>
public static class BattleTerms
{
    public const int LeastMinutes = 2;

    static Preferences Kept => World.Current.Storage.Preferences;

    public static GameMode Mode
    {
        get => GameModeManager.GetGameModeBy(Kept.Text("modeName")) is not GameMode.None and var mode ? mode : GameMode.TeamdeathMatch;
        set => Kept.Set("modeName", value.ToString());
    }

    /// <summary>Its place in <see cref="MainMenuManager.MapName"/>; the number of arenas means any of them.</summary>
    public static int Arena
    {
        get => Math.Clamp(Kept.Int("map", AnyArena), 0, AnyArena);
        set => Kept.Set("map", value);
    }

    public static int AnyArena => MainMenuManager.MapName.Count;

    public static int MostMinutes => UpdateChecker.RoundTimeOffline;

    public static int Minutes
    {
        get => Math.Clamp(Kept.Int("roundMinutes", UpdateChecker.DefaultRoundTime), LeastMinutes, MostMinutes);
        set => Kept.Set("roundMinutes", value);
    }

    /// <summary>Online, only friends find the room.</summary>
    public static bool FriendsOnly { get => Kept.Int("friendsOnly") != 0; set => Kept.Set("friendsOnly", value ? 1 : 0); }

    /// <summary>"RuinKorrid" is the arena of the ruins.</summary>
    public static string NameOf(int arena) => arena == AnyArena ? "Any arena" : MainMenuManager.MapName[arena].Replace("Korrid", "");
}
