using Engine.Drawing;
using Engine.Interface;
using Game.Interface;

namespace Game.Menu.Play;

/// <summary>
/// One of the three ways to play with the selected settings: bots, local network or online. It
/// has a status line and buttons at the bottom.
/// </summary>
public abstract class PlayColumn : Box
{
    const float ButtonsWidth = 210;

    readonly Label status = Ui.Text("", Theme.Small, Theme.MutedText);

    protected PlayColumn(string icon, string title) : base(Theme.Section)
    {
        Grow = 1;
        bool isPortrait = MenuUi.IsPortrait;                       // buttons are at the side
        Footer = new(across: !isPortrait, gap: 10);
        if (isPortrait) Footer.At(1, .5f, -17, 0, ButtonsWidth); else Footer.Across(1, -17, 52, 17, 17);
        this.With(new Box(new(Colour.Hex(0xffffff, .08f), 0, 22)).At(0, 0, 17, 17, 44, 44).With(new Picture(icon).Fill(11)),
            new Stack(gap: 1).Across(0, 18, 42, 76, isPortrait ? ButtonsWidth + 30 : 14)
            .With(Ui.Text(title, 20, weight: Weight.Bold), status),
            MenuUi.Separator().Across(0, 72, 1, 17, isPortrait ? ButtonsWidth + 34 : 17),
            isPortrait ? Body.Fill(17, 82, ButtonsWidth + 34, 10) : Body.Fill(17, 84, 17, 84), Footer);
    }

    /// <summary>All columns have equal width, regardless of their content.</summary>
    protected override bool DependsOnChildren => false;

    /// <summary>The area between header and buttons.</summary>
    protected Element Body { get; } = new();

    protected Stack Footer { get; }

    protected void SetStatus(string text) => status.Set(text);
}
