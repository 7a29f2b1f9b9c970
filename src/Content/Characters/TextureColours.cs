using System.Numerics;
using Engine.Drawing;

namespace Content.Characters;

/// <summary>
/// The colours of a texture: armour, cloth, trim and lights. In team matches the armour takes the team's colour, so the others avoid blue
/// and red. Trim also colours the sleeves in first person. If it is lighter than here, they have no shape in the sun.
/// </summary>
sealed record TextureColours(uint Plates, uint Cloth, uint Trim, uint Shine)
{
    const uint Night = 0x39465c, Bone = 0xb5afa2, Sky = 0x8ff4ff, Ember = 0xffc46b, Moss = 0xa8ffb0, Lilac = 0xe3b8ff, Coal = 0x2c2f38,
        Sand = 0x8a7a62, Snow = 0xbdbdb9;

    /// <summary>Colours by texture number, starting at 1: first the characters' default textures, then those for sale.</summary>
    static readonly TextureColours[] all =
    [
        new(0xf08a24, Night, Bone, Sky),                          // orange
        new(0xe2cfa8, 0x5b5546, Bone, Sky),                       // sand
        new(0x3f96ea, Night, Bone, Sky),                          // blue
        new(0x4fbf55, 0x3d4a45, Snow, Moss),                      // green
        new(0xe0443a, 0x3b3640, Bone, Ember),                     // red
        new(0xf3c12b, 0x45433e, Bone, Sky),                       // yellow
        new(0x4a5f92, Coal, 0x8391ab, Sky),                       // ink
        new(0xe85fa6, 0x443c50, Bone, Lilac),                     // pink
        new(0x1fbfae, 0x31484e, Bone, Moss),                      // teal
        new(0xf4f3ee, 0x4c5a66, 0xb5bec4, Sky),                   // white
        new(0x9a63e6, 0x3a3550, Bone, Lilac),                     // violet
        new(0x84953d, 0x4b4a38, 0xcfc6a4, Ember),                 // olive
        new(0x96613a, 0x54473c, 0xd9c7a8, Ember),                 // brown
        new(0x8d9bb0, Coal, 0xf08a24, Ember),                     // steel with orange
        new(0x7df0c8, 0x3b5a58, Snow, Moss),                      // mint
        new(0xffa98f, 0x5d4650, Snow, Sky),                       // peach
        new(0xb7e34c, Coal, 0x5b6470, Moss),                      // lime on black
        new(0x9fd8ff, 0x55708c, Snow, Sky),                       // ice
        new(0xff6f4d, Coal, 0x4a4f5c, Ember),                     // lava
        new(0xcaa8ff, 0x5a5478, Snow, Lilac),                     // lilac
        new(0x35705a, 0x2f3a34, 0xd8c27a, Moss),                  // pine with brass
        new(0x2f3440, 0x23262e, 0xe8bd4a, Ember),                 // black with gold
        new(0xf7e08a, 0x8a6a52, Snow, Ember),                     // honey
        new(0x2a8f9e, Sand, 0xf3b04a, Ember),                     // petrol and amber
        new(0xd23f7d, Coal, 0xc4b9c0, Lilac),                     // berry
        new(0xd9b36a, 0x3d3a36, 0x2f3440, Sky),                   // brass
        new(0xeef6ff, 0x2b3a55, 0x9fd8ff, Sky),                   // polar
        new(0xffcf3f, 0x7a5a24, 0xfff2b8, Ember),                 // gold
    ];

    public static int Count => all.Length;
    public static TextureColours Of(int texture) => all[texture - 1];

    public Vector3 Tint => Colour.Linear(Colour.Hex(Plates));
}
