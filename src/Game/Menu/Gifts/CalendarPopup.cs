using Engine.Interface;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Gifts;

/// <summary>The daily calendar in a window, with today's gift to take.</summary>
public sealed class CalendarPopup : Popup
{
    DailyCalendar calendar = null!;

    public override Element FirstFocus => calendar.Take;

    protected override Element Layout() => new Element().Fill().With(
        new Box(Theme.Veil) { ReceivesPointer = true }.Fill(),
        (calendar = new DailyCalendar(Theme.Glass, Take)).At(.5f, .5f, width: MenuUi.IsUpright ? 672 : 1200),
        Ui.Icon("close", Close, 42, Theme.Card).At(.5f, .5f, MenuUi.IsUpright ? 315 : 579, MenuUi.IsUpright ? -284 : -190));

    protected override void OnEnabled() => calendar.Refresh();

    void Take()
    {
        if (DailyGifts.Take() is { } gift) MainMenuManager.Instance!.Open(new GiftPopup(gift));
        Close();
    }
}
