using System.Globalization;
using System.Text.Json;
using Engine;
using Game.Core.Tables;

namespace Game.Core;

/// <summary>
/// Where the opponents of a match are. Selects the sources of <see cref="GameValues"/>, which must be the same on all devices.
/// </summary>
public enum MatchKind { SinglePlayer, Lan, Online }

/// <summary>
/// Game values that can change without a new version. The built-in table defines all of them. A server can override some, and so can a file
/// in the player's folder, to test them against bots. Invalid values use the fallback.
/// </summary>
public static class GameValues
{
    sealed class Sources
    {
        public readonly Dictionary<string, string> BuiltIn = TableFile.Load("values", Read), File = [], Server = [];
        public Dictionary<string, string> Current = [];
        public MatchKind MatchKind;

        public Sources() => Merge();

        /// <summary>Merges the values. LAN matches use only the built-in ones, online matches also those of the server.</summary>
        public void Merge()
        {
            var current = new Dictionary<string, string>(BuiltIn);
            if (MatchKind == MatchKind.SinglePlayer) foreach (var (key, value) in File) current[key] = value;
            if (MatchKind != MatchKind.Lan) foreach (var (key, value) in Server) current[key] = value;
            Current = current;
        }
    }

    public const string Version = "1.0";
    const int MaxValue = 1_000_000;

    static readonly PerWorld<Sources> values = new(static () => new());
    static readonly PerWorld<Action?> changed = new();
    static readonly PerWorld<Action<string>?> newVersionFound = new();

    /// <summary>Raised when other values apply.</summary>
    public static event Action? Changed { add => changed.Value += value; remove => changed.Value -= value; }

    /// <summary>Raised with a message about a newer version.</summary>
    public static event Action<string>? NewVersionFound { add => newVersionFound.Value += value; remove => newVersionFound.Value -= value; }

    /// <summary>Kind of the current match. Set it before the match starts.</summary>
    public static MatchKind MatchKind
    {
        get => values.Value.MatchKind;
        set
        {
            values.Value.MatchKind = value;
            values.Value.Merge();
        }
    }

    /// <summary>True in the menu, in the tutorial and in matches against bots only. No other people are waiting there.</summary>
    public static bool IsSinglePlayer => MatchKind == MatchKind.SinglePlayer;

    /// <summary>Applies all values of the player's file, or none if one is invalid. Unknown keys are errors.</summary>
    public static void ApplyFile(TableText text)
    {
        var parsed = Read(text);
        foreach (var (key, _) in parsed)
            text.Require(values.Value.BuiltIn.ContainsKey(key), $"has the unknown value \"{key}\"");
        foreach (var (key, value) in parsed) values.Value.File[key] = value;
        values.Value.Merge();
        changed.Value?.Invoke();
    }

    /// <summary>Replaces the values of the previous server. Unknown keys are ignored, since the server may have another version.</summary>
    public static void ApplyServerValues(string text)
    {
        if (text == "") return;
        try
        {
            var (parsed, sources) = (Read(new TableText("the server's values", text)), values.Value);
            sources.Server.Clear();
            foreach (var (key, value) in parsed) if (sources.BuiltIn.ContainsKey(key)) sources.Server[key] = value;
            sources.Merge();
            changed.Value?.Invoke();
        }
        catch (TableException error) { World.Current.Log.Warning(error.Message); }
    }

    static Dictionary<string, string> Read(TableText text)
    {
        var entries = text.Parse<Dictionary<string, JsonElement>>();
        try { return entries.ToDictionary(static entry => entry.Key, static entry => entry.Value.ToString()); }
        catch (InvalidOperationException error)
        {
            throw new TableException(text, $"contains an incomplete character: {error.Message.TrimEnd('.')}");
        }
    }

    static string Text(string key, string fallback = "") =>
        values.Value.Current.GetValueOrDefault(key) is { Length: > 0 } text ? text : fallback;

    /// <summary>Reads a value with a minimum, since invalid values such as 0 health would make the game unplayable.</summary>
    static int Int(string key, int fallback, int min = 0) =>
        int.TryParse(Text(key), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int n)
            && n >= min && n <= MaxValue ? n : fallback;

    static int Minutes(string key, int fallback) => Math.Min(MatchLimits.MaxRoundMinutes, Int(key, fallback, min: 1));

    static float Number(string key, float fallback) =>
        float.TryParse(Text(key), NumberStyles.Float, CultureInfo.InvariantCulture, out float n) && n is >= 0 and <= MaxValue
        ? n : fallback;

    public static int MaxHealth => Int("maxHealth", 200, min: 1);
    public static int ShieldTimer => Int("shieldTimer", 3);
    public static int XpPerKill => Int("xpPerKill1", 40);
    public static int XpPerHeadShot => Int("xpPerHeadshot", 50);

    /// <summary>Number of starts after which the game asks for a rating.</summary>
    public static int StartsBeforeRating => Int("rateAfter", 6, min: 1);
    public static int QuickPlayRoundTime => Minutes("quickPlayRoundTime", 10);
    public static int DefaultRoundTime => Minutes("defaultRoundTime", 5);
    public static int RoundTimeOffline => Minutes("roundTimeOffline", 10);
    public static int RoundTimeOnline => Minutes("roundTimeOnline", 10);
    public static int MaxGrenades => Int("maxGrenade", 10);
    public static int MaxSmokeGrenades => Int("maxSmoke", 4);
    public static int MaxFlashbangs => Int("maxFlash", 4);
    public static int MaxSonicGrenades => Int("maxSoundwave", 6);
    public static int MaxMedKit => Int("maxMedKits", 3);

    /// <summary>Health restored by a medkit, in percent.</summary>
    public static int MedKitHealth => Int("medKitHealth1", 50);
    public static int StartingCash => Int("initCash", 0);
    public static int StartingGold => Int("initGold", 0);
    public static int SpawnDistance => Int("spawnDistance", 60);
    public static float HeadShotDamageMultiplier => Number("headShotEffect", 1.5f);

    /// <summary>Server list: <c>NAME=ADDRESS</c>, separated by commas.</summary>
    public static string Regions => Text("regions");

    /// <summary>Arenas of quick play, by number from 1. Repeated ones are more likely. Empty for all.</summary>
    public static string QuickPlayArenas => Text("quickPlayMapSeq1");

    /// <summary>Ranges of kills per game, for each region. Quick play matches players of the same range.</summary>
    public static string SkillRangesAsia => Text("killRatioToDistributeAsia", "1-6,7-14,15-50000");
    public static string SkillRangesEurope => Text("killRatioToDistributeEurope", "1-6,7-14,15-50000");
    public static string SkillRangesUsa => Text("killRatioToDistributeUsa", "1-6,7-14,15-50000");
    public static string FeedPage(int page) => Text($"feedPage{page}Links");

    /// <summary>Address of a web page or of the support mailbox, or empty.</summary>
    public static string Address(string page) => Text(page);
    public const int QuickPlayMaxPlayers = 4, DefaultMap = 1;

    // ---- new versions ----

    /// <summary>Announces each newer version once. Players can continue: incompatible versions are rejected when they connect.</summary>
    public static bool CheckForUpdatedVersion()
    {
        if (Newest <= (announcedVersion.Value ?? System.Version.Parse(Version))) return false;
        announcedVersion.Value = Newest;
        newVersionFound.Value?.Invoke($"{Texts.Of("EnjoyVersion")} {Newest}");
        return true;
    }

    static readonly PerWorld<Version?> announcedVersion = new();
    static Version Newest => Text("version_update") is var text
        && System.Version.TryParse(text.Contains('.') ? text : $"{text}.0", out var newest) ? newest : new();
}
