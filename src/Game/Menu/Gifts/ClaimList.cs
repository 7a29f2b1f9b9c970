using Engine;
using Engine.Interface;
using Game.Core;
using Game.Core.Saved;
using Game.Economy;
using Game.Interface;

namespace Game.Menu.Gifts;

/// <summary>Rewards that may be taken once more, each with one press.</summary>
sealed class ClaimList : Pane
{
    readonly ScrollList rows = new(8) { Grow = 1 };
    readonly Label nothing = Ui.Paragraph("Rewards from rounds, levels and missions show up here to be doubled.");

    public ClaimList() : base(Theme.Ground, edge: 16)
    {
        Size = new(CratePane.Wide, 0);
        this.With(Ui.Text("Double rewards", 20, weight: Weight.Bold), Ui.Text("Collect the same again", Theme.Small, Theme.Soft),
            Kit.Rule(), nothing, rows);
    }

    public void Refresh()
    {
        foreach (var old in rows.Content.Children) old.Destroy();
        for (int i = Claims.Pending.Count - 1; i >= 0; i--) rows.Content.Add(Row(Claims.Pending[i]));
        nothing.Active = Claims.Pending.Count == 0;
    }

    Button Row(TwoXClaim claim)
    {
        var name = new Label(weight: Weight.Bold, size: 15);
        var (term, number) = claim.ClaimType switch
        {
            TwoXClaimType.RoundComplete => ("Round", claim.CompletedClaimNumber + 1),
            TwoXClaimType.LevelUpgrade => ("Level", claim.CompletedClaimNumber + 1),
            _ => ("Mission", claim.CompletedClaimNumber),
        };
        name.Set($"{Texts.Of(term)} {number}");
        var line = new Stack(across: true, gap: 10) { Align = .5f }.Fill(12, 0, 12, 0).With(name.Growing());
        foreach (var part in GiftView.PartsOf(claim.Reward).Take(2)) line.Add(Kit.Amount(part.Picture, part.Amount, 15));
        return new Button(Theme.Card, () => Take(claim)) { Size = new(0, 50) }.With(line);
    }

    void Take(TwoXClaim claim)
    {
        Claims.Take(claim);
        Refresh();
        if (rows.Content.Children.Count > 0) World.Current.Interface.SetFocus((Element)rows.Content.Children[0]);
    }
}
