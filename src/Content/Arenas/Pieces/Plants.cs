using System.Numerics;
using Engine.Drawing;

namespace Content.Arenas.Pieces;

/// <summary>Trees, hedges and flowers. Trunks are solid, leaves are not.</summary>
static class Plants
{
    public static void Tree(this ArenaBuilder a, Vector3 foot, float size, int shape)
    {
        var m = a.Mesh;
        m.Of(Surface.Planks).Lathe(foot, [(.34f * size, 0), (.22f * size, size), (.18f * size, 3 * size)], 7, Palette.DarkWood);
        m.Of(Surface.Plaster, .05f);
        for (int i = 0; i < 5; i++)
        {
            float turn = i * 2.4f + shape;
            var crown = foot + new Vector3(MathF.Cos(turn), 3.4f + i * .44f, MathF.Sin(turn)) * size;
            m.Blob(crown, new Vector3(1.5f, 1.2f, 1.5f) * size * (1.05f - i * .09f), i % 2 == 0 ? Palette.Leaf : Palette.LightLeaf, shape * 7 + i);
        }
        a.Solid(foot + new Vector3(0, 2 * size, 0), new(.6f * size, 4 * size, .6f * size));
    }

    public static void Cypress(this ArenaBuilder a, Vector3 foot, float size, int shape)
    {
        a.Mesh.Of(Surface.Plaster, .05f);
        for (int i = 0; i < 4; i++)
            a.Mesh.Blob(foot + new Vector3(0, 1.4f + i * 1.7f, 0) * size, new Vector3(1.24f - i * .24f, 1.7f, 1.24f - i * .24f) * size,
                Palette.Pine, shape + i, .1f);
    }

    /// <summary>A raised bed with bushes and flowers, chest-high cover with its leaves.</summary>
    public static void Planter(this ArenaBuilder a, float length, float depth, int shape, bool tree = false)
    {
        var m = a.Mesh;
        m.Of(Surface.Plaster).Box(new(0, .7f, 0), new(length, 1.4f, depth), Palette.Cream, .12f);
        m.Of(Surface.Plaster, .2f).Box(new(0, 1.36f, 0), new(length + .2f, .2f, depth + .2f), Palette.Teal, .06f);
        m.Of(Surface.Plaster, 0).Box(new(0, 1.4f, 0), new(length - .4f, .22f, depth - .4f), Palette.Soil, .02f);
        a.Solid(new(0, .73f, 0), new(length + .2f, 1.46f, depth + .2f));
        int bushes = (int)(length / 1.1f);
        for (int i = 0; i < bushes; i++)
        {
            float x = ((i + .5f) / bushes - .5f) * (length - .8f);
            m.Blob(new(x, 1.84f, 0), new(.68f + a.Chance() * .2f, .6f + a.Chance() * .24f, .68f),
                a.Chance() > .5f ? Palette.Leaf : Palette.LightLeaf, shape * 31 + i);
            if (a.Chance() < .55f) continue;
            for (int flower = 0; flower < 4; flower++)
                m.Blob(new(x + a.Between(-.5f, .5f), 2.3f + a.Chance() * .2f, a.Between(-.4f, .4f)), new(.11f),
                    shape % 2 == 0 ? Palette.Coral : Palette.Amber, flower, .05f);
        }
        if (tree) a.Tree(new(0, 1.2f, 0), 1.1f, shape);
    }

    /// <summary>Leaves that hang over an edge along x.</summary>
    public static void Hanging(this ArenaBuilder a, Vector3 from, float length, int shape)
    {
        a.Mesh.Of(Surface.Plaster, .05f);
        for (float x = 0; x < length; x += 1.9f)
            if (a.Chance() > .35f)
                a.Mesh.Blob(from + new Vector3(x, -a.Chance() * .9f, a.Chance() * .4f), new(1.1f + a.Chance() * .5f, .66f + a.Chance() * .4f, .8f),
                    a.Chance() > .5f ? Palette.Leaf : Palette.LightLeaf, shape * 50 + (int)(x * 3));
    }
}
