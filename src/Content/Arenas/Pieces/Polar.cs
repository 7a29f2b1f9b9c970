using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>Ice, snow, and the buildings of a polar station.</summary>
static class Polar
{
    public static readonly uint Ice = Colour.Hex(0x9fd0e8), Snow = Colour.Hex(0xf2f7fc);
    static readonly uint deepIce = Colour.Hex(0x5fa6cf), frosted = Colour.Hex(0x6fa08f);

    /// <summary>A snow-covered block of ice, high enough to fight from.</summary>
    public static void IceBlock(this ArenaBuilder a, Vector3 middle, float width, float depth, float height, int variant)
    {
        using var _ = a.At(middle);
        var m = a.Mesh;
        using (a.AsDrawn())
        {
            m.Of(Surface.Plaster, .8f).Box(new(0, height / 2 - .2f, 0), new(width - .4f, height - .4f, depth - .4f), Ice, .5f);
            m.Of(Surface.Plaster, .2f).Box(new(0, height - .2f, 0), new(width + .2f, .42f, depth + .2f), Snow, .2f);
        }
        for (int side = 0; side < 4; side++)
        {
            float length = side % 2 == 0 ? width : depth, distance = side % 2 == 0 ? depth / 2 : width / 2;
            using var turned = m.Place(Vector3.Zero, side * 90);
            for (float x = 1 - length / 2; x < length / 2 - .6f; x += a.Between(1.3f, 2.4f))
            {
                using var solid = a.AsDrawn();
                float high = height * a.Between(.35f, .86f);
                m.Of(Surface.Plaster, .9f)
                    .Box(new(x, high / 2, distance - .3f), new(a.Between(.9f, 1.8f), high, .8f), a.Chance() > .5f ? deepIce : Ice, .2f,
                        yaw: a.Between(-14, 14), taper: .6f);
            }
            for (float x = .6f - length / 2; x < length / 2; x += .8f) // icicles
                if (a.Chance() > .4f)
                    m.Of(Surface.Plaster, .9f).Lathe(new(x, height - .4f, distance + .08f), [(.1f, 0), (0, -a.Between(.4f, 1.1f))], 5, Ice);
        }
        a.Drift(new(width * .5f + .4f, 0, depth * .2f), 2.2f, variant);
        a.Drift(new(-width * .2f, 0, -depth * .5f - .4f), 1.8f, variant + 1);
    }

    /// <summary>A snowdrift without a collider.</summary>
    public static void Drift(this ArenaBuilder a, Vector3 middle, float size, int variant) =>
        a.Mesh.Of(Surface.Plaster, .1f)
        .Blob(middle - new Vector3(0, size * .12f, 0), new(size * 1.2f, size * .3f, size * .8f), Snow, variant, .1f, .8f, .04f);

    /// <summary>Ice spikes that block the view.</summary>
    public static void Spires(this ArenaBuilder a, Vector3 foot, float height, int variant)
    {
        var m = a.Mesh.Of(Surface.Plaster, .9f, .03f);
        for (int i = 0; i < 6; i++)
        {
            using var solid = a.AsDrawn();
            using var _ = m.Place(foot, i * 61 + variant * 23);
            float high = height * (i == 0 ? 1 : a.Between(.4f, .8f)), thick = high * .16f;
            float lean = i == 0 ? .04f : a.Between(.2f, .44f), distance = i == 0 ? 0 : .9f;
            using var leaning = m.Place(Matrix4x4.CreateRotationX(lean) * Matrix4x4.CreateTranslation(0, -.3f, distance));
            (float, float)[] splinter = [(thick, 0), (thick * 1.15f, high * .5f), (thick * .8f, high * .8f), (0, high)];
            m.Lathe(default, splinter, 6, i % 2 == 0 ? Ice : deepIce, i * 20, true);
        }
        a.Drift(foot + new Vector3(.6f, 0, .8f), 2.4f, variant);
    }

    /// <summary>A snow-covered fir.</summary>
    public static void SnowFir(this ArenaBuilder a, Vector3 foot, float size, int variant)
    {
        var m = a.Mesh;
        m.Of(Surface.Planks).Thin().Lathe(foot, [(.34f * size, 0), (.24f * size, 1.6f * size)], 6, Palette.DarkWood);
        for (int i = 0; i < 4; i++)
        {
            float r = (2 - i * .42f) * size, y = (1.2f + i * 1.35f) * size;
            m.Of(Surface.Plaster, .05f).Thin().Soft()
                .Lathe(foot + new Vector3(0, y, 0), [(r, 0), (r * .34f, 1.9f * size), (0, 2 * size)], 7, frosted, variant * 30 + i * 25,
                    true);
            m.Of(Surface.Plaster, .1f).Thin().Soft()
                .Lathe(foot + new Vector3(0, y + .3f * size, 0), [(r * .94f, 0), (r * .36f, 1.66f * size), (0, 1.84f * size)], 7, Snow,
                    variant * 30 + i * 25, true);
        }
        a.Solid(foot + new Vector3(0, 2 * size, 0), new(.8f * size, 4 * size, .8f * size));
    }

    /// <summary>A station hut with lit windows and a flat roof to fight on.</summary>
    public static void Hut(this ArenaBuilder a, float width, float depth, float height, uint colour, int variant)
    {
        var m = a.Mesh;
        m.Of(Surface.Metal, .3f).Box(new(0, height / 2 + .1f, 0), new(width - .2f, height - .4f, depth - .2f), colour, .2f);
        m.Of(Surface.Plaster, .2f).Box(new(0, height - .2f, 0), new(width + .3f, .42f, depth + .3f), Snow, .2f);
        a.Solid(new(0, height / 2, 0), new(width, height, depth));
        m.Of(Surface.Metal, .3f).Box(new(0, .3f, 0), new(width, .6f, depth), Palette.Navy, .08f);
        for (int side = 0; side < 4; side++)
        {
            float length = side % 2 == 0 ? width : depth, distance = side % 2 == 0 ? depth / 2 : width / 2;
            using var turned = a.At(0, 0, side * 90);
            using var wall = a.At(0, distance);
            int parts = Math.Max(2, (int)(length / 3));
            for (int i = 0; i < parts; i++)
            {
                float x = CentreOf(i, parts, length - .6f);
                if ((i + side + variant) % 3 == 0)
                {
                    m.Of(Surface.Metal, .4f).Box(new(x, 1.7f, 0), new(1.8f, 3.2f, .2f), Palette.Navy, .1f);
                    m.Of(Surface.Plaster, .3f).Box(new(x, 2.5f, .1f), new(.8f, .8f, .1f), Palette.LampLight, .1f);
                }
                else
                {
                    m.Of(Surface.Metal, .4f).Box(new(x, 2.3f, 0), new(1.7f, 1.5f, .2f), Palette.Cream, .16f);
                    a.Pane(new(x, 2.3f, .12f), 1.3f, 1.1f, Palette.LampLight, .34f);
                }
            }
            m.Of(Surface.Plaster, .3f).Box(new(0, .95f, 0), new(length - .4f, .3f, .1f), Palette.Cream, 0);
            a.Drift(new(length * .3f, 0, .6f), 1.7f, variant + side);
        }
    }

    /// <summary>A ship trapped in the ice, along x and symmetrical. Players fight on its deck.</summary>
    public static void Ship(this ArenaBuilder a, float length, float beam, float deck)
    {
        var m = a.Mesh;
        float hull = length - beam;                               // without the two bows
        m.Of(Surface.Metal, .4f).Box(new(0, deck / 2, 0), new(hull, deck, beam), Palette.DeepTeal, .06f);
        m.Of(Surface.Metal, .4f).Box(new(0, .9f, 0), new(hull + .04f, 1.8f, beam + .06f), Palette.Rust, .06f);
        m.Of(Surface.Plaster, .3f).Box(new(0, deck - .5f, 0), new(hull + .04f, .4f, beam + .1f), Palette.Cream, .04f);
        m.Of(Surface.Planks, .2f).Box(new(0, deck - .08f, 0), new(hull + .4f, .2f, beam - .3f), Palette.Wood, .02f);
        a.Solid(new(0, deck / 2, 0), new(hull, deck, beam));
        foreach (int side in (ReadOnlySpan<int>)[0, 180])
            using (a.At(0, 0, side))
            {
                const float rail = .6f;
                float from = hull / 2, tip = from + beam / 2;
                foreach (int edge in Sides)
                {
                    foreach (var (y, high, colour) in (ReadOnlySpan<(float, float, uint)>)[(0, 1.8f, Palette.Rust),
                        (1.8f, deck + rail - 1.8f, Palette.DeepTeal)])
                        m.Of(Surface.Metal, .4f)
                            .Sheet(colour, new(from, y, edge * beam / 2), new(tip - (deck - y) * .2f, y, 0),
                                new(tip - (deck - y - high) * .2f, y + high, 0), new(from, y + high, edge * beam / 2));
                    Vector3 aft = new(from, deck, edge * beam / 2), fore = new(tip, deck, 0), up = new(0, rail, 0);
                    var inner = new Vector3(-.2f, 0, 0);
                    a.Solid(aft, fore, aft + up, fore + up, aft + inner, fore + inner, aft + up + inner, fore + up + inner);
                }
                m.Of(Surface.Planks, .2f).Sheet(Palette.Wood, new(from, deck, -beam / 2), new(from, deck, beam / 2), new(tip, deck, 0));
                a.Solid(new(from, 0, -beam / 2), new(from, 0, beam / 2), new(tip - deck * .2f, 0, 0), new(from, deck, -beam / 2),
                    new(from, deck, beam / 2), new(tip, deck, 0));
            }
    }

    /// <summary>An ice cliff at the edge of the arena, seen from +z.</summary>
    public static void IceCliff(this ArenaBuilder a, float x, float width, int variant)
    {
        using var _ = a.At(x, 0);
        var m = a.Mesh;
        int parts = Math.Max(2, (int)(width / 2.6f));
        for (int i = 0; i < parts; i++)
        {
            float at = CentreOf(i, parts, width), high = 7.5f + (i * 5 + variant * 3) % 7 * .7f;
            m.Of(Surface.Plaster, .8f)
                .Box(new(at, high / 2, -1.9f), new(width / parts + .7f, high, 3.6f), (i + variant) % 3 == 0 ? deepIce : Ice, .5f,
                    yaw: a.Between(-12, 12), taper: .9f);
            m.Of(Surface.Plaster, .15f)
                .Box(new(at, high + .1f, -2), new(width / parts + .6f, .8f, 3.6f), Snow, .34f, yaw: a.Between(-8, 8));
        }
        a.Drift(new(width * .2f, 0, .2f), 2.6f, variant);
        a.Drift(new(-width * .3f, 0, .1f), 2, variant + 1);
    }

    /// <summary>Firs behind a plank fence.</summary>
    public static void FirFence(this ArenaBuilder a, float x, float width, int variant)
    {
        using var _ = a.At(x, 0);
        var m = a.Mesh.Of(Surface.Planks, .05f);
        int boards = (int)(width / .9f);
        for (int i = 0; i < boards; i++)
            m.Box(new(CentreOf(i, boards, width), 2.2f, -.5f), new(.8f, 4.4f + (i * 7 + variant) % 4 * .2f, .24f), i % 3 == 0
                ? Palette.Wood : Palette.DarkWood, .05f);
        foreach (float y in (ReadOnlySpan<float>)[1, 3.4f]) m.Box(new(0, y, -.3f), new(width, .3f, .2f), Palette.DarkWood, .04f);
        m.Of(Surface.Plaster, .1f).Box(new(0, 4.6f, -.5f), new(width, .36f, .6f), Snow, .16f);
        for (int i = 0; i < 3; i++) a.SnowFir(new((i - 1) * width * .32f, 0, -4.6f - i % 2 * 3), 1.7f + i % 2 * .5f, variant + i);
        a.Drift(new(width * .2f, 0, .1f), 2.2f, variant);
    }
}
