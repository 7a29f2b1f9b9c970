using System.Text.Json.Serialization;
using Game.Core.Tables;

namespace Game.Core.Saved;

/// <summary>
/// Progress and possessions of a player, one property per value. Values with <see cref="MergedAttribute"/> are synchronised between the
/// player's devices. Properties are stored under their names; a renamed one keeps its old name in <c>JsonPropertyName</c>.
/// </summary>
public sealed class GameData
{
    /// <summary>Maximum of all numbers in the record, so that adding two can't overflow.</summary>
    public const int MaxValue = 1_000_000_000;

    const string DefaultNamePrefix = "Player";

    /// <summary>The player's money, as values to bind to.</summary>
    [JsonIgnore] public Money Money { get; private set; } = new();

    [Merged("cash", MergeRule.Sum)] public int Cash { get => Money.Cash; set => Money.Cash.Current = value; }
    [Merged("gold", MergeRule.Sum)] public int Gold { get => Money.Gold; set => Money.Gold.Current = value; }
    [Merged("dia", MergeRule.Sum)] public int Diamond { get => Money.Diamond; set => Money.Diamond.Current = value; }
    [Merged("kill", MergeRule.Sum)] public int Kills { get; set => field = Bounded(value); }
    [Merged("win", MergeRule.Sum)] public int Victories { get; set => field = Bounded(value); }
    [Merged("dth", MergeRule.Sum)] public int Deaths { get; set => field = Bounded(value); }
    [Merged("gp", MergeRule.Sum)] public int GamesPlayed { get; set => field = Bounded(value); }
    [Merged("med", MergeRule.Sum)] public int MedKit { get; set => field = Bounded(value); } = 5;
    [Merged("fUp", MergeRule.Sum)] public int FreeGunUpgrade { get; set => field = Bounded(value); }

    /// <summary>Current level, and the experience gained since reaching it.</summary>
    public int Level { get; set => field = Math.Clamp(value, 1, LevelTable.Last); } = 1;
    public int Experience { get; set => field = Bounded(value); }

    /// <summary>The level up to which rewards have been paid.</summary>
    [Merged("lvl", MergeRule.Highest)] public int PaidLevel { get; set => field = Math.Clamp(value, 1, LevelTable.Last); } = 1;

    /// <summary>Time of the last daily gift, and number of gifts taken from the current calendar.</summary>
    public DateTime LastGiftDateTime { get; set; }
    [JsonPropertyName("DayCount")] public int GiftDay { get; set => field = Bounded(value); }
    [JsonPropertyName("DbMaxDayCount")]
    public int GiftCalendarDays { get; set => field = Bounded(value); } = GameBalance.FirstCalendarDays;

    /// <summary>Number of daily gifts taken from both calendars.</summary>
    [JsonIgnore] public int GiftsTaken
    {
        get => GiftDay + (GiftCalendarDays == GameBalance.FirstCalendarDays ? 0 : GameBalance.FirstCalendarDays);
        set => (GiftCalendarDays, GiftDay) = value < GameBalance.FirstCalendarDays ? (GameBalance.FirstCalendarDays, value)
            : (GameBalance.NextCalendarDays, value - GameBalance.FirstCalendarDays);
    }

    [Merged("country", MergeRule.Choice)] public int CountryId { get; set => field = Math.Clamp(value, 1, MaxValue); } = 1;
    [Merged("name", MergeRule.Choice)] public string PlayerName { get; set; } = "";
    [JsonPropertyName("Unlockgun"), Merged("uGn", MergeRule.Highest)] public IntList OwnedGuns { get; set; } = new(0, 3, 22, 4);

    /// <summary>Rented guns. They are also in <see cref="OwnedGuns"/>.</summary>
    [JsonPropertyName("RentgunsList")] public IntList RentedGuns { get; set; } = new();
    [Merged("ul", MergeRule.Highest)] public UpgradeLevels UpgradeLevel { get; set; } = new();
    [Merged("ac", MergeRule.Sum)] public AmmoCounts AmmoCount { get; set; } = new();
    [Merged("kc", MergeRule.Sum)] public WeaponCounts KillCount { get; set; } = new();

    /// <summary>The primary and the secondary gun. The next six properties store them.</summary>
    [JsonIgnore] public GunSlot[] GunSlots { get; } = [new(WeaponIds.StartingPrimary), new(WeaponIds.StartingSecondary)];

    public int EquippedPrimaryGunId { get => GunSlots[0].Equipped; set => GunSlots[0].Equip(new(value)); }
    public int EquippedSecondaryGunId { get => GunSlots[1].Equipped; set => GunSlots[1].Equip(new(value)); }
    [JsonPropertyName("PreEquippedPrimaryGunId")]
    public int FirstPrimaryGunId { get => GunSlots[0].First; set => GunSlots[0].First = value; }
    [JsonPropertyName("PreEquippedSecondaryGunId")]
    public int FirstSecondaryGunId { get => GunSlots[1].First; set => GunSlots[1].First = value; }
    public List<CarriedGun> PrimaryGuns { get => GunSlots[0].Guns; set => GunSlots[0].Guns = value; }
    public List<CarriedGun> SecondaryGuns { get => GunSlots[1].Guns; set => GunSlots[1].Guns = value; }

    /// <summary>End times of gun rentals, and of upgrades in progress.</summary>
    public Dictionary<int, DateTime> RentalEnds { get; set; } = [];
    public Dictionary<int, DateTime> UpgradeEnds { get; set; } = [];

    /// <summary>End of the double experience boost.</summary>
    [JsonPropertyName("LastXpandCashBonusTime")] public DateTime DoubleXpEnd { get; set; }
    [JsonPropertyName("PlayerItems"), Merged("pItems", MergeRule.Highest)] public OwnedOutfits Outfits { get; set; } = new();
    [Merged("missions", MergeRule.Highest)] public CompletedMissionsList CompletedMissions { get; set; } = new();
    [Merged("wc", MergeRule.Highest)] public IntList WonCountries { get; set; } = new();
    public List<TwoXClaim> Pending2XClaims { get; set; } = [];
    public List<Notice> Notices { get; set; } = [];
    [JsonPropertyName("FbLikeReward"), Merged("fbLiR", MergeRule.Highest)] public bool HasSocialReward { get; set; }

    /// <summary>Number of games played when the last free diamond was offered. There is one for every ten games.</summary>
    public int GamesAtFreeDiamond { get; set; }

    public List<OwnedCharacter> OwnedCharacters => Outfits.OwnedCharacters;
    public List<byte> UnlockedTextures => Outfits.UnlockedTextures;
    [JsonIgnore] public Outfit EquippedOutfit => Outfits.EquippedOutfit;

    static int Bounded(int value) => Math.Clamp(value, 0, MaxValue);

    /// <summary>
    /// Takes over the <see cref="Money"/> object of another player, so that whatever is bound to it now shows this player's money.
    /// </summary>
    internal void TakeBindings(GameData other)
    {
        (Money, other.Money) = (other.Money, Money);
        Money.Swap(other.Money);
    }

    /// <summary>True for a generated name that the player hasn't changed.</summary>
    public static bool IsDefaultName(string name) => name.Length == DefaultNamePrefix.Length + 4
        && name.StartsWith(DefaultNamePrefix, StringComparison.Ordinal)
        && name.AsSpan(DefaultNamePrefix.Length).IndexOfAnyExceptInRange('0', '9') < 0;

    public static string DefaultName(Random random) => $"{DefaultNamePrefix}{random.Next(1000, 9999)}";

    public void AddKillCount(int weaponId, int value) => KillCount.AddOrUpdate(weaponId, KillCount[weaponId] + value);

    /// <summary>Raises the level as far as the experience allows.</summary>
    internal void LevelUp()
    {
        while (Level < LevelTable.Last && LevelTable.Instance.GetRequiredXP(Level) is > 0 and var needed && Experience > needed)
            (Level, Experience) = (Level + 1, Experience - needed);
    }

    /// <summary>Lends the player a gun until a given time, or extends a rental. Guns that they own permanently stay theirs.</summary>
    internal void Rent(int gun, DateTime end)
    {
        if (OwnedGuns.Contains(gun) && !RentedGuns.Contains(gun)) return;
        OwnedGuns.Add(gun);
        RentedGuns.Add(gun);
        if (end > RentalEnds.GetValueOrDefault(gun)) RentalEnds[gun] = end;
    }

    /// <summary>Gives the player a gun permanently, also if it is rented.</summary>
    internal void Own(int gun)
    {
        OwnedGuns.Add(gun);
        EndRental(gun);
    }

    /// <summary>Ends a rental. The gun stays among the owned ones.</summary>
    internal void EndRental(int gun)
    {
        RentedGuns.Remove(gun);
        RentalEnds.Remove(gun);
    }

    /// <summary>Copies values that aren't part of the synchronised progress from another player of this device.</summary>
    internal void TakeOver(GameData other)
    {
        Pending2XClaims.AddRange(other.Pending2XClaims);
        Notices.AddRange(other.Notices.Except(Notices));
        if (other.LastGiftDateTime > LastGiftDateTime) LastGiftDateTime = other.LastGiftDateTime;
        if (other.DoubleXpEnd > DoubleXpEnd) DoubleXpEnd = other.DoubleXpEnd;
    }

    /// <summary>Upgrade level of a weapon, or -1 without upgrades.</summary>
    public int GetUpgradeLevel(int weaponId) => UpgradeLevel.Contains(weaponId) ? UpgradeLevel[weaponId] : -1;
}

[JsonSerializable(typeof(GameData)), JsonSerializable(typeof(DeviceData)), JsonSerializable(typeof(PlayerProfile))]
[JsonSourceGenerationOptions(IncludeFields = true, IgnoreReadOnlyProperties = true)]
sealed partial class RecordTypes : JsonSerializerContext;
