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

    public static ModeRules Mode
    {
        get => Array.Find(ModeRules.All, static m => m.Mode.ToString() == Kept.Text("modeName")) ?? ModeRules.All[0];
        set => Kept.Set("modeName", value.Mode.ToString());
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

    public static string NameOf(int arena) => arena == AnyArena ? "Any arena" : ArenaPlan.TitleOf(MainMenuManager.MapName[arena]);
}
