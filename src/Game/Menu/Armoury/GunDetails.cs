using Engine;
using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;
using Game.Menu.Gifts;
using Game.Services;

namespace Game.Menu.Armoury;

/// <summary>
/// Details of the selected gun, compared with the equipped one, and buttons for the available actions. The main action is gold.
/// </summary>
sealed class GunDetails : Pane
{
    readonly Label gunClass = Ui.Text("", Theme.Tiny, Theme.Gold, Weight.Bold), name = new("", 26, Weight.Black),
        purpose = new("", 15, Weight.Medium, Theme.MutedText) { Wraps = true },
        comparedWith = new("", Theme.Small, Weight.Medium, Theme.MutedText),
        state = new("", 15, Weight.Bold, Theme.Gold) { Wraps = true };
    readonly GunStatBars bars = new();
    readonly Element legend;
    readonly OfferButton[] offers = [new(), new(), new()];
    int gun, offerCount;

    public GunDetails() : base(Theme.Section, gap: 12, edge: 20)
    {
        ReceivesPointer = true;
        this.With(new Stack(gap: 3).With(gunClass, name, purpose), MenuUi.Separator(), bars,
            legend = new Stack(across: true, gap: 8) { Align = .5f }.With(new Box(new(Theme.Text, 0, 1)).Sized(3, 13), comparedWith),
            state);
        this.With(offers);
    }

    static GunShop Shop => GunShop.Instance!;

    /// <summary>The button that upgrades the gun, or null if it can't be upgraded now.</summary>
    public Element? UpgradeButton { get; private set; }

    public void Show(int gunId)
    {
        gun = gunId;
        var (own, row) = (new OwnedWeapon(gun), new OwnedWeapon(gun).WeaponUpgradeData);
        bool isConsumable = row.WeaponCategory == WeaponCategory.Explosive;
        name.Set(Texts.Of(row.Name));
        gunClass.Set(Texts.Of(row.GunClass).ToUpperInvariant());
        purpose.Set(Texts.Of(row.Description));
        bars.Active = !isConsumable;
        if (!isConsumable) Compare(own);
        else legend.Active = false;
        ShowOffers(own, row);
        ShowState();
    }

    /// <summary>Compares the gun with the equipped one of the same slot. Owned guns also show their next upgrade.</summary>
    void Compare(OwnedWeapon own)
    {
        var equipped = new OwnedWeapon(GunShop.SlotOf(gun).Equipped);
        bool isEquipped = equipped.GunId == gun,
            canUpgrade = Shop.OffersFor(gun).HasFlag(GunOffers.Upgrade) || GunShop.UpgradeEnd(gun) is not null;
        var now = own.GetCurrentLevelUpgradeParameters();
        bars.Show(now, canUpgrade ? own.GetNextUpgradeParameters() : now,
            isEquipped ? null : equipped.GetCurrentLevelUpgradeParameters());
        legend.Active = !isEquipped;
        comparedWith.Set($"{Texts.Of(equipped.WeaponUpgradeData.Name)}, {Texts.Of("equipped")}");
    }

    void ShowOffers(OwnedWeapon own, WeaponData row)
    {
        int id = gun, upgrade = own.GetNextUpgradeParameters().Price, free = DataManager.Instance!.GameData.FreeGunUpgrade;
        var available = Shop.OffersFor(id);
        (offerCount, UpgradeButton) = (0, null);
        if (available.HasFlag(GunOffers.Equip)) Add("Equip", () => Shop.Equip(id));
        if (available.HasFlag(GunOffers.Buy)) Add("Buy", () => Buy(id), Currency.Cash, row.UnlockPrice);
        if (available.HasFlag(GunOffers.Rent))
            Add(Texts.Of("Rent for {[VALUE]} min", new(GameBalance.RentalMinutes)), () => Shop.Rent(id),
                Currency.Cash, row.RentPrice);
        if (GunShop.UpgradeEnd(id) is not null)
        {
            if (OnlineServices.Adverts.IsReady)
                Add(Texts.Of("Watch a video: {[VALUE]} min faster", new(GameBalance.MinutesSkippedByVideo)), () => Shop.ShortenByVideo(id));
            Add("Finish now", () => Shop.FinishUpgradeNow(id), Currency.Gold, upgrade);
        }
        else if (available.HasFlag(GunOffers.Upgrade))
            UpgradeButton = free > 0 ? Add($"{Texts.Of("Free upgrade")} ({free})", () => Upgrade(id))
                : Add("Upgrade", () => Upgrade(id), Currency.Gold, upgrade);
        if (GunShop.IsGift(id)) Add("Go to rewards", static () => MainMenuManager.Instance!.Go(MenuSection.Supplies, returns: true));
        else if (offerCount < offers.Length && Videos.HasGift && !GunShop.IsPremium(id))
            AddVideo(GunShop.IsOwned(id) && !GunShop.IsRented(id) ? Currency.Gold : Currency.Cash);
        for (int i = offerCount; i < offers.Length; i++) offers[i].Active = false;
    }

    OfferButton Add(string caption, Action action, Currency? currency = null, int price = 0, bool isReward = false)
    {
        var offer = offers[offerCount];
        offer.Show(Texts.Of(caption), action, isMain: offerCount == 0 && !isReward, currency, price, isReward);
        offerCount++;
        return offer;
    }

    /// <summary>Offers a video for the currency that the gun costs: cash for a purchase, or gold for an upgrade.</summary>
    void AddVideo(Currency currency) =>
        Add("Watch a video", () => Exchange.Watch(currency, static gift => MainMenuManager.Instance!.Open(new GiftPopup(gift))), currency,
            Exchange.ForVideo(currency), isReward: true);

    /// <summary>Minutes that the next upgrade would take, or 0 if it is free or can't be bought now.</summary>
    int WaitForUpgrade() => DataManager.Instance!.GameData.FreeGunUpgrade > 0 || !Shop.OffersFor(gun).HasFlag(GunOffers.Upgrade) ? 0
        : new OwnedWeapon(gun).GetNextUpgradeParameters().Minutes;

    /// <summary>Upgrades a gun. The button then offers the next upgrade, which a double click in a slow frame would buy too.</summary>
    void Upgrade(int id)
    {
        if (Shop.Upgrade(id)) UpgradeButton.IfExists()?.IgnoreEarlierPresses();
    }

    static void Buy(int id)
    {
        if (Shop.Buy(id) && !GunShop.IsConsumable(id)) MainMenuManager.Instance!.Open(new GunBoughtPopup(id));
    }

    /// <summary>Updates the countdown or the requirement of the gun. Call it repeatedly while a timer runs.</summary>
    public void ShowState()
    {
        string text = "";
        var row = new OwnedWeapon(gun).WeaponUpgradeData;
        if (Supplies.Current.Of(gun) is { } supply)
            text = Texts.Of("You have {[VALUE]}. Use up to {[ROUND]} per round.",
                new(supply.Owned, Round: supply.LimitFor(DataManager.Instance!.GameData.Outfits.EquippedCharacter)));
        else if (GunShop.UpgradeEnd(gun) is { } done) text = $"{Texts.Of("Upgrade ready in")} {GameClock.Text(GameClock.Until(done))}";
        else if (GunShop.RentalEnd(gun) is { } over) text = $"{Texts.Of("Time left:")} {GameClock.Text(GameClock.Until(over))}";
        else if (GunShop.IsGift(gun)) text = Texts.Of("Not for sale. Free crates, video crates and daily rewards lend it for a day.");
        else if (Shop.OffersFor(gun).HasFlag(GunOffers.Locked))
            text = Texts.Of("Unlocks at level {[VALUE]} for {[ROUND]} cash", new(row.RequiredLevel, Round: row.UnlockPrice));
        else if (WaitForUpgrade() is > 0 and var minutes) text = Texts.Of("Upgrade takes {[VALUE]} min", new(minutes));
        else if (Shop.OffersFor(gun) == GunOffers.None) 
            text = Texts.Of(row.Upgrades.Length > 0 ? "Equipped and fully upgraded." : "Equipped. This gun has no upgrades.");
        state.Set(text);
        state.Active = text != "";
    }
}
