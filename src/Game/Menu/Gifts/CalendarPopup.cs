using Engine.Interface;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Gifts;

/// <summary>The daily calendar in a window, with today's gift to take.</summary>
public sealed class CalendarPopup : Popup
{
    DailyRewardPane calendar = null!;

    public override Element FirstFocus => calendar.CollectButton;

    protected override Element Layout() => new Element().Fill().With(
        new Box(Theme.Backdrop) { ReceivesPointer = true }.Fill(),
        (calendar = new DailyRewardPane(Theme.Window, CollectGift)).At(.5f, .5f, width: MenuUi.IsPortrait ? 672 : 1200),
        Ui.Close(Close, 42, Theme.Card).At(.5f, .5f, MenuUi.IsPortrait ? 315 : 579, MenuUi.IsPortrait ? -284 : -190));

    protected override void OnEnabled() => calendar.Refresh();

    void CollectGift()
    {
        if (DailyGifts.Take() is { } gift) MainMenuManager.Instance!.Open(new GiftPopup(gift));
        Close();
    }
}
