using Engine;

namespace Game.Core;

/// <summary>
/// Balancing values that only change with a new version. Values that can change without one are in <see cref="GameValues"/>.
/// </summary>
public sealed partial class DataManager : Component
{
    // ---- weapons and items with special rules ----

    public const int GrenadeId = 29, KnifeId = 31, AxeId = 32, MedkitId = 33, SmokeBombId = 34, FlashBombId = 35, SoundWaveId = 36,
        RocketLauncherId = 37, RpgId = 47, RemoterId = 48, GasLauncherId = 49;

    /// <summary>Weapon id for explosions of the arena.</summary>
    public const int ExplosionId = 500;

    /// <summary>Weapons that every player owns, also used as fallback.</summary>
    public const int StartingPrimaryGunId = 0, StartingSecondaryGunId = 22;
    public const int FirstDayGunId = 4, TutorialPrimaryGunId = 10, TutorialSecondaryGunId = 24;

    /// <summary>Character with a shoulder rocket launcher, and its rockets per round.</summary>
    public const int RocketCarrierId = 14, TotalRocketUsageCount = 8;

    public static readonly int[] SpecialGunName = [28, 9];
    public static readonly int[] RentableGunsFromCrate = [13, 1, 12, 5, 2];
    public static readonly int[] AiStartingGuns = [0, 3, 1, 5, 4];

    /// <summary>Outfit textures for bots, by body model.</summary>
    public static readonly int[][] BotTextures = [[2, 5, 7, 9, 11], [4, 6, 8, 10, 12], [14], [1], [3], [13]];

    // ---- prices and rewards ----

    public const int RentCratePrice = 4000, WatchVideoCash = 250, WatchVideoGold = 50, DiamondRewardFirstLogin = 5;
    public const float RentCrateTimeInMinute = 10, RentGunTimeInMinutes = 10;
    public const int WatchVideoToSkipMinute = 10, MaxDayDailyBonus = 20, MinDayDailyBonus = 10, MaxLevelNoForBuyAllGun = 21;

    /// <summary>Cash packages and their price in diamonds.</summary>
    public static readonly (int Diamonds, int Cash)[] DiamondPrices =
        [(1, 2000), (3, 5400), (10, 9000), (25, 45000), (50, 90000), (100, 180000), (500, 900000), (1000, 1800000)];

    public static readonly Reward Victory = new(320, 500, 100, 1), RunnerUp = new(280, 400, 80, 1), SecondRunnerUp = new(240, 350, 70, 1),
        Round = new(200, 250, 50, 1), TeamWin = new(0, 100, 20, 0);

    // ---- in a match ----

    public const int ContinuousRoundsInQuickPlay = 2, TimeToWaitAfterRoundLimitReached = 16,
        TimeToWaitBeforeRespawning = 16;
    public const int FlashBombEffectTime = 6, TimeForWeaponPickup = 7;
    public const float HealthIncreaseFactor = 2, ProPackGasGunDamagePercentage = 20;

    /// <summary>Maximum health in percent at which a medkit can be used.</summary>
    public const int MedKitHealthValue = 75;

    /// <summary>Maximum health in percent for a "survivor" kill, and minimum distance for a long shot.</summary>
    public const int SurvivorHealthValue = 10, LongShotDistance = 60;
    public const float KillTimeAbsolute = 8, FireRateAbsolute = 150, ReloadSpeedAbsolute = 1.7f;
}
