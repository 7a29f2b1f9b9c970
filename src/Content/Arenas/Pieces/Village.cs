using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>A clay village: soft edges, flat roofs to fight on, beams sticking out of the walls.</summary>
static class Village
{
    static readonly uint[] doors = [Palette.Teal, Palette.DeepTeal, Palette.Wood, Palette.Amber];

    /// <summary>A house with an accessible roof. Its parapet has gaps in the front and the back.</summary>
    public static void ClayHouse(this ArenaBuilder a, float width, float depth, float height, int variant)
    {
        var m = a.Mesh;
        m.Of(Surface.Plaster, .03f).Box(new(0, height / 2 - .05f, 0), new(width, height - .1f, depth), a.Stone.Wall, .3f);
        m.Box(new(0, .3f, 0), new(width + .3f, .6f, depth + .3f), a.Stone.Foot, .2f);
        m.Box(new(0, height - .1f, 0), new(width - .6f, .24f, depth - .6f), a.Stone.Paving, .02f);
        a.Solid(new(0, height / 2, 0), new(width, height, depth));
        for (int side = 0; side < 4; side++)
        {
            float length = side % 2 == 0 ? width : depth, distance = side % 2 == 0 ? depth / 2 : width / 2;
            using var turned = a.At(0, 0, side * 90);
            a.Rim(length, height, distance, side % 2 == 0 ? 3.4f : 0);
            using var wall = a.At(0, distance);
            a.ClayFront(length, height, variant + side);
        }
    }

    static void Rim(this ArenaBuilder a, float length, float height, float distance, float gap)
    {
        foreach (int side in Sides)
        {
            float part = (length - gap) / 2, x = side * (gap + part) / 2;
            a.Mesh.Of(Surface.Plaster, .03f).Box(new(x, height + .55f, distance - .3f), new(part, 1.3f, .7f), a.Stone.Wall, .24f);
            a.Solid(new(x, height + .55f, distance - .3f), new(part, 1.2f, .6f));
        }
    }

    /// <summary>Doors, small windows, beams and a carpet on a clay wall that faces z.</summary>
    static void ClayFront(this ArenaBuilder a, float length, float height, int variant)
    {
        const float openingTop = 3.7f;
        var m = a.Mesh;
        float off = (variant % 2 * 2 - 1) * length * .2f, beams = height - .75f;
        bool hasRug = variant % 3 == 1, hasWindow = length > 8 && !hasRug;
        for (float x = .9f - length / 2; x < length / 2 - .6f; x += 1.5f)
        {
            bool inFront = MathF.Abs(x + off) < 1.5f || (hasRug || hasWindow) && MathF.Abs(x - off) < 1.3f;
            if (beams > openingTop || !inFront)
                m.Of(Surface.Planks, .05f).Thin().Box(new(x, beams, .2f), new(.26f, .26f, .9f), Palette.DarkWood, .05f);
        }
        a.Niche(new(-off, .1f, .06f), 2, 3, doors[variant % doors.Length]);
        if (hasWindow)
        {
            m.Of(Surface.Plaster, .1f, a.WindowGlow)
                .Box(new(off, 2.5f, .02f), new(1.1f, 1.1f, .14f), a.WindowGlow > 0 ? Palette.LampLight : Palette.Pane, 0);
            m.Of(Surface.Planks, .1f);
            for (int i = -1; i <= 1; i++) m.Box(new(off + i * .36f, 2.5f, .12f), new(.09f, 1.2f, .08f), Palette.DarkWood, 0);
            m.Box(new(off, 3.2f, .12f), new(1.6f, .24f, .3f), Palette.DarkWood, .04f);
        }
        if (hasRug) a.WallRug(new(off, 2.1f, .12f), variant % 2 == 0 ? Palette.Coral : Palette.Teal);
    }

    /// <summary>A carpet hanging on a wall that faces z.</summary>
    public static void WallRug(this ArenaBuilder a, Vector3 middle, uint colour)
    {
        var m = a.Mesh.Of(Surface.Plaster, 0).Soft();
        m.Box(middle, new(2.2f, 3, .08f), colour, .02f);
        m.Box(middle + new Vector3(0, 0, .04f), new(1.7f, 2.4f, .06f), Palette.Cream, .01f);
        m.Box(middle + new Vector3(0, 0, .06f), new(1.4f, 2.1f, .06f), colour, .01f);
        for (int i = -1; i <= 1; i++)
            m.Box(middle + new Vector3(0, i * .62f, .1f), new(.4f, .4f, .06f), i == 0 ? Palette.Lemon : Palette.Cream, 0, roll: 45);
    }

    /// <summary>A house of one or two floors at the edge of the village, seen from +z.</summary>
    public static void ClayRow(this ArenaBuilder a, float x, float width, int variant)
    {
        using var _ = a.At(x, 0);
        var m = a.Mesh.Of(Surface.Plaster, .03f);
        float low = 4.6f + variant % 3 * .6f;
        m.Box(new(0, low / 2, -3), new(width - .2f, low, 6), a.Stone.Wall, .3f, jitter: .09f);
        a.ClayFront(width, low, variant);
        for (int i = -1; i <= 1; i += 2)
            m.Of(Surface.Plaster, .03f).Box(new(i * width * .3f, low + .5f, -.4f), new(width * .36f, 1.1f, .7f), a.Stone.Wall, .22f);
        if (variant % 3 == 2) a.Pot(new(0, low, -1), 1.2f, Palette.Tile, true);
        m.Of(Surface.Plaster, .03f).Box(new(variant % 2 - .5f, low + 2, -5), new(width * .7f, 4.2f, 5), a.Stone.Wall, .3f, jitter: .09f);
        using (a.At(variant % 2 - .5f, -2.5f, 0, low)) a.ClayFront(width * .7f, 4, variant + 1);
        if (variant % 4 == 3)
            m.Of(Surface.Plaster, .2f)
                .Lathe(new(0, low + 4, -5), [(2.4f, 0), (2.3f, .9f), (1.7f, 1.7f), (.7f, 2.3f), (.12f, 2.5f), (0, 3.6f)], 10, Palette.Teal);
    }

    /// <summary>A clay wall with an orchard behind it.</summary>
    public static void ClayWall(this ArenaBuilder a, float x, float width, int variant)
    {
        using var _ = a.At(x, 0);
        var m = a.Mesh;
        int parts = Math.Max(2, (int)(width / 3));
        for (int i = 0; i < parts; i++)
            m.Of(Surface.Plaster, .03f)
                .Box(new(CentreOf(i, parts, width), 2.4f, -.8f), new(width / parts + .1f, 4.8f + (i * 7 + variant) % 3 * .35f, 1.5f),
                    a.Stone.Wall, .3f, jitter: .07f);
        m.Box(new(0, .4f, -.6f), new(width, .8f, 1.6f), a.Stone.Foot, .2f);
        if (variant % 2 == 0) a.WallRug(new(0, 2.5f, .02f), variant % 4 == 0 ? Palette.Teal : Palette.Amber);
        a.Tree(new(-width * .2f, 0, -5), 1.3f, variant);
        a.Cypress(new(width * .26f, 0, -4.6f), 1.3f, variant + 1);
    }

    /// <summary>A rock too high to see over.</summary>
    public static void Boulder(this ArenaBuilder a, Vector3 foot, float size, int variant)
    {
        using var solid = a.AsDrawn();
        a.Mesh.Of(Surface.Plaster, .02f)
            .Blob(foot + new Vector3(0, size * .8f, 0), new(size, size * 1.2f, size * .9f), a.Stone.Foot, variant, .2f, .1f, .2f);
        a.Mesh.Blob(foot + new Vector3(size * .9f, size * .2f, size * .5f), new(size * .5f, size * .5f, size * .5f), a.Stone.Foot,
            variant + 1, .25f, .1f, .2f);
    }

    /// <summary>A well with a wooden roof.</summary>
    public static void Well(this ArenaBuilder a)
    {
        var m = a.Mesh;
        using (a.AsDrawn())
            m.Of(Surface.Masonry)
                .Lathe(default, [(1.9f, 0), (1.8f, 1.5f), (1.9f, 1.6f), (1.9f, 1.8f), (1.3f, 1.8f), (1.3f, .6f)], 10, a.Stone.Foot);
        m.Of(Surface.Plaster, .9f).Lathe(default, [(1.35f, .9f), (0, .9f)], 10, Palette.Water);
        foreach (int x in Sides)
            m.Of(Surface.Planks).Thin().Box(new(x * 1.9f, 2.85f, 0), new(.3f, 5.7f, .3f), Palette.DarkWood, .05f);
        m.Box(new(0, 4, 0), new(3.8f, .24f, .24f), Palette.Wood, .05f);
        foreach (int z in Sides)
            m.Box(new(0, 5.3f, z * .9f), new(4.8f, .16f, 2.2f), Palette.Wood, .04f, pitch: z * 28);
        m.Box(new(0, 3, 0), new(.06f, 2, .06f), Palette.Ochre, 0);
        m.Lathe(new(0, 1.7f, 0), [(.24f, 0), (.34f, .5f), (.3f, .5f)], 8, Palette.DarkWood);
        foreach (int x in Sides) a.Solid(new(x * 1.9f, 2.6f, 0), new(.4f, 5.2f, .4f));
    }
}
