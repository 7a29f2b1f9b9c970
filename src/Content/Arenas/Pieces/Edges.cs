using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>Boundaries of an arena, seen from +z with their front at z = 0: garden walls, arcades and corner towers.</summary>
static class Edges
{
    public const float Height = 7.6f;

    /// <summary>An invisible wall higher than players can get, a little in front of the edge because of sills and doors.</summary>
    public static void Border(this ArenaBuilder a, float length) =>
        a.Solid(new(0, 20, -1), new(length + 4.8f, 40, 2.4f));    // longer than the edge, to close the corners

    /// <summary>A wall section between two buttresses, with plants and a decoration.</summary>
    public static void GardenWall(this ArenaBuilder a, float x, float width, int variant)
    {
        using var _ = a.At(x, 0);
        var m = a.Mesh;
        m.Of(Surface.Masonry).Box(new(0, Height / 2, -1.2f), new(width, Height, 2), Palette.Plaster, .06f);
        m.Of(Surface.Plaster, .2f).Box(new(0, .5f, -.9f), new(width, 1, 2), Palette.Stone, .1f);
        m.Box(new(0, Height + .1f, -1.1f), new(width, .5f, 2.6f), Palette.Teal, .12f);
        m.Box(new(0, Height - .36f, -1), new(width, .3f, 2.2f), Palette.Cream, .08f);
        foreach (int side in Sides)
        {
            m.Box(new(side * (width / 2 - .1f), 3.9f, -.5f), new(1.5f, 7.8f, 1.1f), Palette.Cream, .16f, taper: .94f);
            m.Box(new(side * (width / 2 - .1f), Height + .6f, -1), new(1.8f, .7f, 2.5f), Palette.Cream, .16f);
        }
        float inside = width - 2.6f;
        switch (variant % 4)
        {
            case 0: a.Banner(new(0, 4.4f, 0), variant % 8 == 0 ? Palette.Amber : Palette.Teal); break;
            case 1: a.Trellis(inside, variant); break;
            case 2:
                a.Niche(new(0, .4f, -.16f), 3, 4.4f);
                a.Pot(new(0, .4f, .1f), 1.3f, Palette.Tile, true);
                break;
            default:
                m.Of(Surface.Plaster, .1f).Box(new(0, 4, -.14f), new(inside - .4f, 3.4f, .16f), Palette.Ochre, .06f);
                for (int i = 0; i < 3; i++)
                    m.Box(new((i - 1) * 1.5f, 4, -.04f), new(.8f, .8f, .1f), i == 1 ? Palette.Teal : Palette.Cream, .03f, roll: 45);
                break;
        }
        a.Hanging(new(-inside / 2, Height + .2f, .2f), inside, variant);
    }

    /// <summary>A trellis with climbing plants.</summary>
    static void Trellis(this ArenaBuilder a, float width, int variant)
    {
        var m = a.Mesh.Of(Surface.Planks, .05f);
        for (float x = -width / 2 + .4f; x <= width / 2 - .3f; x += 1.2f)
            m.Box(new(x, 3.2f, -.1f), new(.12f, 5, .12f), Palette.DarkWood, 0);
        for (float y = 1.4f; y < 6; y += 1.5f) m.Box(new(0, y, -.1f), new(width - .4f, .12f, .14f), Palette.DarkWood, 0);
        a.Ivy(new(0, .4f, 0), width - .6f, 5.6f, variant, 6);
    }

    /// <summary>A row of blind arches on columns, below a balustrade.</summary>
    public static void Arcade(this ArenaBuilder a, float x, float width, int variant)
    {
        const float springing = 3.8f, top = 6.9f;
        using var _ = a.At(x, 0);
        var m = a.Mesh;
        int arches = Math.Max(1, (int)MathF.Round(width / 5));
        float each = width / arches, half = each / 2 - .45f;
        m.Of(Surface.Masonry).Box(new(0, top / 2, -2), new(width, top, 1), Palette.Ochre, .04f);
        m.Of(Surface.Plaster, .2f).Box(new(0, .2f, -.8f), new(width, .4f, 1.8f), Palette.Paving, .08f);
        for (int i = 0; i < arches; i++)
        {
            float at = CentreOf(i, arches, width);
            m.Of(Surface.Plaster, .1f).Arch(new(at, springing, -.75f), half, half * .95f, top - springing, 1.4f, Palette.Plaster);
            m.Of(Surface.Plaster, .05f)
                .Box(new(at, 2, -1.46f), new(half * 1.3f, 3.4f, .1f), i % 2 == variant % 2 ? Palette.Teal : Palette.Pane, .02f);
            if ((i + variant) % 3 == 0) a.Pot(new(at, .4f, -.7f), 1.5f, Palette.Tile, true);
        }
        for (int i = 0; i <= arches; i++)
        {
            float at = EdgeOf(i, arches, width);
            m.Of(Surface.Plaster, .2f).Box(new(at, springing / 2 + top / 2, -.75f), new(.9f, top - springing, 1.4f), Palette.Plaster, 0);
            m.Lathe(new(at, .4f, -.7f), [(.56f, 0), (.56f, .3f), (.4f, .44f), (.36f, 2.9f), (.5f, 3.1f), (.62f, 3.4f)], 8, Palette.Cream);
        }
        m.Of(Surface.Plaster, .2f).Box(new(0, top + .2f, -.9f), new(width, .5f, 2), Palette.Cream, .1f);
        m.Box(new(0, top + 1.7f, -.5f), new(width, .3f, .7f), Palette.Cream, .08f);
        int posts = (int)(width / 1.2f);
        for (int i = 0; i <= posts; i++)
            m.Box(new(EdgeOf(i, posts, width - .5f), top + 1, -.5f), new(i % 5 == 0 ? .6f : .28f, 1.3f, .36f), Palette.Cream, .05f);
        a.Hanging(new(-width * .4f, top + 1.6f, 0), width * .45f, variant, .9f);
    }

    /// <summary>A round corner tower with a dome.</summary>
    public static void Tower(this ArenaBuilder a, float radius, float height, uint dome)
    {
        var m = a.Mesh;
        float r = radius, y = height + .7f;
        using (a.AsDrawn())
        {
            m.Of(Surface.Masonry).Lathe(default, [(r, 0), (r * .93f, height)], 8, Palette.Plaster, 22.5f, true);
            m.Of(Surface.Plaster, .2f).Lathe(default, [(r * 1.08f, 0), (r * 1.05f, 1.2f), (r * .98f, 1.3f)], 8, Palette.Stone, 22.5f, true);
        }
        m.Lathe(default, [(r * .97f, height * .55f), (r * 1.02f, height * .56f), (r * 1.02f, height * .6f), (r * .96f, height * .61f)], 8,
            Palette.Cream, 22.5f, true);
        m.Lathe(default, [(r * .93f, height - .4f), (r * 1.1f, height), (r * 1.1f, height + .6f), (r * .95f, height + .8f)], 8,
            Palette.Cream, 22.5f, true);
        using (a.AsDrawn())
            m.Of(Surface.Plaster, .45f).Lathe(default,
                [(r * 1.02f, y), (r * .95f, y + r * .33f), (r * .68f, y + r * .7f), (r * .3f, y + r * .95f), (.24f, y + r),
                    (.2f, y + r + 1.2f), (0, y + r + 1.8f)],
                8, dome, 22.5f, true);
        for (int k = 0; k < 8; k++)
        {
            using var _ = m.Place(default, k * 45);
            m.Of(Surface.Plaster, .1f, .6f).Box(new(0, height * .78f, r * .89f), new(.8f, 1.9f, .16f), Palette.LampLight, .04f);
            m.Of(Surface.Plaster, .2f).Box(new(0, height * .78f + 1.1f, r * .92f), new(1.3f, .3f, .3f), dome, .05f);
        }
    }
}
