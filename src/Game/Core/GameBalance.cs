namespace Game.Core;

/// <summary>
/// Balancing values that only change with a new version. Values that can change without one are in <see cref="GameValues"/>.
/// </summary>
public static class GameBalance
{
    // ---- characters ----

    /// <summary>Character with a shoulder rocket launcher.</summary>
    public const int RocketCarrierId = 14, RocketsPerRound = 8;

    /// <summary>Outfit textures for bots, by body model.</summary>
    public static readonly int[][] BotTextures = [[2, 5, 7, 9, 11], [4, 6, 8, 10, 12], [14], [1], [3], [13]];

    // ---- prices and rewards ----

    /// <summary>Packs of diamonds and their price in cash. A pack of ten costs half as much per diamond as the others.</summary>
    public static readonly (int Diamonds, int Cash)[] DiamondPrices =
        [(1, 2000), (3, 5400), (10, 9000), (25, 45000), (50, 90000), (100, 180000), (500, 900000), (1000, 1800000)];

    public const int GunCratePrice = 300, GunCrateMinutes = 10, RentalMinutes = 10;
    public const int VideoCash = 250, VideoGold = 50, MinutesSkippedByVideo = 10, WelcomeDiamonds = 5;

    /// <summary>Time until the next video that pays money or a gift. Other videos are always available.</summary>
    public const int MinutesBetweenVideos = 5;

    /// <summary>Days of the first gift calendar, and of the one that repeats afterwards.</summary>
    public const int FirstCalendarDays = 20, NextCalendarDays = 10;

    public static readonly Reward VictoryReward = new(320, 500, 100, 1), SecondPlaceReward = new(280, 400, 80, 1),
        ThirdPlaceReward = new(240, 350, 70, 1), RoundReward = new(200, 250, 50, 1), TeamWinReward = new(0, 100, 20, 0);

    // ---- in a match ----

    public const int QuickPlayRounds = 2, IntermissionSeconds = 16, RespawnSeconds = 16, FlashbangSeconds = 6, DroppedGunSeconds = 7;

    /// <summary>Share of damage that passes through armour, and share of a player's health that bots have.</summary>
    public const float ArmourDamageFactor = .4f, BotHealthFactor = .4f;

    /// <summary>Health regained per second.</summary>
    public const float HealthPerSecond = 2;

    /// <summary>Share of gas damage that passes a protective pack, in percent.</summary>
    public const float ProPackGasDamagePercent = 20;

    /// <summary>Maximum health in percent at which a medkit can be used, and for a "survivor" kill.</summary>
    public const int MedkitHealthLimit = 75, SurvivorHealthLimit = 10;

    /// <summary>Minimum distance for a long shot.</summary>
    public const int LongShotDistance = 60;

    /// <summary>Upper limits of the values that weapon bars show.</summary>
    public const float LongestKillTime = 1.2f, LargestSpread = .05f, LongestReload = 4, LargestClip = 200;
}
