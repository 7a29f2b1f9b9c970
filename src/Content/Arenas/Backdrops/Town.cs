using System.Numerics;
using Content.Arenas.Pieces;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Backdrops;

/// <summary>A southern town with domes and cypresses, and green hills.</summary>
static class Town
{
    static readonly uint meadow = Colour.Hex(0xa9a468), hill = Colour.Hex(0x8d9a72);
    static readonly uint[] walls = [Palette.Plaster, Palette.Ochre, Palette.Cream, Palette.Rose];

    public static void Build(ArenaBuilder a, Vector2 half)
    {
        a.Land(meadow);
        foreach (var (i, ring, foot, yaw) in a.Around(half, 2, 32, 20, 28))
        {
            if (i % 5 == 2)
            {
                a.Cypress(foot, a.Between(1.9f, 3.1f), i);
                a.Cypress(foot + new Vector3(4, 0, 2), a.Between(1.6f, 2.6f), i + 90);
                continue;
            }
            using var _ = a.Mesh.Place(foot, yaw + a.Between(-12, 12));
            House(a, a.Between(9, 15), a.Between(9, 17) + ring * a.Between(2, 12), i + ring);
        }
        a.Mesh.Of(Surface.Plaster, 0);
        foreach (var (i, middle, height) in a.Horizon(22, 225, 28, 68))
            a.Mesh.Blob(middle, new(a.Between(52, 80), height, 52), hill, i, .22f, .2f);
    }

    static void House(ArenaBuilder a, float width, float height, int kind)
    {
        var m = a.Mesh;
        m.Of(Surface.Masonry, .05f).Box(new(0, height / 2, 0), new(width, height, width * .9f), walls[kind % 4], .16f);
        if (kind % 3 == 0) a.TiledRoof(new(0, height, 0), width + 1.4f, width * .9f + 1.6f, width * .24f);
        else m.Of(Surface.Plaster).Box(new(0, height + .3f, 0), new(width + 1, .8f, width * .9f + 1), Palette.Cream, .2f);
        if (kind % 7 == 1)
            m.Of(Surface.Plaster, .4f).Lathe(new(0, height + .6f, 0),
                [(width * .4f, 0), (width * .4f, width * .12f), (width * .38f, width * .24f), (width * .28f, width * .4f),
                    (width * .12f, width * .5f), (.2f, width * .53f), (0, width * .68f)], 10, Palette.Teal);
        if (kind % 7 == 4)
        {
            m.Of(Surface.Masonry)
                .Box(new(width * .2f, height + width * .3f, 0), new(width * .36f, width * .6f, width * .36f), walls[(kind + 1) % 4], .1f);
            m.Of(Surface.Plaster)
                .Lathe(new(width * .2f, height + width * .6f, 0), [(width * .3f, 0), (0, width * .26f)], 4, Palette.Tile, 45, true);
        }
        m.Of(Surface.Plaster, .3f, a.WindowGlow * .6f);
        uint pane = a.WindowGlow > 0 ? Palette.LampLight : Palette.Pane;
        for (float y = height - 3; y > 5; y -= 4.2f)
            for (int column = -1; column <= 1; column++)
            {
                if ((kind + column + (int)y) % 4 == 0) continue;
                foreach (int side in Sides)
                {
                    m.Box(new(side * width * .5f, y, column * width * .26f), new(.24f, 2.1f, 1.24f), pane, 0);
                    m.Box(new(column * width * .28f, y, side * width * .45f), new(1.24f, 2.1f, .24f), pane, 0);
                }
            }
    }
}
