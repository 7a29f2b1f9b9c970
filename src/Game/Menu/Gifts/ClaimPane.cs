using Engine.Interface;
using Game.Core;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Gifts;

/// <summary>Sum of the rewards that can be collected a second time. A button opens the list.</summary>
sealed class ClaimPane : Pane
{
    const int Across = 2;

    readonly Label nothing = Ui.Paragraph("Rewards from rounds, levels and missions show up here to be doubled.");
    readonly Stack sum = new(gap: 14);
    readonly Button open = Ui.Button("Open", static () => MainMenuManager.Instance!.Open(new ClaimsPopup()), height: 46).Named("claims");

    Reward shown;

    public ClaimPane() : base(Theme.Ground, edge: 16)
    {
        Size = new(CratePane.Wide, 0);
        this.With(Ui.Text("Double rewards", 20, weight: Weight.Bold), Ui.Text("Collect the same again", Theme.Small, Theme.Soft),
            MenuUi.Rule(), nothing, sum, Ui.Space(), open);
        open.Active = false;
    }

    /// <summary>Updates the sum. It does nothing if the claims haven't changed.</summary>
    public void Refresh()
    {
        var now = Claims.Sum(Claims.Pending);
        if (now == shown) return;
        shown = now;
        foreach (var old in sum.Children) old.Destroy();
        foreach (var some in GiftView.PartsOf(now).Chunk(Across))
        {
            var row = sum.Add(new Stack(across: true));
            foreach (var part in some)
                row.Add(new Element { Grow = 1, Size = new(0, 26) }.With(MenuUi.Amount(part.Picture, part.Amount, 18)));
        }
        (open.Active, nothing.Active) = (now != default, now == default);
    }
}
