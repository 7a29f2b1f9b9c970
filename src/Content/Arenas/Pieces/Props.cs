using System.Numerics;
using Engine.Drawing;

namespace Content.Arenas.Pieces;

/// <summary>Things that stand about and give cover.</summary>
static class Props
{
    public static void Crate(this ArenaBuilder a, Vector3 foot, float size, float yaw)
    {
        using var _ = a.At(foot, yaw);
        var m = a.Mesh.Of(Surface.Planks);
        var middle = new Vector3(0, size / 2, 0);
        m.Box(middle, new(size * .94f), Palette.Wood, .04f);
        for (int side = 0; side < 4; side++)
        {
            using var turned = m.Place(Vector3.Zero, side * 90);
            foreach (int y in (ReadOnlySpan<int>)[-1, 1])
                m.Box(middle + new Vector3(0, y * size * .44f, size * .46f), new(size, size * .13f, size * .08f), Palette.DarkWood, .04f);
            m.Box(middle + new Vector3(size * .46f, 0, size * .46f), new(size * .12f, size, size * .12f), Palette.DarkWood, .04f);
        }
        a.Solid(middle, new(size));
    }

    /// <summary>A metal case with corner guards and a strip of light.</summary>
    public static void Case(this ArenaBuilder a, Vector3 foot, Vector3 size, uint colour, float yaw)
    {
        using var _ = a.At(foot, yaw);
        var middle = new Vector3(0, size.Y / 2, 0);
        var m = a.Mesh.Of(Surface.Metal, .5f);
        m.Box(middle, size * .96f, colour, .12f);
        m.Box(middle, size with { Y = size.Y * .14f }, Colour.Shade(colour, .62f), .06f);
        m.Of(Surface.Plaster, .4f);
        foreach (int x in (ReadOnlySpan<int>)[-1, 1])
            foreach (int z in (ReadOnlySpan<int>)[-1, 1])
                m.Box(middle + new Vector3(x * size.X * .44f, 0, z * size.Z * .44f), new(size.X * .14f, size.Y * 1.02f, size.Z * .14f), Palette.Iron, .06f);
        m.Of(Surface.Plaster, .2f, .8f);
        foreach (int z in (ReadOnlySpan<int>)[-1, 1])
            m.Box(middle + new Vector3(0, size.Y * .2f, z * size.Z * .49f), new(size.X * .3f, .1f, .08f), Palette.Cyan, .02f);
        a.Solid(middle, size);
    }

    public static void Barrel(this ArenaBuilder a, Vector3 foot, uint colour)
    {
        a.Mesh.Of(Surface.Plaster, .45f).Lathe(foot,
            [(0, 0), (.58f, 0), (.64f, .08f), (.64f, .6f), (.69f, .64f), (.69f, .72f), (.64f, .76f), (.64f, 1.28f), (.69f, 1.32f), (.69f, 1.4f),
             (.64f, 1.44f), (.64f, 1.92f), (.56f, 2), (0, 2)], 14, colour);
        a.Solid(foot + new Vector3(0, 1, 0), new(1.2f, 2, 1.2f));
    }

    /// <summary>A chest-high wall with a coloured cap and two posts, along x.</summary>
    public static void Cover(this ArenaBuilder a, float length, uint? cap = null)
    {
        var m = a.Mesh;
        m.Of(Surface.Masonry).Box(new(0, 1, 0), new(length, 2, 1), Palette.Plaster, .1f);
        m.Of(Surface.Plaster, .25f).Box(new(0, 2.08f, 0), new(length + .28f, .28f, 1.32f), cap ?? Palette.Teal, .08f);
        m.Box(new(0, .18f, 0), new(length + .2f, .36f, 1.2f), Palette.Stone, .06f);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1]) m.Box(new(side * length / 2, 1.24f, 0), new(.84f, 2.48f, 1.44f), Palette.Cream, .12f);
        a.Solid(new(0, 1.12f, 0), new(length + .84f, 2.24f, 1.3f));
    }

    public static void LampPost(this ArenaBuilder a, Vector3 foot)
    {
        var m = a.Mesh;
        m.Of(Surface.Plaster, .4f).Lathe(foot, [(.4f, 0), (.4f, .24f), (.18f, .4f), (.1f, .6f), (.1f, 5.4f), (.2f, 5.48f), (.28f, 5.64f)], 8, Palette.Navy);
        m.Of(Surface.Plaster, .1f, .75f).Lathe(foot + new Vector3(0, 5.64f, 0), [(.26f, 0), (.34f, .32f), (.26f, .68f)], 8, Palette.LampLight);
        m.Of(Surface.Plaster, .4f).Lathe(foot + new Vector3(0, 6.32f, 0), [(.48f, 0), (.2f, .24f), (0, .4f)], 8, Palette.Navy, faceted: true);
        a.Lamp(foot + new Vector3(0, 6, 0), 19, new(9.5f, 5.6f, 2.4f));
        a.Solid(foot + new Vector3(0, 3, 0), new(.5f, 6, .5f));
    }

    /// <summary>A cloth on a wall that faces z.</summary>
    public static void Banner(this ArenaBuilder a, Vector3 middle, uint colour)
    {
        var m = a.Mesh.Of(Surface.Plaster, .05f);
        m.Box(middle, new(2.2f, 4.2f, .1f), colour, .03f);
        m.Box(middle + new Vector3(0, 0, .06f), new(1, 1, .06f), Palette.Cream, .02f, roll: 45);
        m.Box(middle + new Vector3(0, 0, .09f), new(.52f, .52f, .06f), colour, .02f, roll: 45);
        m.Box(middle + new Vector3(0, -1.9f, .06f), new(2.2f, .2f, .06f), Palette.Amber, .02f);
        m.Of(Surface.Plaster, .4f).Box(middle + new Vector3(0, 2.16f, 0), new(2.7f, .16f, .2f), Palette.Navy, .04f);
    }

    public static void Column(this ArenaBuilder a, Vector3 foot, float height, float radius = .5f, bool broken = false)
    {
        var m = a.Mesh.Of(Surface.Plaster, .2f);
        float r = radius;
        m.Lathe(foot, [(r * 1.6f, 0), (r * 1.6f, .36f), (r * 1.1f, .56f), (r, height - .5f)], 12, Palette.Cream);
        if (broken) m.Of(Surface.Masonry).Blob(foot + new Vector3(0, height - .5f, 0), new(r * 1.02f, .3f, r * 1.02f), Palette.Plaster, (int)(foot.X * 7), .3f, 0);
        else m.Lathe(foot + new Vector3(0, height - .5f, 0), [(r, 0), (r * 1.5f, .16f), (r * 1.6f, .5f), (0, .52f)], 12, Palette.Cream);
        m.Of(Surface.Plaster, .1f, .9f).Lathe(foot + new Vector3(0, height * .62f, 0), [(r * 1.03f, 0), (r * 1.08f, .1f), (r * 1.03f, .2f)], 12, Palette.Cyan);
        a.Solid(foot + new Vector3(0, height / 2, 0), new(r * 1.9f, height, r * 1.9f));
    }

    /// <summary>A cloth roof in stripes on four posts; nothing under it is hidden from above but a strip.</summary>
    public static void Awning(this ArenaBuilder a, float width, float depth, float height, uint stripe)
    {
        var m = a.Mesh;
        m.Of(Surface.Plaster, .3f);
        foreach (int x in (ReadOnlySpan<int>)[-1, 1])
            foreach (int z in (ReadOnlySpan<int>)[-1, 1])
            {
                m.Box(new(x * (width / 2 - .2f), height / 2, z * (depth / 2 - .2f)), new(.28f, height, .28f), Palette.Navy, .06f);
                a.Solid(new(x * (width / 2 - .2f), height / 2, z * (depth / 2 - .2f)), new(.3f, height, .3f));
            }
        int stripes = Math.Max(4, (int)(width / 1.7f));
        float each = width / stripes;
        m.Of(Surface.Plaster, .05f);
        for (int i = 0; i < stripes; i++)
        {
            float off = i - (stripes - 1) / 2f;
            m.Box(new(off * each, height + .2f - MathF.Abs(off) * .1f, 0), new(each + .02f, .14f, depth + .6f), i % 2 == 0 ? Palette.Cream : stripe, .03f,
                roll: -off * 2.4f);
        }
    }
}
