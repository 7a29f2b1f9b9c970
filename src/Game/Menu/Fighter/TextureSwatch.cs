using Engine.Drawing;
using Engine.Interface;
using Game.Economy;
using Game.Player;

namespace Game.Menu.Fighter;

/// <summary>A texture to select: its main colour with a line in the accent colour, and a lock if it isn't owned.</summary>
sealed class TextureSwatch : Button
{
    public const float Width = 32;

    readonly ControlStyle normalStyle, selectedStyle;
    readonly Element lockMark = new Box(new(Colour.Hex(0x0a1628, .6f), 0, 9)).At(.5f, .5f, 0, -2, 18, 18).With(new Picture("lock").Fill(4));

    public TextureSwatch(int texture, Action clicked) : base(StyleOf(texture, false), clicked)
    {
        (Texture, Name, Size) = (texture, $"texture {texture}", new(Width));
        (normalStyle, selectedStyle) = (Style, StyleOf(texture, true));
        uint trimInTheSun = Colour.Shade(CharacterColours.Of(texture).Trim, 1.2f);
        this.With(new Box(new(trimInTheSun, 0, 2)).Across(1, -5, 4, 6, 6), lockMark);
    }

    public int Texture { get; }

    public void Refresh(bool isSelected)
    {
        Style = isSelected ? selectedStyle : normalStyle;
        lockMark.Active = !CharacterShop.Owns(Texture);
    }

    static ControlStyle StyleOf(int texture, bool isSelected)
    {
        uint mainColour = CharacterColours.Of(texture).Plates;
        var normal = new BoxStyle(Colour.Shade(mainColour, 1.06f), Colour.Shade(mainColour, .82f), 8,
            isSelected ? Colour.White : Colour.Hex(0xffffff, .25f), isSelected ? 2.5f : 1);
        var highlighted = normal with { Border = Colour.White, BorderWidth = 2 };
        return new(normal, highlighted, highlighted, normal);
    }
}
