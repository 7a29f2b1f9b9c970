using System.Numerics;
using Engine.Drawing;

namespace Content.Arenas.Pieces;

/// <summary>What bounds and divides an arena.</summary>
static class Walls
{
    const float Height = 7.6f;

    /// <summary>The outer wall along x, seen from +z: masonry, buttresses, panels and banners, leaves over its edge.</summary>
    public static void OuterWall(this ArenaBuilder a, float length, int variety)
    {
        var m = a.Mesh;
        m.Of(Surface.Masonry).Box(new(0, Height / 2, 0), new(length, Height, 2), Palette.Plaster, .06f);
        m.Of(Surface.Plaster, .2f).Box(new(0, .56f, .12f), new(length, 1.12f, 2.2f), Palette.Stone, .1f);
        m.Box(new(0, 7.72f, .04f), new(length, .52f, 2.6f), Palette.Teal, .12f);
        m.Box(new(0, 7.2f, .08f), new(length, .32f, 2.28f), Palette.Cream, .08f);
        a.Solid(new(0, 20, 0), new(length, 40, 2.2f));             // higher than anybody gets
        int bays = (int)MathF.Round(length / 8.6f);
        for (int i = 0; i <= bays; i++)
        {
            float x = (i / (float)bays - .5f) * length;
            m.Of(Surface.Plaster, .15f).Box(new(x, 3.9f, .84f), new(1.6f, 7.8f, 1.1f), Palette.Cream, .16f, taper: .94f);
            m.Box(new(x, .6f, .92f), new(2, 1.2f, 1.5f), Palette.Stone, .12f);
            m.Box(new(x, 8.2f, .2f), new(1.9f, .72f, 2.6f), Palette.Cream, .16f);
            m.Of(Surface.Plaster, .1f, .85f).Box(new(x, 5.8f, 1.46f), new(.32f, 1, .1f), Palette.LampLight, .04f);
            a.Solid(new(x, 4, .9f), new(1.8f, 8, 1.3f));
            if (i == bays) break;
            a.Bay(x + length / bays / 2, (i + variety) % 3);
            a.Hanging(new(x + 1.6f, 8, .9f), length / bays - 2.6f, variety * 20 + i);
        }
    }

    static void Bay(this ArenaBuilder a, float x, int kind)
    {
        var m = a.Mesh;
        if (kind == 0)
        {
            m.Of(Surface.Metal, .4f).Box(new(x, 3.5f, .96f), new(4.2f, 3.8f, .24f), Palette.DeepTeal, .1f);
            m.Of(Surface.Plaster, .4f).Box(new(x, 5.52f, 1.04f), new(4.6f, .28f, .4f), Palette.Amber, .06f);
            m.Of(Surface.Plaster, .1f, .7f).Box(new(x, 3.5f, 1.1f), new(3, .12f, .06f), Palette.Cyan, .02f);
        }
        else if (kind == 1) a.Banner(new(x, 4.3f, 1.1f), Palette.Coral);
        else m.Of(Surface.Plaster, .1f).Box(new(x, 4, 1), new(4.4f, 4.4f, .2f), Palette.Paving, .08f);
    }

    /// <summary>A ruined wall along x: full height at one end, broken off in steps towards the other, with a window.</summary>
    public static void RuinedWall(this ArenaBuilder a, float length, float height, int shape, bool window = true)
    {
        var m = a.Mesh;
        int parts = Math.Max(3, (int)(length / 2.4f));
        float each = length / parts;
        for (int i = 0; i < parts; i++)
        {
            float left = i / (float)(parts - 1), x = (i + .5f) * each - length / 2;
            float top = height * (1 - .55f * left * left) + ((i * 7 + shape) % 3 - 1) * .35f;
            bool hole = window && i == parts / 3 && top > 4.4f;
            if (hole)
            {
                a.Mesh.Of(Surface.Masonry);
                a.Block(new(x, .95f, 0), new(each, 1.9f, 1.2f), Palette.Plaster, .06f);
                a.Block(new(x, (top + 3.9f) / 2, 0), new(each, top - 3.9f, 1.2f), Palette.Plaster, .06f);
                m.Of(Surface.Plaster, .2f).Box(new(x, 1.98f, 0), new(each + .3f, .2f, 1.6f), Palette.Cream, .06f);
            }
            else
            {
                a.Mesh.Of(Surface.Masonry);
                a.Block(new(x, top / 2, 0), new(each, top, 1.2f), Palette.Plaster, .06f);
            }
            m.Of(Surface.Masonry).Blob(new(x, top, 0), new(each * .55f, .3f, .66f), Palette.Stone, shape * 13 + i, .3f, .1f);
        }
        m.Of(Surface.Plaster, .2f).Box(new(0, .3f, 0), new(length + .1f, .6f, 1.5f), Palette.Stone, .1f);
        m.Box(new(-length / 2, height / 2 + .2f, 0), new(1.5f, height + .4f, 1.7f), Palette.Cream, .16f, taper: .94f);
        a.Solid(new(-length / 2, height / 2 + .2f, 0), new(1.5f, height + .4f, 1.7f));
        a.Hanging(new(-length / 2 + 1, height, .5f), length * .4f, shape);
        for (int i = 0; i < 3; i++)
            m.Of(Surface.Masonry).Blob(new(length / 2 + a.Between(-.6f, 1.2f), .2f, a.Between(-1.2f, 1.2f)), new(a.Between(.3f, .6f)), Palette.Stone, shape + i * 3, .35f, 0);
    }

    /// <summary>A round tower with a dome, for the corners.</summary>
    public static void Tower(this ArenaBuilder a, float radius, float height, uint dome)
    {
        var m = a.Mesh;
        float r = radius;
        m.Of(Surface.Masonry).Lathe(default, [(r, 0), (r * .93f, height)], 8, Palette.Plaster, 22.5f, true);
        m.Of(Surface.Plaster, .2f).Lathe(default, [(r * 1.08f, 0), (r * 1.05f, 1.2f), (r * .98f, 1.3f)], 8, Palette.Stone, 22.5f, true);
        m.Lathe(default, [(r * .93f, height - .4f), (r * 1.1f, height), (r * 1.1f, height + .6f), (r * .95f, height + .8f)], 8, Palette.Cream, 22.5f, true);
        float y = height + .7f;
        m.Of(Surface.Plaster, .45f).Lathe(default,
            [(r * 1.02f, y), (r * .95f, y + r * .33f), (r * .68f, y + r * .7f), (r * .3f, y + r * .95f), (.24f, y + r), (.2f, y + r + 1.2f), (0, y + r + 1.8f)],
            8, dome, 22.5f, true);
        m.Of(Surface.Plaster, .1f, .7f);
        for (int k = 0; k < 8; k++)
        {
            using var _ = m.Place(default, k * 45);
            m.Box(new(0, height * .74f, r * .89f), new(.6f, 1.6f, .16f), Palette.LampLight, .04f);
        }
        a.Solid(new(0, height / 2, 0), new(r * 1.75f, height, r * 1.75f));
        a.Solid(new(0, height / 2, 0), new(r * 1.75f, height, r * 1.75f), 45);
    }
}
