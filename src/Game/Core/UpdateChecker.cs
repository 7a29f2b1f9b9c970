using System.Globalization;
using System.Text.Json;
using Engine;
using Game.Core.Tables;

namespace Game.Core;

/// <summary>Whom the player plays with. It decides whose values count, as they must be the same on all devices of a match.</summary>
public enum PlaysWith { Bots, Network, Online }

/// <summary>
/// The values that may change without a new version. The game's own table has all of them. A server can replace some, and so can a file
/// in the player's folder, to try them out against bots. A value that can't be read is the fallback.
/// </summary>
public static class UpdateChecker
{
    sealed class Sources
    {
        public readonly Dictionary<string, string> Own = TableFile.Load("values", Read), File = [], Server = [];
        public Dictionary<string, string> Current = [];
        public PlaysWith With;

        public Sources() => Combine();

        /// <summary>On the local network all devices have the game's own values only. Online they share those of the server.</summary>
        public void Combine()
        {
            var current = new Dictionary<string, string>(Own);
            if (With == PlaysWith.Bots) foreach (var (key, value) in File) current[key] = value;
            if (With != PlaysWith.Network) foreach (var (key, value) in Server) current[key] = value;
            Current = current;
        }
    }

    public const string Version = "1.0";
    const int Most = 1_000_000;

    static readonly PerWorld<Sources> values = new(static () => new());
    static readonly PerWorld<Action?> fetched = new();
    static readonly PerWorld<Action<string>?> newVersion = new();

    /// <summary>Other values are in force.</summary>
    public static event Action? RemoteValuesFetched { add => fetched.Value += value; remove => fetched.Value -= value; }

    /// <summary>The player should read this about a newer version.</summary>
    public static event Action<string>? NewVersionFound { add => newVersion.Value += value; remove => newVersion.Value -= value; }

    /// <summary>Set before a match begins.</summary>
    public static PlaysWith With
    {
        get => values.Value.With;
        set
        {
            values.Value.With = value;
            values.Value.Combine();
        }
    }

    /// <summary>Takes over all values of the player's file, or none: an unknown key is a mistake.</summary>
    public static void TakeOver(TableText text)
    {
        var read = Read(text);
        foreach (var (key, _) in read) text.Demand(values.Value.Own.ContainsKey(key), $"has the value \"{key}\", which nobody knows");
        foreach (var (key, value) in read) values.Value.File[key] = value;
        values.Value.Combine();
        fetched.Value?.Invoke();
    }

    /// <summary>
    /// Replaces the values of the server before. The server may be newer than this game, or older: unknown keys are ignored.
    /// </summary>
    public static void TakeOverRemote(string text)
    {
        if (text == "") return;
        try
        {
            var (read, sources) = (Read(new TableText("the server's values", text)), values.Value);
            sources.Server.Clear();
            foreach (var (key, value) in read) if (sources.Own.ContainsKey(key)) sources.Server[key] = value;
            sources.Combine();
            fetched.Value?.Invoke();
        }
        catch (TableException wrong) { World.Current.Log.Warning(wrong.Message); }
    }

    static Dictionary<string, string> Read(TableText text)
    {
        var entries = text.Parse<Dictionary<string, JsonElement>>();
        try { return entries.ToDictionary(static entry => entry.Key, static entry => entry.Value.ToString()); }
        catch (InvalidOperationException wrong) { throw new TableException(text, $"holds half a letter: {wrong.Message.TrimEnd('.')}"); }
    }

    static string Text(string key, string fallback = "") =>
        values.Value.Current.GetValueOrDefault(key) is { Length: > 0 } text ? text : fallback;

    /// <summary>Whoever sets a value from outside may err; no game can be played with 0 health or rounds of -5 minutes.</summary>
    static int Int(string key, int fallback, int least = 0) =>
        int.TryParse(Text(key), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int n)
            && n >= least && n <= Most ? n : fallback;
    static float Number(string key, float fallback) =>
        float.TryParse(Text(key), NumberStyles.Float, CultureInfo.InvariantCulture, out float n) && n is >= 0 and <= Most ? n : fallback;

    public static int MaxHealth => Int("maxHealth", 200, least: 1);
    public static int ShieldTimer => Int("shieldTimer", 3);
    public static int XpPerKill1 => Int("xpPerKill1", 40);
    public static int XpPerHeadShot => Int("xpPerHeadshot", 50);
    public static int RateAfter => Int("rateAfter", 6, least: 1);
    public static int QuickPlayRoundTime => Int("quickPlayRoundTime", 10, least: 1);
    public static int DefaultRoundTime => Int("defaultRoundTime", 5, least: 1);
    public static int RoundTimeOffline => Int("roundTimeOffline", 10, least: 1);
    public static int RoundTimeOnline => Int("roundTimeOnline", 10, least: 1);
    public static int MaxGrenade => Int("maxGrenade", 10);
    public static int MaxSmoke => Int("maxSmoke", 4);
    public static int MaxFlash => Int("maxFlash", 4);
    public static int MaxSoundwave => Int("maxSoundwave", 6);
    public static int MaxMedKit => Int("maxMedKits", 3);

    /// <summary>In percent of full health.</summary>
    public static int MedKitHealth => Int("medKitHealth1", 50);
    public static int InitCash => Int("initCash", 0);
    public static int InitGold => Int("initGold", 0);
    public static int SpawnDistance => Int("spawnDistance", 20);
    public static float HeadShotDamageMultiplier => Number("headShotEffect", 1.5f);

    /// <summary>Servers to play on: <c>NAME=ADDRESS</c>, with commas between.</summary>
    public static string Regions => Text("regions");
    public static string QuickPlayMapSequence => Text("quickPlayMapSeq1", "1,2,3,4,5");
    public static string KillRoundsRatioToDistributePlayersAsia => Text("killRatioToDistributeAsia", "1-6,7-14,15-50000");
    public static string KillRoundsRatioToDistributePlayersEurope => Text("killRatioToDistributeEurope", "1-6,7-14,15-50000");
    public static string KillRoundsRatioToDistributePlayersUsa => Text("killRatioToDistributeUsa", "1-6,7-14,15-50000");
    public static string FeedPage(int page) => Text($"feedPage{page}Links");

    /// <summary>A page of the game on the web, or where letters to its makers go; empty when there is none.</summary>
    public static string Address(string page) => Text(page);
    public const int QuickPlayMaxPlayers = 4, DefaultMap = 1;

    // ---- the newest version ----

    /// <summary>
    /// Announces each newer version once, and stops nobody. Versions that can't play together are rejected when they connect.
    /// </summary>
    public static bool CheckForUpdatedVersion()
    {
        if (Newest <= (told.Value ?? System.Version.Parse(Version))) return false;
        told.Value = Newest;
        newVersion.Value?.Invoke($"{Texts.Of("EnjoyVersion")} {Newest}");
        return true;
    }

    static readonly PerWorld<Version?> told = new();
    static Version Newest => System.Version.TryParse(Text("version_update"), out var newest) ? newest : new();
}
