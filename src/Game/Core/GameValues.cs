using System.Globalization;
using System.Text.Json;
using Engine;
using Game.Core.Tables;

namespace Game.Core;

/// <summary>Opponents in the current match. Determines which values apply, since they must be the same on all devices.</summary>
public enum PlaysWith { Bots, Network, Online }

/// <summary>
/// Game values that can change without a new version. The built-in table defines all of them. A server can override some, and so can a file
/// in the player's folder, to test them against bots. Invalid values use the fallback.
/// </summary>
public static class GameValues
{
    sealed class Sources
    {
        public readonly Dictionary<string, string> Own = TableFile.Load("values", Read), File = [], Server = [];
        public Dictionary<string, string> Current = [];
        public PlaysWith With;

        public Sources() => Combine();

        /// <summary>Merges the values. LAN matches use only the built-in ones, online matches also those of the server.</summary>
        public void Combine()
        {
            var current = new Dictionary<string, string>(Own);
            if (With == PlaysWith.Bots) foreach (var (key, value) in File) current[key] = value;
            if (With != PlaysWith.Network) foreach (var (key, value) in Server) current[key] = value;
            Current = current;
        }
    }

    public const string Version = "1.0";
    const int MaxValue = 1_000_000;

    static readonly PerWorld<Sources> values = new(static () => new());
    static readonly PerWorld<Action?> fetched = new();
    static readonly PerWorld<Action<string>?> newVersion = new();

    /// <summary>Raised when other values apply.</summary>
    public static event Action? RemoteValuesFetched { add => fetched.Value += value; remove => fetched.Value -= value; }

    /// <summary>Raised with a message about a newer version.</summary>
    public static event Action<string>? NewVersionFound { add => newVersion.Value += value; remove => newVersion.Value -= value; }

    /// <summary>Set it before a match starts.</summary>
    public static PlaysWith With
    {
        get => values.Value.With;
        set
        {
            values.Value.With = value;
            values.Value.Combine();
        }
    }

    /// <summary>Applies all values of the player's file, or none if one is invalid. Unknown keys are errors.</summary>
    public static void TakeOver(TableText text)
    {
        var read = Read(text);
        foreach (var (key, _) in read) text.Demand(values.Value.Own.ContainsKey(key), $"has the value \"{key}\", which nobody knows");
        foreach (var (key, value) in read) values.Value.File[key] = value;
        values.Value.Combine();
        fetched.Value?.Invoke();
    }

    /// <summary>Replaces the values of the previous server. Unknown keys are ignored, since the server may have another version.</summary>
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

    /// <summary>Reads a value with a minimum, since invalid values such as 0 health would make the game unplayable.</summary>
    static int Int(string key, int fallback, int least = 0) =>
        int.TryParse(Text(key), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int n)
            && n >= least && n <= MaxValue ? n : fallback;
    static float Number(string key, float fallback) =>
        float.TryParse(Text(key), NumberStyles.Float, CultureInfo.InvariantCulture, out float n) && n is >= 0 and <= MaxValue
        ? n : fallback;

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

    /// <summary>Health restored by a medkit, in percent.</summary>
    public static int MedKitHealth => Int("medKitHealth1", 50);
    public static int InitCash => Int("initCash", 0);
    public static int InitGold => Int("initGold", 0);
    public static int SpawnDistance => Int("spawnDistance", 20);
    public static float HeadShotDamageMultiplier => Number("headShotEffect", 1.5f);

    /// <summary>Server list: <c>NAME=ADDRESS</c>, separated by commas.</summary>
    public static string Regions => Text("regions");
    public static string QuickPlayMapSequence => Text("quickPlayMapSeq1", "1,2,3,4,5");
    public static string KillRoundsRatioToDistributePlayersAsia => Text("killRatioToDistributeAsia", "1-6,7-14,15-50000");
    public static string KillRoundsRatioToDistributePlayersEurope => Text("killRatioToDistributeEurope", "1-6,7-14,15-50000");
    public static string KillRoundsRatioToDistributePlayersUsa => Text("killRatioToDistributeUsa", "1-6,7-14,15-50000");
    public static string FeedPage(int page) => Text($"feedPage{page}Links");

    /// <summary>Address of a web page or of the support mailbox, or empty.</summary>
    public static string Address(string page) => Text(page);
    public const int QuickPlayMaxPlayers = 4, DefaultMap = 1;

    // ---- new versions ----

    /// <summary>Announces each newer version once. Players can continue: incompatible versions are rejected when they connect.</summary>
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
