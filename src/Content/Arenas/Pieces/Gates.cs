using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>The gate in the northern edge.</summary>
static class Gates
{
    /// <summary>Widths of the passage and of each pier beside it.</summary>
    public const float Width = 11, Pier = 2.6f;

    /// <summary>Two piers and an arch. The match adds the doors.</summary>
    public static void House(ArenaBuilder a, float edge, uint stone, uint light)
    {
        using var _ = a.At(0, edge);
        var m = a.Mesh;
        foreach (int side in Sides)
        {
            float x = side * (Width / 2 + Pier / 2);
            m.Of(Surface.Masonry);
            a.Block(new(x, 5.5f, .6f), new(Pier, 11, 4), stone, .16f);
            m.Of(Surface.Plaster, .2f).Box(new(x, .6f, .5f), new(Pier + .5f, 1.2f, 4.4f), Palette.Stone, .1f);
            m.Of(Surface.Plaster, .1f, .85f).Box(new(x, 4.6f, -1.46f), new(.4f, 2.4f, .12f), light, .04f);
            m.Of(Surface.Plaster, .3f)
                .Lathe(new(x, 11.4f, .6f), [(1.3f, 0), (1.2f, .5f), (.8f, 1), (.2f, 1.3f), (0, 2.4f)], 8, Palette.Amber, 22.5f, true);
            a.Solid(new(x, 20, .6f), new(Pier, 40, 4));
        }
        m.Of(Surface.Masonry).Arch(new(0, 7.7f, .6f), Width / 2, 1.5f, 3, 3.2f, stone);
        m.Of(Surface.Plaster, .3f).Box(new(0, 11, .6f), new(Width + Pier * 2 + .8f, .8f, 4.8f), Palette.Teal, .14f);
        m.Of(Surface.Plaster, .1f, .8f).Box(new(0, 9.9f, -1.04f), new(5, .3f, .1f), Palette.LampLight, .04f);
        a.Solid(new(0, 24, .6f), new(Width, 32, 3));
        a.Solid(new(0, 20, 4), new(Width + 4, 40, 2));            // stops players behind the open gate
        m.Of(Surface.Slabs, .2f).Box(new(0, -.45f, 3), new(Width, 1, 6), Palette.Paving, .02f);
    }

    /// <summary>One of the two doors: iron bars and boards, with the same light as the piers.</summary>
    public static Mesh Leaf()
    {
        const float height = 7.7f, width = Width / 2;
        var m = new MeshBuilder(11, MeshBuilder.SceneryDetail);
        m.Of(Surface.Planks, .2f).Box(new(0, height / 2, 0), new(width - .1f, height, .3f), Palette.DeepTeal, .05f);
        m.Of(Surface.Metal, .5f);
        foreach (float y in (ReadOnlySpan<float>)[.5f, height / 2, height - .5f])
            m.Box(new(0, y, 0), new(width - .06f, .5f, .46f), Palette.Iron, .08f);
        for (int i = -1; i <= 1; i++) m.Box(new(i * width * .36f, height / 2, 0), new(.3f, height - .2f, .42f), Palette.Iron, .06f);
        m.Of(Surface.Plaster, .1f, .85f).Box(new(0, height / 2, -.26f), new(width * .6f, .14f, .06f), Palette.Cyan, .02f);
        return m.Build();
    }
}
