using Engine.Drawing;

namespace Content.Arenas;

/// <summary>Colours and surfaces of an arena's walls, stairs and terraces.</summary>
sealed record Masonry(uint Wall, uint Trim, uint Paving, uint Foot)
{
    public static readonly Masonry
        Plaster = new(Palette.Plaster, Palette.Cream, Palette.Paving, Palette.Stone),
        Concrete = new(Palette.Concrete, Colour.Hex(0xc3c8d4), Palette.Slate, Palette.Slate),
        Mud = new(Colour.Hex(0xd0a676), Colour.Hex(0xe3c598), Colour.Hex(0xc29c6d), Colour.Hex(0xa47c55)),
        Ice = new(Colour.Hex(0xb9cbe0), Colour.Hex(0xf2f7fc), Colour.Hex(0xdbe7f3), Colour.Hex(0x8da3bf));
}
