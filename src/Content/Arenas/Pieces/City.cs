using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>A modern city: low shops with accessible roofs, towers and signs.</summary>
static class City
{
    static readonly uint[] walls = [Palette.Brick, Palette.Concrete, Palette.Slate, Palette.DarkBrick];
    static readonly uint[] neon = [Palette.Violet, Palette.Cyan, Palette.Lemon, Palette.Mint];

    public static uint Neon(int variant) => neon[variant % neon.Length];

    /// <summary>An illuminated panel on a wall that faces z.</summary>
    public static void Pane(this ArenaBuilder a, Vector3 middle, float width, float height, uint colour, float glow)
    {
        float x = width / 2, y = height / 2;
        a.Mesh.Of(Surface.Plaster, .5f, glow)
            .Sheet(colour, middle + new Vector3(-x, -y, 0), middle + new Vector3(x, -y, 0), middle + new Vector3(x, y, 0),
                middle + new Vector3(-x, y, 0));
    }

    /// <summary>A one-storey building with shops on all sides and a flat roof to fight on.</summary>
    public static void Shops(this ArenaBuilder a, float width, float depth, float height, int variant)
    {
        var m = a.Mesh;
        uint wall = walls[variant % walls.Length];
        m.Of(Surface.Masonry, .05f).Box(new(0, height / 2 - .1f, 0), new(width, height - .2f, depth), wall, .06f);
        m.Of(Surface.Slabs, .3f).Box(new(0, height - .1f, 0), new(width - .8f, .22f, depth - .8f), Palette.Slate, .02f);
        m.Of(Surface.Plaster, .3f).Box(new(0, height - .2f, 0), new(width + .4f, .4f, depth + .4f), Palette.Concrete, .08f);
        m.Box(new(0, .25f, 0), new(width + .3f, .5f, depth + .3f), Palette.Asphalt, .06f);
        a.Solid(new(0, height / 2, 0), new(width + .3f, height, depth + .3f));
        for (int side = 0; side < 4; side++)
        {
            float length = side % 2 == 0 ? width : depth, distance = side % 2 == 0 ? depth / 2 : width / 2;
            using var _ = a.At(0, 0, side * 90);
            using var __ = a.At(0, distance);
            a.ShopFront(length, height, variant + side);
        }
    }

    /// <summary>The ground floor of a house facing the street, with its wall at z = 0.</summary>
    public static void ShopFront(this ArenaBuilder a, float length, float height, int variant)
    {
        var m = a.Mesh;
        int bays = Math.Max(1, (int)(length / 4.6f));
        for (int i = 0; i < bays; i++)
        {
            float x = CentreOf(i, bays, length - .6f);
            int kind = (variant + i * 3) % 5;
            if (kind == 0)                                        // a roller shutter
            {
                m.Of(Surface.Metal, .4f).Box(new(x, 1.75f, .04f), new(3.2f, 3.1f, .14f), Palette.Iron, .03f);
                for (int k = 0; k < 5; k++) m.Box(new(x, .6f + k * .6f, .12f), new(3.1f, .1f, .08f), Palette.Slate, 0);
            }
            else if (kind == 3) a.Niche(new(x, 0, .08f), 2.2f, 3.2f, Palette.DeepTeal);
            else
            {
                uint light = a.WindowGlow > 0 ? kind % 2 == 0 ? Palette.LampLight : Neon(variant + i) : Palette.Pane;
                a.Pane(new(x, 1.9f, .06f), 3.1f, 2.3f, light, a.WindowGlow * .55f);
                a.Lamp(new(x, 2.6f, 1.6f), 11, Colour.Linear(light) * 5);
                m.Of(Surface.Metal, .4f).Box(new(x, 3.12f, .12f), new(3.5f, .2f, .26f), Palette.Navy, .04f);
                m.Box(new(x, .64f, .12f), new(3.5f, .3f, .26f), Palette.Navy, .04f);
                for (int k = -1; k <= 1; k++) m.Box(new(x + k * 1.1f, 1.9f, .1f), new(.12f, 2.4f, .14f), Palette.Navy, 0);
                if (kind == 1) a.Cloth(new(x, 4.3f, .06f), 3.8f, 1.3f, variant % 2 == 0 ? Palette.Teal : Palette.Amber);
            }
        }
        if (height >= 4.4f && length > 8) a.Tube(new(0, height - .62f, .26f), length * .7f, Neon(variant));
    }

    /// <summary>A light strip along x.</summary>
    public static void Tube(this ArenaBuilder a, Vector3 middle, float length, uint colour)
    {
        a.Mesh.Of(Surface.Plaster, .3f).Box(middle - new Vector3(0, 0, .1f), new(length + .3f, .26f, .12f), Palette.Navy, .03f);
        a.Mesh.Of(Surface.Plaster, .2f, a.SignGlow).Box(middle, new(length, .1f, .1f), colour, 0);
        for (float x = 2.5f - length / 2; x < length / 2; x += 5)
            a.Lamp(middle + new Vector3(x, -.2f, 1.2f), 12, Colour.Linear(colour) * 5.5f);
    }

    /// <summary>A tall building at the edge of an arena: shops below, windows above, some of them lit.</summary>
    public static void HighRise(this ArenaBuilder a, float x, float width, int storeys, int variant)
    {
        const float ground = 5, storey = 3.9f, depth = 8;
        using var _ = a.At(x, 0);
        var m = a.Mesh;
        float height = ground + storeys * storey;
        uint wall = walls[(variant * 7 + 1) % walls.Length];
        m.Of(Surface.Masonry, .05f).Box(new(0, height / 2, -depth / 2), new(width, height, depth), wall, .1f);
        m.Of(Surface.Plaster, .2f).Box(new(0, ground - .1f, .1f), new(width + .1f, .5f, .7f), Palette.Concrete, .08f);
        m.Box(new(0, height + .3f, -depth / 2 + .2f), new(width + .5f, .8f, depth + .6f), Palette.Concrete, .1f);
        a.ShopFront(width, 4, variant);
        int columns = Math.Max(2, (int)(width / 2.7f));
        for (int row = 0; row < storeys; row++)
        {
            float y = ground + (row + .55f) * storey;
            if (variant % 3 == 0) m.Of(Surface.Plaster, .2f).Box(new(0, y - 1.5f, .06f), new(width, .24f, .3f), Palette.Concrete, .04f);
            for (int column = 0; column < columns; column++)
            {
                float at = CentreOf(column, columns, width - .8f), glow = a.Chance() < .42f ? a.WindowGlow * a.Between(.35f, .8f) : 0;
                uint pane = glow == 0 ? Palette.Pane : a.Chance() < .75f ? Palette.LampLight : Palette.Cyan;
                a.Pane(new(at, y, .04f), 1.6f, 2.2f, pane, glow);
                if (variant % 3 == 1) m.Of(Surface.Plaster, .2f).Box(new(at, y - 1.2f, .16f), new(1.9f, .18f, .36f), Palette.Concrete, 0);
            }
        }
        if (variant % 3 == 2) for (int i = -1; i <= 1; i += 2)
            m.Of(Surface.Masonry).Box(new(i * (width / 2 - .5f), height / 2, .16f), new(1, height, .5f), wall, .08f);
    }
}
