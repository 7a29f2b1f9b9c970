using Engine.Drawing;
using Engine.Interface;
using Game.Economy;
using Game.Player;

namespace Game.Menu;

/// <summary>A texture to select: its main colour with a line in the accent colour, and a lock if it isn't owned.</summary>
sealed class Swatch : Button
{
    public const float Side = 32;

    readonly ControlStyle look, worn;
    readonly Element mark = new Box(new(Colour.Hex(0x0a1628, .6f), 0, 9)).At(.5f, .5f, 0, -2, 18, 18).With(new Picture("lock").Fill(4));

    public Swatch(int texture, Action clicked) : base(Theme(texture, false), clicked)
    {
        (Texture, Name, Size) = (texture, $"texture {texture}", new(Side));
        (look, worn) = (Style, Theme(texture, true));
        this.With(new Box(new(CharacterColours.Of(texture).Trim, 0, 2)).Across(1, -5, 4, 6, 6), mark);
    }

    public int Texture { get; }

    public void Refresh(bool chosen) => (Style, mark.Active) = (chosen ? worn : look, !CharacterShop.Owns(Texture));

    static ControlStyle Theme(int texture, bool chosen)
    {
        uint plates = CharacterColours.Of(texture).Plates;
        var rest = new BoxStyle(Colour.Shade(plates, 1.06f), Colour.Shade(plates, .82f), 8, chosen
            ? Colour.White : Colour.Hex(0xffffff, .25f),
            chosen ? 2.5f : 1);
        var over = rest with { Border = Colour.White, BorderWidth = 2 };
        return new(rest, over, over, rest);
    }
}
