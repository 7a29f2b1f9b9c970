using Engine.Interface;
using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;
using Game.Menu.Gifts;

namespace Game.Menu;

/// <summary>All pages of the menu. The first one of a section opens from the bar.</summary>
static class MenuPages
{
    public static MenuPage[] All() =>
    [
        new HomePage(),
        new NewsPage(),
        new SelectGameMode(),
        new MissionPanel(),
        new LobbyPage(),
        new GunSelectPanel("Primary", WeaponCategory.Primary),
        new GunSelectPanel("Secondary", WeaponCategory.Secondary),
        new GunSelectPanel("Premium", WeaponCategory.PremiumSecondary, WeaponCategory.PremiumPrimary),
        new GunSelectPanel("Equipment", WeaponCategory.Explosive),
        new FighterPage(),
        new GiftsPage(),
        new ExchangePage(),
        new CareerPage(),
    ];

    /// <summary>All windows with sample content, for <c>--panel</c> and layout tests.</summary>
    static readonly Dictionary<string, Func<Panel>> windows = new()
    {
        [nameof(FirstStartPanel)] = static () => new FirstStartPanel(),
        [nameof(FriendsPanel)] = static () => new FriendsPanel(),
        [nameof(InvitePopup)] = static () => new InvitePopup(),
        [nameof(SettingsPanel)] = static () => new SettingsPanel(),
        [nameof(AccountPopup)] = static () => new AccountPopup(),
        [nameof(ControlsPanel)] = static () => new ControlsPanel(),
        ["TouchLayoutPanel"] = static () => MainMenuManager.Instance!.TouchLayoutEditor(),
        [nameof(EnterNamePopup)] = static () => new EnterNamePopup(static () => { }),
        [nameof(SelectYourCountry)] = static () => new SelectYourCountry(static () => { }),
        [nameof(ScreenShot)] = static () => new ScreenShot(),
        [nameof(ExitPanelPopup)] = static () => new ExitPanelPopup(static () => { }),
        [nameof(RateUsPopup)] = static () => new RateUsPopup(),
        [nameof(MessagePopup)] = static () => MessagePopup.NoNetwork("showInternetDefualt", static () => { }),
        [nameof(MissionPopup)] = static () => new MissionPopup(7, 2, new(TwoXClaimType.MissionComplete, 7, 400, 12, 0, 0)),
        [nameof(LevelupgradePopup)] = static () => new LevelupgradePopup(12, new(TwoXClaimType.LevelUpgrade, 11, 1200, 120, 2, 0)),
        [nameof(GunBoughtPopup)] = static () => new GunBoughtPopup(0),
        [nameof(GunUpgradePopup)] = static () => new GunUpgradePopup(0),
        [nameof(GiftPopup)] = static () => new GiftPopup(DailyGifts.Of(0), "Green"),
        [nameof(CalendarPopup)] = static () => new CalendarPopup(),
        [nameof(NotEnoughPopup)] = static () => new NotEnoughPopup(new(Currency.Cash, 45000, "Aurora", "GunImage/9")),
        [nameof(ClaimsPopup)] = static () => new ClaimsPopup(),
        [nameof(DidNotClaimBonusPopup)] = static () => new DidNotClaimBonusPopup(static () => { }),
        [nameof(NoVideoPopup)] = static () => new NoVideoPopup(static () => { }),
        [nameof(GalleryPanel)] = static () => new GalleryPanel(),
    };

    public static IEnumerable<Panel> Windows => windows.Values.Select(static make => make());
    public static Panel? Window(string name) => windows.GetValueOrDefault(name)?.Invoke();
}
