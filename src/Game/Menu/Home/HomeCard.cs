using Engine.Interface;
using Game.Core;
using Game.Core.Tables;
using Game.Economy;
using Game.Economy.Missions;
using Game.Interface;
using Game.Menu.Gifts;
using Game.Menu.Play;
using Game.Menu.Popups;

namespace Game.Menu.Home;

/// <summary>
/// A card on the home page about something available today. It has a gold dot if it needs attention, but never opens by itself.
/// </summary>
abstract class HomeCard : Button
{
    readonly Label caption = Ui.Text("", Theme.Tiny, Theme.FaintText, Weight.Bold),
        title = new("", Theme.Normal, Weight.Bold) { Wraps = true },
        description = new("", Theme.Small, Weight.Medium, Theme.MutedText) { Shrinks = true };
    readonly ProgressBar progress = new(Theme.Progress, Theme.BarTrack);
    readonly Element dot = MenuUi.Dot(10).At(1, 0, -12, 12);
    readonly Picture icon;

    protected HomeCard(string sprite, Action open) : base(Theme.Card, open)
    {
        Grow = 1;
        Name = GetType().Name;
        icon = new(sprite);
        this.With(new Stack(across: true, gap: 14) { Align = .5f }.Fill(16, 10, 16, 10).With(icon.Sized(sprite.Contains('/') ? 60 : 42, 46),
            new Stack(gap: 4) { Grow = 1 }.With(caption, title, description, progress.Sized(0, 6))), dot);
    }

    protected static MainMenuManager Menu => MainMenuManager.Instance!;

    /// <summary>All cards have equal width, regardless of their content.</summary>
    protected override bool DependsOnChildren => false;

    public abstract void Refresh();

    protected void ShowContent(string captionText, string name, string descriptionText, bool needsAttention = false,
        float progressShare = -1)
    {
        caption.Set(captionText);
        title.Set(name);
        description.Set(descriptionText);
        (dot.Active, progress.Active) = (needsAttention, progressShare >= 0);
        progress.Progress = progressShare;
        caption.TextColour = needsAttention ? Theme.Gold : Theme.FaintText;
        if (!icon.Sprite.Contains('/')) icon.Tint = needsAttention ? Theme.Gold : Theme.MutedText;
    }
}

sealed class MissionCard() : HomeCard("trophy", static () => Menu.Go<MissionsPage>())
{
    public override void Refresh()
    {
        if (MissionsManager.Instance?.CurrentMissionInPlay is not { } mission) return;
        if (mission.IsCompleted && !MissionsManager.Instance.AwaitsCelebration)
        {
            int cash = MissionTable.Instance.Get(MissionTable.Instance.Count).RetryReward.CashReward;
            ShowContent(Texts.Of("MISSIONS"), Texts.Of("Campaign complete"), Texts.Of("Replays pay up to {[VALUE]} cash", new(cash)),
                progressShare: 1);
            return;
        }
        int next = Math.Max(0, mission.MissionTasks.FindIndex(static t => !t.IsCompleted));
        var task = MissionTable.Instance.GetMissionTask(mission.MissionId, next);
        ShowContent($"{Texts.Of("MISSION")} {mission.MissionId}",
            Texts.Of(MissionTable.Instance.Get(mission.MissionId).MissionName), task.Text,
            progressShare: mission.MissionTasks[next].ShareOf(task));
    }
}

sealed class GiftCard() : HomeCard("gift", static () => Menu.Open(new CalendarPopup()))
{
    public override void Refresh()
    {
        string day = Texts.Of("Day {[VALUE]} of {[ROUND]}", new(DailyGifts.Next + 1, Round: DailyGifts.Calendar.Count));
        ShowContent(Texts.Of("DAILY REWARD"), Texts.Of(DailyGifts.Of(DailyGifts.Next).Term),
            DailyGifts.IsDue ? day : $"{Texts.Of("Tomorrow")}, {day}", needsAttention: DailyGifts.IsDue);
    }
}

sealed class CrateCard() : HomeCard("CrateUi/Green", static () => Menu.Go(MenuSection.Supplies))
{
    public override void Refresh()
    {
        bool open = GiftCrates.FreeCrateWait <= TimeSpan.Zero;
        ShowContent(Texts.Of("FREE CRATE"),
            open ? Texts.Of("Ready to open") : $"{Texts.Of("Ready in")} {GameClock.Text(GiftCrates.FreeCrateWait)}",
            Texts.Of("Cash, grenades or a gun"), needsAttention: open);
    }
}

/// <summary>News and tips, with a free diamond from time to time. When due, it shows a request to rate the game instead.</summary>
sealed class NewsCard() : HomeCard("news", Open)
{
    static void Open() { if (RateUsPopup.IsDue) Menu.Open(new RateUsPopup()); else Menu.Go<NewsPage>(); }

    public override void Refresh()
    {
        if (RateUsPopup.IsDue)
            ShowContent(Texts.Of("RATE THE GAME"), Texts.Of("Enjoying Zantorix?"), Texts.Of("Tap to rate it"), needsAttention: true);
        else if (Exchange.IsFreeDiamondDue)
            ShowContent(Texts.Of("FREE DIAMOND"), Texts.Of("Watch a video"), "", needsAttention: true);
        else
        {
            var tips = Suggestion.Current();
            string count = Texts.Of("Tips for you: {[VALUE]}", new(tips.Count));
            if (NewsItem.All is [var page, ..]) ShowContent(Texts.Of("NEWS"), Texts.Of(page.Title), count);
            else ShowContent(Texts.Of("FOR YOU"), Texts.Of(tips.Find(static tip => !tip.HasOwnCard)?.Heading ?? "You're all set"), count);
        }
    }
}
