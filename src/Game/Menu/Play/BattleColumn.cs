using Engine.Drawing;
using Engine.Interface;
using Game.Interface;

namespace Game.Menu;

/// <summary>
/// One of the three ways to play with the selected settings: bots, local network or online. It
/// has a status line and buttons at the bottom.
/// </summary>
public abstract class BattleColumn : Box
{
    const float Buttons = 210;

    readonly Label second = Ui.Text("", Theme.Small, Theme.Soft);

    protected BattleColumn(string icon, string title) : base(Theme.Ground)
    {
        Grow = 1;
        bool low = MenuUi.IsUpright;                                  // buttons are at the side
        Foot = new(across: !low, gap: 10);
        if (low) Foot.At(1, .5f, -17, 0, Buttons); else Foot.Across(1, -17, 52, 17, 17);
        this.With(new Box(new(Colour.Hex(0xffffff, .08f), 0, 22)).At(0, 0, 17, 17, 44, 44).With(new Picture(icon).Fill(11)),
            new Stack(gap: 1).Across(0, 18, 42, 76, low ? Buttons + 30 : 14).With(Ui.Text(title, 20, weight: Weight.Bold), second),
            MenuUi.Rule().Across(0, 72, 1, 17, low ? Buttons + 34 : 17),
            low ? Body.Fill(17, 82, Buttons + 34, 10) : Body.Fill(17, 84, 17, 84), Foot);
    }

    /// <summary>All columns have equal width, regardless of their content.</summary>
    protected override bool DependsOnChildren => false;

    /// <summary>The area between header and buttons.</summary>
    protected Element Body { get; } = new();

    protected Stack Foot { get; }

    protected void Say(string line) => second.Set(line);
}
