using Game.Core;
using Game.Economy;
using Game.Menu.Gifts;
using Game.Services;

namespace Game.Menu.Home;

/// <summary>A web page of the game. Addresses come from the game's values, and pages without one have no button.</summary>
sealed record WebPage(string Name, string AddressKey, string AnalyticsName)
{
    static readonly WebPage[] all =
        [new("Official website", "pageWebsite", "GameWebsite"), new("Community", "pageSocial", "FacebookPage"),
        new("Screenshots", "pagePhotos", "InstagramPage"), new("Videos", "pageVideos", "YoutubeChannel"),
        new("Forum", "pageForum", "ForumPage"),
        new("Help", "pageSupport", "SupportPage"), new("About Zantorix", "pageAbout", "")];

    public static IEnumerable<WebPage> All => all.Where(static page => Browser.CanOpen(page.Address));

    string Address => GameValues.Address(AddressKey);

    /// <summary>The first visit to the community page is rewarded.</summary>
    public bool BringsDiamonds => AddressKey == "pageSocial" && !DataManager.Instance!.GameData.HasSocialReward;

    public void Open()
    {
        if (AnalyticsName != "") Analytics.LogClick("FeedItemClick", AnalyticsName);
        if (!Browser.Open(Address) || !BringsDiamonds) return;
        DataManager.Instance!.GameData.HasSocialReward = true;
        MainMenuManager.Instance!.Open(new GiftPopup(new Gift { Money = new(0, 0, 0, GameBalance.WelcomeDiamonds) }.Give()));
    }
}
