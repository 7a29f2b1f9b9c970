using Engine.Interface;
using Game.Interface;

namespace Game.Menu.Play;

/// <summary>A match in the list, with its host or the friends in it, mode and number of players.</summary>
sealed class MatchRow : Box
{
    public const float Height = 56;

    readonly Label title, count = new("", 15, Weight.Bold, Theme.Text);

    public MatchRow(string name, string description, Action? join, bool hasCount = false) : base(Theme.Row)
    {
        Size = new(0, Height);
        var row = Add(new Stack(across: true, gap: 10) { Align = .5f }.Fill(14, 0, 6, 0));
        row.Add(new Stack(gap: 0) { Grow = 1 }.With(title = new(name, 15, Weight.Bold, Theme.Text) { Shrinks = true },
            new Label(description, 13, Weight.Medium, Theme.MutedText) { Shrinks = true }));
        if (hasCount) row.With(new Picture("person", Theme.MutedText).Sized(14, 14), count);
        if (join is null) row.Add(Ui.Text("Full", 15, Theme.FaintText, Weight.Bold));
        else row.Add(new FitButton(Theme.Borderless, join, 40, Ui.Text("Join", 15, Theme.Gold, Weight.Bold)).Named("Join").Consequential());
    }

    public void ShowName(string name) => title.Set(name);
    public void ShowPlayers(int joined, int most) => count.Set($"{joined}/{most}");
}
