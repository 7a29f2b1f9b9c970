using Engine.Drawing;
using Engine.Interface;
using Game.Core;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Gifts;

/// <summary>The calendar of daily gifts: taken, available today and upcoming.</summary>
public sealed class DailyCalendar : Pane
{
    static readonly BoxStyle waiting = new(Colour.Hex(0x8a6424, .78f), Colour.Hex(0x4a3410, .84f), 9, Theme.Gold, 2);

    readonly Label day = new("", 15, Weight.Medium, Theme.Soft) { Wraps = MenuUi.IsUpright };
    readonly Grid days = MenuUi.IsUpright ? new(5, new(121.6f, 88), 8) : new(10, new(109.6f, 88), 8);

    public DailyCalendar(BoxStyle ground, Action taken) : base(ground, gap: 12, edge: 16)
    {
        Take = Ui.Primary("", taken, 220, 44);
        var name = Ui.Text("Daily reward", Theme.Large, weight: Weight.Bold);
        this.With(new Stack(across: true, gap: 14) { Align = .5f }.With(
            MenuUi.IsUpright ? new Stack(gap: 2) { Grow = 1 }.With(name, day)
                : Ui.Row(name, Ui.Space(4), day, Ui.Space()).Growing(), Take), days);
    }

    public CaptionButton Take { get; }

    public void Refresh()
    {
        foreach (var old in days.Children) old.Destroy();
        int next = DailyGifts.Next;
        bool due = DailyGifts.IsDue;
        for (int i = 0; i < DailyGifts.Calendar.Count; i++) days.Add(Cell(i, i < next, due && i == next));
        var gift = DailyGifts.Of(next);
        day.Set($"{Texts.Of("Day")} {next + 1}: {Texts.Of(gift.Term)}");
        Take.Enabled = due;
        Take.Caption.Set(Texts.Of(!due ? "Tomorrow" : gift switch
        {
            { GunMinutes: > 0 } => "Rent for Free",
            { FreeUpgrades: > 0 } => "Upgrade Now",
            { DoubleExperienceMinutes: > 0 } => "Activate Now",
            _ => "Collect",
        }));
    }

    static Element Cell(int day, bool taken, bool today)
    {
        var parts = GiftView.PartsOf(DailyGifts.Of(day)).ToArray();
        bool gun = parts[0].Picture.StartsWith("GunImage");
        var ink = today ? Theme.Gold : Theme.Soft;
        var signs = new Stack(across: true, gap: 4) { Align = .5f }.At(.5f, 0, 0, 20);
        var amount = new Label("", Theme.Small, today ? Weight.Bold : Weight.Medium, today ? Theme.Ink : Theme.Soft, .5f);
        foreach (var part in parts[..(gun ? 1 : parts[0].Picture == "cash" ? 1 : parts.Length)])
            signs.Add(GiftView.Show(part.Picture, ink).Sized(gun ? 84 : parts.Length > 2 ? 26 : 34, 34));
        amount.Set(gun ? parts[0].Amount != "" ? parts[0].Amount : Texts.Of(parts[0].Name)
            : string.Join(" + ", parts[..signs.Children.Count].Select(static p => p.Amount)));
        var cell = new Box(today ? waiting : Theme.Row).With(signs, amount.Across(1, -8, 20),
            new Label($"{day + 1}", Theme.Tiny, Weight.Bold, today ? Theme.Gold : Theme.Faint).At(0, 0, 8, 4));
        if (!taken) return cell;
        signs.Alpha = amount.Alpha = .45f;
        return cell.With(new Picture("done", Theme.Teal).At(1, 0, -8, 8, 14, 14));
    }
}
