using Engine;
using Engine.Storage;
using Game.Core;
using Game.Modes;
using Game.Services;

namespace Game.Menu.Play;

/// <summary>Settings for the next match, shared by all ways to play and saved for the next time.</summary>
public static class MatchPreferences
{
    public const int MinMinutes = 5;

    static Preferences Preferences => World.Current.Storage.Preferences;

    public static GameMode Mode
    {
        get => GameMode.Of(Preferences.Text("modeName")) ?? GameMode.All[0];
        set => Preferences.Set("modeName", value.Id);
    }

    /// <summary>Name of the selected arena, or <see cref="AnyArena"/>.</summary>
    public static string Arena
    {
        get => Preferences.Text("arena", OldArena) is var name && ArenaPlan.Names.Contains(name) ? name : AnyArena;
        set => Preferences.Set("arena", value);
    }

    public const string AnyArena = "any";

    /// <summary>The arena that the first versions saved, which had five: its number from 0, or 5 for any.</summary>
    static string OldArena => Preferences.Int("map", 5) is >= 0 and < 5 and var number ? ArenaPlan.Names[number] : AnyArena;

    public static int MaxMinutes => Math.Clamp(GameValues.RoundTimeOffline, MinMinutes, MatchLimits.MaxRoundMinutes);

    public static int Minutes
    {
        get => Math.Clamp(Preferences.Int("roundMinutes", GameValues.DefaultRoundTime), MinMinutes, MaxMinutes);
        set => Preferences.Set("roundMinutes", value);
    }

    /// <summary>Fills matches hosted by the player with bots until others join.</summary>
    public static bool WithBots { get => Preferences.Int("withBots", 1) != 0; set => Preferences.Set("withBots", value ? 1 : 0); }

    /// <summary>Players can use auto-fire in matches against bots and in those hosted by the player.</summary>
    public static bool AllowsAutoFire { get => Preferences.Int("autoFire", 1) != 0; set => Preferences.Set("autoFire", value ? 1 : 0); }

    /// <summary>Only friends can find the player's online room. Once they are in it, so can their own friends.</summary>
    public static bool FriendsOnly { get => Preferences.Int("friendsOnly") != 0; set => Preferences.Set("friendsOnly", value ? 1 : 0); }

    /// <summary>Translated name of another room's mode, or an empty string if this version doesn't know it.</summary>
    public static string ModeTitleOf(string id) => Texts.Of(GameMode.Of(id)?.Name ?? "");

    public static string ArenaTitleOf(string arena) => arena == AnyArena ? "Any arena" : ArenaPlan.TitleOf(arena);

    /// <summary>Name of the selected arena, or of a random one.</summary>
    public static string PickArena() => Arena != AnyArena ? Arena : ArenaPlan.Names[World.Current.Random.Next(ArenaPlan.Names.Length)];

    /// <summary>Applies the settings to a match that the player is about to host.</summary>
    public static void ApplyToOwnMatch(bool online)
    {
        Apply();
        if (online) MatchSettings.Current.RoundSeconds = Math.Min(Minutes, GameValues.RoundTimeOnline) * 60;
        int arena = Array.IndexOf(ArenaPlan.Names, MatchSettings.Current.ArenaName) + 1;
        Analytics.LogScreenView(online ? "OnlineCreate" : "LanCreate");
        Analytics.LogEventWithParam("MapSelection", "item_name", arena);
    }

    /// <summary>Applies the settings to the next match.</summary>
    public static void Apply() => MatchSettings.Current = new()
    {
        Mode = Mode, RoundSeconds = Minutes * 60, ArenaName = PickArena(), BotCount = WithBots ? MatchLimits.MaxBots : 0,
        AutoFire = AllowsAutoFire,
    };
}
