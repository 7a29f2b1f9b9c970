using Engine.Drawing;

namespace Content.Weapons;

/// <summary>The colours of a gun: shell, metal, accent, grips and lights.</summary>
sealed record GunColours(uint Shell, uint Metal, uint Accent, uint Grip, uint Light)
{
    static readonly uint cream = Colour.Hex(0xb2ab9e), ink = Colour.Hex(0x2b313f), leather = Colour.Hex(0x4d3f38),
        iron = Colour.Hex(0x566072),
        wood = Colour.Hex(0xa3683a), cyan = Colour.Hex(0x8ff4ff), amber = Colour.Hex(0xffb04a), gold = Colour.Hex(0xe9b44c),
        white = Colour.Hex(0xbdb9b1);                             // lighter paint has no shape in the sun

    public static readonly GunColours
        Plain = new(cream, ink, Palette.Teal, leather, cyan),
        Field = new(Colour.Hex(0x7f8a5a), ink, Palette.Amber, wood, amber),
        Hunter = new(wood, iron, cream, Colour.Hex(0x6f4526), amber),
        Night = new(Colour.Hex(0x3c465c), Colour.Hex(0x20252f), Palette.Coral, leather, Colour.Hex(0xff8a5c)),
        Sun = new(Palette.Amber, ink, cream, leather, cyan),
        Reef = new(Palette.Teal, ink, cream, leather, Colour.Hex(0xb7ffd9)),
        Rose = new(Palette.Coral, ink, cream, leather, amber),
        Marsh = new(iron, ink, Colour.Hex(0xa6e03a), leather, Colour.Hex(0xd9ff7a)),
        Dusk = new(Colour.Hex(0x6d62a8), Colour.Hex(0x2a2840), cream, leather, Colour.Hex(0xe3a8ff)),
        Crown = new(white, Colour.Hex(0x3a3342), gold, Colour.Hex(0x5b2f3c), Colour.Hex(0xfff0b0));
}
