using System.Globalization;
using System.Text.Json;

namespace Game.Core;

/// <summary>
/// The values that may change without a new version. The defaults stand from the start; a local file with the same keys
/// overrides them, which is how values are tried out. Nothing ever waits for a network.
/// </summary>
public static class UpdateChecker
{
    public const string Version = "1.0";

    static readonly Dictionary<string, string> defaults = new()
    {
        ["version_update"] = "1.0", ["cognitoSyncTime"] = "2880",
        ["feedPage1Links"] = "#Zantorix Highlights|Have a walkthrough towards remarkable features of Zantorix.|Grasp it!||00",
        ["feedPage2Links"] = "Play With Friends|Learn LAN and Online Multiplayer Connectivity.|Watch||11",
        ["feedPage3Links"] = "Tips and Strategies|Know tactical ideas to head towards victory.|Grab It!||00",
        ["feedPage4Links"] = "Upcoming Dynamics|Discover the forthcoming innovative updates.|Know it!||00",
        ["roundTimeOnline"] = "10", ["roundTimeOffline"] = "10", ["defaultRoundTime"] = "5", ["quickPlayRoundTime"] = "10",
        ["quickPlayMapSeq"] = "1,2,3,4,5", ["quickPlayMapSeq1"] = "1,2,3,4,5",
        ["maxGrenade"] = "10", ["maxSmoke"] = "4", ["maxFlash"] = "4", ["maxSoundwave"] = "6", ["maxMedKits"] = "3", ["medKitHealth1"] = "50",
        ["initCash"] = "100", ["initGold"] = "20", ["adOnRoundSet"] = "0", ["cognitoVideoSync"] = "5", ["rateAfter"] = "6", ["shieldTimer"] = "3",
        ["xpPerKill1"] = "40", ["maxHealth"] = "200", ["xpPerHeadshot"] = "50", ["headShotEffect"] = "1.5", ["spawnDistance"] = "5",
        ["killRatioToDistributeAsia"] = "1-6,7-14,15-50000", ["killRatioToDistributeEurope"] = "1-6,7-14,15-50000", ["killRatioToDistributeUsa"] = "1-6,7-14,15-50000",
        ["updateRoundStats"] = "0", ["globalRank"] = "0",
    };

    static readonly Dictionary<string, string> values = new(defaults);

    /// <summary>Takes over the values of a JSON file; called once, before the game starts. Says which keys nobody knows.</summary>
    public static void ReadOverrides(string file)
    {
        using var json = JsonDocument.Parse(File.ReadAllText(file), new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
        foreach (var entry in json.RootElement.EnumerateObject())
        {
            if (!defaults.ContainsKey(entry.Name)) throw new FormatException($"{Path.GetFileName(file)}: there is no value \"{entry.Name}\".");
            values[entry.Name] = entry.Value.ToString();
        }
    }

    static int Int(string key, int fallback) => int.TryParse(values[key], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int n) ? n : fallback;
    static float Number(string key, float fallback) => float.TryParse(values[key], NumberStyles.Float, CultureInfo.InvariantCulture, out float n) ? n : fallback;

    public static int MaxHealth => Int("maxHealth", 200);
    public static int ShieldTimer => Int("shieldTimer", 3);
    public static int XpPerKill1 => Int("xpPerKill1", 40);
    public static int XpPerHeadShot => Int("xpPerHeadshot", 50);
    public static int RateAfter => Int("rateAfter", 6);
    public static int CognitoSyncTime => Int("cognitoSyncTime", 2880);
    public static int QuickPlayRoundTime => Int("quickPlayRoundTime", 10);
    public static int DefaultRoundTime => Int("defaultRoundTime", 5);
    public static int RoundTimeOnline => Int("roundTimeOnline", 10);
    public static int RoundTimeOffline => Int("roundTimeOffline", 10);
    public static int MaxGrenade => Int("maxGrenade", 10);
    public static int MaxSmoke => Int("maxSmoke", 4);
    public static int MaxFlash => Int("maxFlash", 4);
    public static int MaxSoundwave => Int("maxSoundwave", 6);
    public static int MaxMedKit => Int("maxMedKits", 3);
    public static int MedKitHealth => Int("medKitHealth1", 50);
    public static int InitCash => Int("initCash", 0);
    public static int InitGold => Int("initGold", 0);
    public static int VideoWatchCountForSync => Int("cognitoVideoSync", 5);
    public static int SpawnDistance => Int("spawnDistance", 5);
    public static float HeadShotDamageMultiplier => Number("headShotEffect", 1.5f);
    public static bool UpdateRoundStatisticsAllowed => Int("updateRoundStats", 0) == 1;
    public static bool ShowGlobalRank => Int("globalRank", 0) == 1;
    public static bool AdOnRoundSet => Int("adOnRoundSet", 0) == 1;
    public static string QuickPlayMapSequence => values["quickPlayMapSeq1"];
    public static string KillRoundsRatioToDistributePlayersAsia => values["killRatioToDistributeAsia"];
    public static string KillRoundsRatioToDistributePlayersEurope => values["killRatioToDistributeEurope"];
    public static string KillRoundsRatioToDistributePlayersUsa => values["killRatioToDistributeUsa"];
    public static string FeedPage(int page) => values[$"feedPage{page}Links"];
    public const int QuickPlayMaxPlayers = 4, DefaultMap = 1, MaxRemoter = 8;

    /// <summary>Versions are decimal numbers; one that can't be read means no update.</summary>
    public static bool IsLatestVersionAvailable() => Number("version_update", 0) > float.Parse(Version, CultureInfo.InvariantCulture);
}
