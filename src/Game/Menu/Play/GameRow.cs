using Engine.Interface;
using Game.Interface;

namespace Game.Menu;

/// <summary>A match in the list, with host, mode and number of players.</summary>
sealed class GameRow : Box
{
    public const float High = 56;

    public GameRow(string name, string about, string count, Action? join) : base(Theme.Row)
    {
        Size = new(0, High);
        var row = Add(new Stack(across: true, gap: 10) { Align = .5f }.Fill(14, 0, 6, 0));
        // Long text is cut off before the number of players.
        row.Add(new Element { Grow = 1, Size = new(0, High), Clips = true }.With(new Stack(gap: 0).At(0, .5f).With(
            new Label(name, 15, Weight.Bold, Theme.Ink), new Label(about, 13, Weight.Medium, Theme.Soft))));
        if (count != "") row.With(new Picture("person", Theme.Soft).Sized(14, 14), new Label(count, 15, Weight.Bold, Theme.Ink));
        if (join is null) row.Add(Ui.Text("Full", 15, Theme.Faint, Weight.Bold));
        else row.Add(new FitButton(Theme.Bare, join, 40, Ui.Text("Join", 15, Theme.Gold, Weight.Bold)).Named("Join").Consequential());
    }
}
