using Engine.Drawing;
using Engine.Interface;
using Game.Interface;

namespace Game.Menu;

/// <summary>
/// One of three ways to play the battle whose terms stand above them. The second line says how things are there; what is to be pressed
/// stands at the bottom.
/// </summary>
public abstract class BattleColumn : Box
{
    readonly Label second = Ui.Text("", Theme.Small, Theme.Soft);

    protected BattleColumn(string icon, string title) : base(Theme.Ground)
    {
        Grow = 1;
        this.With(new Box(new(Colour.Hex(0xffffff, .08f), 0, 22)).At(0, 0, 17, 17, 44, 44).With(new Picture(icon).Fill(11)),
            new Stack(gap: 1).Across(0, 18, 42, 76, 14).With(Ui.Text(title, 20, weight: Weight.Bold), second),
            Kit.Rule().Across(0, 72, 1, 17, 17), Body.Fill(17, 84, 17, 84), Foot.Across(1, -17, 52, 17, 17));
    }

    /// <summary>Equally wide, whatever is in them.</summary>
    protected override bool DependsOnChildren => false;

    /// <summary>Between the head and the buttons.</summary>
    protected Element Body { get; } = new();

    protected Stack Foot { get; } = new(across: true, gap: 10);

    protected void Say(string line) => second.Set(line);
}
