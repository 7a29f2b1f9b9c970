using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Gifts;

/// <summary>The calendar of daily gifts: taken, available today and upcoming.</summary>
public sealed class DailyRewardPane : Pane
{
    static readonly BoxStyle todayStyle = new(Colour.Hex(0x8a6424, .78f), Colour.Hex(0x4a3410, .84f), 9, Theme.Gold, 2);

    readonly Label description = new("", 15, Weight.Medium, Theme.MutedText) { Wraps = MenuUi.IsPortrait };
    readonly Grid days = MenuUi.IsPortrait ? new(5, new(121.6f, 88), 8) : new(10, new(109.6f, 88), 8);

    Gift[] shown = [];
    int shownDay;

    /// <param name="close">Closes the window that contains the calendar, or null without one.</param>
    public DailyRewardPane(BoxStyle background, Action collect, Action? close = null) : base(background, gap: 12, edge: 16)
    {
        CollectButton = Ui.Primary("", collect, 220, 44);
        var name = Ui.Text("Daily reward", Theme.Large, weight: Weight.Bold);
        var header = new Stack(across: true, gap: 14) { Align = .5f }.With(
            MenuUi.IsPortrait ? new Stack(gap: 2) { Grow = 1 }.With(name, description)
                : Ui.Row(name, Ui.Space(4), description, Ui.Space()).Growing(), CollectButton);
        if (close is not null) header.Add(Ui.Close(close));
        this.With(header, days);
    }

    public CaptionButton CollectButton { get; }

    /// <summary>
    /// Updates the calendar after a change: a new day, a taken gift, or a lent gun that the player's level or purchases have replaced.
    /// </summary>
    public void Refresh()
    {
        int next = DailyGifts.Next;
        bool isDue = DailyGifts.IsDue;
        Gift[] gifts = [.. Enumerable.Range(0, DailyGifts.Calendar.Count).Select(DailyGifts.Of)];
        if (isDue == CollectButton.Enabled && next == shownDay && gifts.SequenceEqual(shown)) return;
        (shown, shownDay) = (gifts, next);
        foreach (var old in days.Children) old.Destroy();
        for (int i = 0; i < gifts.Length; i++) days.Add(Cell(i, gifts[i], i < next, isDue && i == next));
        var gift = gifts[next];
        description.Set($"{Texts.Of("Day")} {next + 1}: {Texts.Of(gift.Term)}");
        CollectButton.Enabled = isDue;
        CollectButton.Caption.Set(Texts.Of(!isDue ? "Tomorrow" : gift switch
        {
            { GunMinutes: > 0 } => "Rent for Free",
            { FreeUpgrades: > 0 } => "Upgrade Now",
            { DoubleExperienceMinutes: > 0 } => "Activate Now",
            _ => "Collect",
        }));
    }

    Element Cell(int day, Gift gift, bool isTaken, bool isToday)
    {
        var items = GiftView.ItemsOf(gift).ToArray();
        bool isGun = items[0].Picture.StartsWith("GunImage");
        var ink = isToday ? Theme.Gold : Theme.MutedText;
        var icons = new Stack(across: true, gap: 4) { Align = .5f }.At(.5f, 0, 0, 20);
        var amount = new Label("", Theme.Small, isToday ? Weight.Bold : Weight.Medium, isToday ? Theme.Text : Theme.MutedText, .5f);
        foreach (var item in items[..(isGun ? 1 : items[0].Picture == "cash" ? 1 : items.Length)])
            icons.Add(GiftView.PictureOf(item.Picture, ink).Sized(isGun ? 84 : items.Length > 2 ? 26 : 34, 34));
        amount.Set(isGun ? items[0].Amount != "" ? items[0].Amount : Texts.Of(items[0].Name)
            : string.Join(" + ", items[..icons.Children.Count].Select(static p => p.Amount)));
        var cell = new Box(isToday ? todayStyle : Theme.Row) { MainControl = isToday ? CollectButton : null }
            .With(icons, amount.Across(1, -8, 20),
                new Label($"{day + 1}", Theme.Tiny, Weight.Bold, isToday ? Theme.Gold : Theme.FaintText).At(0, 0, 8, 4));
        if (!isTaken) return cell;
        icons.Alpha = amount.Alpha = .45f;
        return cell.With(new Picture("done", Theme.Teal).At(1, 0, -8, 8, 14, 14));
    }
}
