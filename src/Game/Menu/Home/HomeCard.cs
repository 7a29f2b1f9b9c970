using Engine.Interface;
using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;
using Game.Economy;
using Game.Economy.Missions;
using Game.Interface;
using Game.Menu.Gifts;
using Game.Services;

namespace Game.Menu;

/// <summary>
/// A card on the home page about something available today. It has a gold dot if it needs attention, but never opens by itself.
/// </summary>
abstract class HomeCard : Button
{
    readonly Label kind = Ui.Text("", Theme.Tiny, Theme.Faint, Weight.Bold), title = new("", Theme.Normal, Weight.Bold) { Wraps = true },
        more = new("", Theme.Small, Weight.Medium, Theme.Soft);
    readonly ProgressBar share = new(Theme.Progress, Theme.BarGround);
    readonly Element dot = MenuUi.Dot(10).At(1, 0, -12, 12);
    readonly Picture sign;

    protected HomeCard(string icon, Action open) : base(Theme.Card, open)
    {
        Grow = 1;
        Name = GetType().Name;
        sign = new(icon);
        this.With(new Stack(across: true, gap: 14) { Align = .5f }.Fill(16, 10, 16, 10).With(sign.Sized(icon.Contains('/') ? 60 : 42, 46),
            new Stack(gap: 4) { Grow = 1 }.With(kind, title, more, share.Sized(0, 6))), dot);
    }

    protected static MainMenuManager Menu => MainMenuManager.Instance!;

    /// <summary>All cards have equal width, regardless of their content.</summary>
    protected override bool DependsOnChildren => false;

    public abstract void Refresh();

    protected void Show(string about, string name, string words, bool waits = false, float done = -1)
    {
        kind.Set(about);
        title.Set(name);
        more.Set(words);
        (dot.Active, share.Active) = (waits, done >= 0);
        share.Progress = done;
        kind.TextColour = waits ? Theme.Gold : Theme.Faint;
        if (!sign.Sprite.Contains('/')) sign.Tint = waits ? Theme.Gold : Theme.Soft;
    }
}

sealed class MissionCard() : HomeCard("trophy", static () => Menu.Go<MissionPanel>())
{
    public override void Refresh()
    {
        if (MissionsManager.Instance?.CurrentMissionInPlay is not { } mission) return;
        if (mission.IsCompleted)
        {
            Show(Texts.Of("MISSIONS"), Texts.Of("All missions complete"), Texts.Of("Replay them for more rewards"), done: 1);
            return;
        }
        int open = Math.Max(0, mission.MissionTasks.FindIndex(static task => !task.IsCompleted));
        var asked = MissionTable.Instance.GetMissionTask(mission.MissionId, open);
        Show($"{Texts.Of("MISSION")} {mission.MissionId}",
            Texts.Of(MissionTable.Instance.GetMissionDataOf(mission.MissionId).MissionName), asked.Text,
            done: mission.MissionTasks[open].CurrentValue / Math.Max(1, asked.Value));
    }
}

sealed class GiftCard() : HomeCard("gift", static () => Menu.Go(MenuSection.Supplies))
{
    public override void Refresh()
    {
        string day = Texts.Of("Day {[VALUE]} of {[ROUND]}", new(DailyGifts.Next + 1, Round: DailyGifts.Calendar.Count));
        Show(Texts.Of("DAILY REWARD"), Texts.Of(DailyGifts.Calendar[DailyGifts.Next].Term),
            DailyGifts.IsDue ? day : $"{Texts.Of("Tomorrow")}, {day}", waits: DailyGifts.IsDue);
    }
}

sealed class CrateCard() : HomeCard("CrateUi/Green", static () => Menu.Go(MenuSection.Supplies))
{
    public override void Refresh()
    {
        bool open = GiftCrates.FreeCrateWait <= TimeSpan.Zero;
        Show(Texts.Of("FREE CRATE"), open
            ? Texts.Of("Ready to open") : $"{Texts.Of("Ready in")} {GameClock.Text(GiftCrates.FreeCrateWait)}",
            Texts.Of("Cash, grenades or a gun"), waits: open);
    }
}

/// <summary>News and tips. When due, it shows a request to rate the game or a free diamond instead.</summary>
sealed class NewsCard() : HomeCard("news", Open)
{
    const int GamesForBonus = 10;

    static GameData Record => DataManager.Instance!.Gamedata;

    /// <summary>A free diamond is due after every ten matches.</summary>
    static bool BringsDiamond => Record.GamesPlayed - Record.GamesAtFreeDiamond >= GamesForBonus && OnlineServices.Adverts.IsReady;

    static void Open()
    {
        if (RateUsPopup.IsWished) Menu.Open(new RateUsPopup());
        else if (BringsDiamond) Exchange.Watch(Currency.Diamond, static gift =>
        {
            Record.GamesAtFreeDiamond = Record.GamesPlayed;
            DataManager.Instance!.SaveGameData(compulsory: true);
            Menu.Open(new GiftPopup(gift));
        });
        else Menu.Go<NewsPage>();
    }

    public override void Refresh()
    {
        if (RateUsPopup.IsWished)
            Show(Texts.Of("RATE THE GAME"), Texts.Of("Enjoying Zantorix?"), Texts.Of("Tap to rate it"), waits: true);
        else if (BringsDiamond) Show(Texts.Of("FREE DIAMOND"), Texts.Of("Free diamond"), Texts.Of("Watch a video"), waits: true);
        else
        {
            var tips = Suggestion.Now();
            string count = Texts.Of("Tips for you: {[VALUE]}", new(tips.Count));
            if (NewsScreen.All is [var page, ..]) Show(Texts.Of("NEWS"), Texts.Of(page.Title), count);
            else Show(Texts.Of("FOR YOU"), Texts.Of(tips is [var first, ..] ? first.Heading : "You're all set"), count);
        }
    }
}
