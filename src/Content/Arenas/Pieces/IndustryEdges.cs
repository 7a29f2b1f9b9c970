using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>Halls and walls at the edge of an industrial arena, seen from +z.</summary>
static class IndustryEdges
{
    /// <summary>A sheet-metal hall at the edge of the arena.</summary>
    public static void Hall(this ArenaBuilder a, float x, float width, int variant)
    {
        ReadOnlySpan<uint> colours = [Palette.Rust, Palette.Teal, Palette.Steel, Palette.Ochre];
        using var _ = a.At(x, 0);
        float height = 8 + variant % 3 * 2.2f;
        var m = a.Mesh;
        m.Of(Surface.Metal, .2f).Box(new(0, height / 2, -4), new(width, height, 8), colours[variant % 4], .08f);
        m.Of(Surface.Plaster, .2f).Box(new(0, .5f, .05f), new(width, 1, .4f), Palette.Concrete, .08f);
        for (float rib = -width / 2 + .5f; rib < width / 2; rib += 1.3f)
            m.Of(Surface.Metal, .3f).Box(new(rib, height / 2, .06f), new(.2f, height, .2f), colours[variant % 4], 0);
        m.Of(Surface.Metal, .3f).Box(new(0, height + .1f, -3.8f), new(width + .4f, .5f, 8.6f), Palette.Steel, .1f);
        if (variant % 2 == 0)
        {
            m.Of(Surface.Metal, .4f).Box(new(0, 2.6f, .15f), new(5, 5.2f, .3f), Palette.Safety, .06f); // in front of the base
            for (int i = 0; i < 6; i++) m.Box(new(0, .7f + i * .8f, .28f), new(4.8f, .14f, .1f), Palette.Rust, 0);
        }
        for (int i = -1; i <= 1; i++)
            a.Pane(new(i * width * .3f, height - 1.6f, .2f), width * .22f, 1.2f, a.WindowGlow > 0 ? Palette.LampLight : Palette.Pane,
                a.WindowGlow * .6f);
        if (variant % 3 == 1)
        {
            m.Of(Surface.Masonry).Lathe(new(width * .2f, height, -4), [(1.3f, 0), (1, 11), (1.2f, 11.2f), (1.2f, 12)], 10, Palette.Brick);
            m.Of(Surface.Plaster).Lathe(new(width * .2f, height, -4), [(1.16f, 8), (1.12f, 9.2f)], 10, Palette.Cream);
        }
        a.WallLamp(new(width * .36f, 5.6f, .1f));
    }

    /// <summary>A wall of concrete slabs with pipes in front.</summary>
    public static void PlateWall(this ArenaBuilder a, float x, float width, int variant)
    {
        using var _ = a.At(x, 0);
        var m = a.Mesh;
        int plates = Math.Max(2, (int)(width / 3.4f));
        for (int i = 0; i < plates; i++)
            m.Of(Surface.Plaster, .1f)
                .Box(new(CentreOf(i, plates, width), 3.7f, -.8f), new(width / plates - .1f, 7.4f, 1.4f), Palette.Concrete, .1f,
                    jitter: .1f);
        for (int i = 0; i <= plates; i++)
            m.Box(new(EdgeOf(i, plates, width - .4f), 3.9f, -.5f), new(.7f, 7.8f, 1.2f), Palette.Steel, .1f);
        for (int i = 0; i < 3; i++)
        {
            var end = new Vector3(width / 2, 5.2f + i * .7f, .3f);
            a.Pipe(end with { X = -end.X }, end, .24f, i == variant % 3 ? Palette.Safety : Palette.Rust);
        }
        for (int i = 0; i < plates; i++)
        {
            uint stripe = i % 2 == 0 ? Palette.Safety : Palette.Navy;
            m.Of(Surface.Plaster, .3f).Box(new(CentreOf(i, plates, width), .9f, -.06f), new(width / plates - .6f, .5f, .08f), stripe, 0);
        }
    }
}
