using Content.Arenas.Pieces;
using Engine;
using Engine.Drawing;

namespace Content.Arenas;

/// <summary>The raised octagon with a crystal in the centre of the ruins.</summary>
static class RuinsCentre
{
    public static void Build(ArenaBuilder a)
    {
        const float height = 2.4f, turned = 22.5f;
        var m = a.Mesh;
        m.Of(Surface.Masonry).Lathe(default, [(9.6f, 0), (9.3f, 2.1f)], 8, Palette.Plaster, turned, true);
        m.Of(Surface.Plaster, .3f)
            .Lathe(default, [(9.5f, 1.95f), (9.8f, 2.05f), (9.8f, 2.32f), (9.66f, height), (8.7f, height)], 8, Palette.Teal, turned, true);
        m.Of(Surface.Plaster, .2f).Lathe(default, [(10, 0), (9.9f, .34f), (9.5f, .42f)], 8, Palette.Stone, turned, true);
        m.Of(Surface.Slabs, .3f).Lathe(default, [(8.75f, height - .02f), (0, height - .02f)], 8, Palette.Paving, turned, true);
        a.Mosaic(height, 5.4f, 5.7f, 1, Palette.Teal);
        a.Mosaic(height, 3, 5.4f, 16, Palette.Cream, Palette.Clay);
        float across = 2 * 9.7f * MathF.Cos(turned * Rotations.Degree), side = 2 * 9.7f * MathF.Sin(turned * Rotations.Degree);
        for (int k = 0; k < 4; k++) a.Solid(new(0, height / 2, 0), new(side, height, across), k * 45);
        for (int k = 0; k < 4; k++)
        {
            using (a.At(0, 0, k * 90)) a.PavedSlope(new(0, 0, -15.4f), 4.8f, height, 6.5f);
            using (a.At(0, 0, k * 90 + 45))
            {
                a.Column(new(-2.6f, height, 7.7f), k == 2 ? 3.2f : 5, .44f, k == 2, true);
                a.Column(new(2.6f, height, 7.7f), k == 3 ? 2.6f : 5, .44f, k == 3, true);
                if (k < 2) m.Of(Surface.Plaster, .2f).Box(new(0, height + 5.3f, 7.7f), new(6.8f, .7f, 1.2f), Palette.Cream, .1f);
                a.Parapet(new(0, height, 7.9f), 3.4f);
            }
        }
        m.Of(Surface.Plaster, .5f).Lathe(new(0, height, 0),
            [(2.3f, 0), (2.3f, .28f), (1.8f, .4f), (1.3f, 1), (1.2f, 1.24f), (.7f, 1.4f), (0, 1.4f)], 8, Palette.Navy, turned, true);
        a.Rotating(new(0, height + 2.6f, 0), 24, .18f, crystal => crystal.Of(Surface.Plaster, .7f, .1f)
            .Lathe(default, [(0, 0), (1.3f, 2.6f), (1, 5.2f), (0, 8)], 6, Colour.Hex(0x38c4e0), 0, true));
        a.Rotating(new(0, height + 7.5f, 0), -14, .1f, ring =>
        {
            ring.Of(Surface.Plaster, .5f)
                .Lathe(default, [(1.8f, -.1f), (2.04f, -.1f), (2.04f, .1f), (1.8f, .1f), (1.8f, -.1f)], 24, Palette.Amber);
            for (int i = 0; i < 4; i++)
            {
                using var _ = ring.Place(default, i * 90);
                ring.Box(new(0, 0, 2), new(.5f, .34f, .34f), Palette.Lemon, .06f);
            }
        });
        a.Solid(new(0, height + 5.4f, 0), new(2.6f, 10.8f, 2.6f));
    }
}
