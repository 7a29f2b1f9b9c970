using Engine.Interface;
using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;
using Game.Economy;
using Game.Interface;
using Game.Menu.Account;
using Game.Menu.Armoury;
using Game.Menu.Career;
using Game.Menu.Celebrations;
using Game.Menu.Fighter;
using Game.Menu.Friends;
using Game.Menu.Gifts;
using Game.Menu.Home;
using Game.Menu.Onboarding;
using Game.Menu.Play;
using Game.Menu.Popups;
using Game.Menu.Settings;

namespace Game.Menu;

/// <summary>All pages of the menu. The first one of a section opens from the bar.</summary>
static class MenuPages
{
    public static MenuPage[] All() =>
    [
        new HomePage(),
        new NewsPage(),
        new MatchSetupPage(),
        new MissionsPage(),
        new LobbyPage(),
        new ArmouryPage("Primary", WeaponCategory.Primary),
        new ArmouryPage("Secondary", WeaponCategory.Secondary),
        new ArmouryPage("Special", WeaponCategory.PremiumSecondary, WeaponCategory.PremiumPrimary),
        new ArmouryPage("Equipment", WeaponCategory.Explosive),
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
        [nameof(ServerPopup)] = static () => new ServerPopup(),
        [nameof(AccountPopup)] = static () => new AccountPopup(),
        [nameof(ControlsPanel)] = static () => new ControlsPanel(),
        ["TouchLayoutPanel"] = static () => MainMenuManager.Instance!.TouchLayoutEditor(),
        [nameof(EnterNamePopup)] = static () => new EnterNamePopup(static () => { }),
        [nameof(CountryPopup)] = static () => new CountryPopup(static () => { }),
        [nameof(ProfileCardPopup)] = static () => new ProfileCardPopup(),
        [nameof(QuitPopup)] = static () => new QuitPopup(static () => { }),
        [nameof(RateUsPopup)] = static () => new RateUsPopup(),
        [nameof(LeaveMatchPopup)] = static () => new LeaveMatchPopup(static () => { }),
        [nameof(MessagePopup)] = static () => MessagePopup.NoNetwork("showInternetDefualt", static () => { }),
        [nameof(MissionCompletePopup)] = static () => new MissionCompletePopup(7, 2, new(TwoXClaimType.MissionComplete, 7, 400, 12, 0, 0)),
        [nameof(LevelUpPopup)] = static () => new LevelUpPopup(12, new(TwoXClaimType.LevelUpgrade, 11, 1200, 120, 2, 0)),
        [nameof(GunBoughtPopup)] = static () => new GunBoughtPopup(0),
        [nameof(GunUpgradePopup)] = static () => new GunUpgradePopup(0),
        [nameof(GiftPopup)] = static () => new GiftPopup(DailyGifts.Of(0), "Green"),
        [nameof(CalendarPopup)] = static () => new CalendarPopup(),
        [nameof(NotEnoughPopup)] = static () => new NotEnoughPopup(new(Currency.Cash, 45000, "Aurora", "GunImage/9")),
        [nameof(ClaimsPopup)] = static () => new ClaimsPopup(),
        [nameof(UnclaimedBonusPopup)] = static () => new UnclaimedBonusPopup(static () => { }),
        [nameof(NoVideoPopup)] = static () => new NoVideoPopup(static () => { }),
        [nameof(GalleryPanel)] = static () => new GalleryPanel(),
    };

    /// <summary>Former class names that <c>--panel</c> still accepts.</summary>
    static readonly Dictionary<string, string> formerNames = new()
    {
        ["GunSelectPanel"] = nameof(ArmouryPage), ["SelectGameMode"] = nameof(MatchSetupPage), ["MissionPanel"] = nameof(MissionsPage),
        ["ScreenShot"] = nameof(ProfileCardPopup), ["SelectYourCountry"] = nameof(CountryPopup), ["ExitPanelPopup"] = nameof(QuitPopup),
        ["LevelupgradePopup"] = nameof(LevelUpPopup), ["MissionPopup"] = nameof(MissionCompletePopup),
        ["DidNotClaimBonusPopup"] = nameof(UnclaimedBonusPopup),
    };

    public static string CurrentName(string name) => formerNames.GetValueOrDefault(name, name);

    public static IEnumerable<Panel> Windows => windows.Values.Select(static create => create());
    public static Panel? Window(string name) => windows.GetValueOrDefault(name)?.Invoke();
}
