using Engine.Interface;
using Game.Core;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Gifts;

/// <summary>Sum of the rewards that can be collected a second time. A button opens the list.</summary>
sealed class ClaimPane : Pane
{
    const int ItemsPerRow = 2;

    readonly Label emptyText = Ui.Paragraph("Rewards from rounds, levels and missions show up here to be doubled.");
    readonly Stack amounts = new(gap: 14);
    readonly Button openButton = Ui.Button("Open", static () => MainMenuManager.Instance!.Open(new ClaimsPopup()), height: 46)
        .Named("claims");

    Reward shown;

    public ClaimPane() : base(Theme.Section, edge: 16)
    {
        Size = new(CratePane.Width, 0);
        this.With(Ui.Text("Double rewards", 20, weight: Weight.Bold), Ui.Text("Collect the same again", Theme.Small, Theme.MutedText),
            MenuUi.Separator(), emptyText, amounts, Ui.Space(), openButton);
        openButton.Active = false;
    }

    /// <summary>Updates the sum. It does nothing if the claims haven't changed.</summary>
    public void Refresh()
    {
        var total = Claims.Sum(Claims.Pending);
        if (total == shown) return;
        shown = total;
        foreach (var old in amounts.Children) old.Destroy();
        foreach (var items in GiftView.ItemsOf(total).Chunk(ItemsPerRow))
        {
            var row = amounts.Add(new Stack(across: true));
            foreach (var item in items)
                row.Add(new Element { Grow = 1, Size = new(0, 26) }.With(MenuUi.Amount(item.Picture, item.Amount, 18)));
        }
        (openButton.Active, emptyText.Active) = (total != default, total == default);
    }
}
