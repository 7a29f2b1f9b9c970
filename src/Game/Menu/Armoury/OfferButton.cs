using Engine.Interface;
using Game.Core;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Armoury;

/// <summary>
/// A button for an action on a gun or fighter, with its price. It stays enabled if the player can't afford
/// it, and then shows ways to get the money.
/// </summary>
sealed class OfferButton : Button
{
    static readonly BoxStyle dark = new(Theme.Primary.TextColour, 0, 13);

    readonly Label caption = Ui.Text("", Theme.Normal, weight: Weight.Bold), amount = Ui.Text("", Theme.Normal, weight: Weight.Bold);
    readonly Picture icon = new(), tooExpensive = new("lock");
    readonly Box iconGround = new();
    readonly Stack price;
    Action? action;

    public OfferButton() : base(Theme.Plain) =>
        this.Consequential().With(new Stack(across: true, gap: 12) { Align = .5f }.At(.5f, .5f).With(caption,
            price = new Stack(across: true, gap: 7) { Align = .5f }
                .With(iconGround.Sized(26, 26).With(icon.Fill(2)), amount, tooExpensive.Sized(18, 18))));

    protected override void OnClicked() => action?.Invoke();

    /// <param name="isReward">The amount is paid to the player instead of by them.</param>
    public void Show(string text, Action newAction, bool isMain, Currency? currency = null, int cost = 0, bool isReward = false)
    {
        bool isNewAction = !Active || Name != text;
        Active = true;
        action = newAction;
        if (isNewAction) ChangeAction();
        Style = isMain ? Theme.Primary : Theme.Plain;
        Size = new(0, isMain ? 54 : 46);
        Name = text;
        caption.Set(text);
        caption.TextColour = Style.TextColour;
        amount.TextColour = isReward ? Theme.Green : Style.TextColour;
        price.Active = currency is not null;
        if (currency is not { } kind) return;
        icon.Sprite = MenuUi.IconOf(kind);
        iconGround.Style = isMain ? dark : default;                // gold coins would be invisible on a gold button
        if (isReward) amount.Set($"+{cost:#,0}"); else amount.Set($"{cost:#,0}");
        (tooExpensive.Active, tooExpensive.Tint) = (!isReward && Purse.BalanceOf(kind) < cost, Style.TextColour);
    }
}
