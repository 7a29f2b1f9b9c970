using Engine.Drawing;

namespace Content;

/// <summary>The colour palette of the game. Blue and red are reserved for the teams.</summary>
static class Palette
{
    public static readonly uint
        Sand = Colour.Hex(0xbda383), Plaster = Colour.Hex(0xe9dcc6), Cream = Colour.Hex(0xf1e8d8), Stone = Colour.Hex(0xb9a88f),
        Teal = Colour.Hex(0x2f7f85), DeepTeal = Colour.Hex(0x276576), Navy = Colour.Hex(0x2a3550), Iron = Colour.Hex(0x59667a),
        Amber = Colour.Hex(0xdd9c52), Coral = Colour.Hex(0xd9694a), Wood = Colour.Hex(0xb0743f), DarkWood = Colour.Hex(0x7d4e2c),
        Leaf = Colour.Hex(0x6a9b3f), LightLeaf = Colour.Hex(0x8fb24a), Pine = Colour.Hex(0x3f7a4b), Soil = Colour.Hex(0x5d4433),
        LampLight = Colour.Hex(0xffe2ae), Cyan = Colour.Hex(0x7df0ff), Clay = Colour.Hex(0xa98464), Paving = Colour.Hex(0xcfb998),
        Ochre = Colour.Hex(0xe0b384), Rose = Colour.Hex(0xd7a08a), Tile = Colour.Hex(0xc47a50), Grass = Colour.Hex(0x8f9c4c),
        Earth = Colour.Hex(0xa07f5c),
        Water = Colour.Hex(0x3fb6c9), Pane = Colour.Hex(0x3b587c), Lemon = Colour.Hex(0xf0cf62), Shade = Colour.Hex(0x3a3f4f),
        Asphalt = Colour.Hex(0x4a5062), Concrete = Colour.Hex(0x9aa0b0), Slate = Colour.Hex(0x666d80), Brick = Colour.Hex(0xa06a55),
        DarkBrick = Colour.Hex(0x74534f),
        Violet = Colour.Hex(0xc07bff), Mint = Colour.Hex(0x7dffb0), Wet = Colour.Hex(0x2b3346),
        Rust = Colour.Hex(0xa8623c), Steel = Colour.Hex(0x8b95a5), Safety = Colour.Hex(0xf0b43a), Sandstone = Colour.Hex(0xc99f6e),
        Flame = Colour.Hex(0xffa040), Oil = Colour.Hex(0x7d5a40);
}
