using System.Numerics;
using Content.Arenas.Pieces;
using Engine.Drawing;

namespace Content.Arenas.Backdrops;

/// <summary>High mountains nearby, with more of the village on their slopes.</summary>
static class Mountains
{
    static readonly uint[] rocks = [Colour.Hex(0xa88a70), Colour.Hex(0x9a7f74), Colour.Hex(0x8a7880)];

    public static void Build(ArenaBuilder a, Vector2 half)
    {
        a.Land(a.Stone.Foot);
        foreach (var (i, ring, foot, yaw) in a.Around(half, 3, 24, 18, 17))
        {
            using var _ = a.At(foot + new Vector3(0, ring * 4.5f, 0), yaw);
            House(a, a.Between(8, 13), a.Between(6, 9), i);
        }
        a.Mesh.Of(Surface.Plaster, 0);
        for (int ring = 0; ring < rocks.Length; ring++)
            foreach (var (i, middle, height) in a.Horizon(14, 150 + ring * 55, 42 + ring * 34, 68 + ring * 34))
                a.Mesh.Blob(middle, new(48, height, 44), rocks[ring], i + ring * 20, .26f, .1f, .5f);
    }

    static void House(ArenaBuilder a, float width, float height, int kind)
    {
        const float root = 12;                                    // extends below the slope
        var m = a.Mesh.Of(Surface.Plaster, .03f);
        m.Box(new(0, (height - root) / 2, 0), new(width, height + root, width * .8f), a.Stone.Wall, .3f, jitter: .12f);
        for (int k = -1; k <= 1; k++) m.Box(new(k * width * .28f, height * .62f, width * .4f), new(1.1f, 1.5f, .2f), Palette.Shade, 0);
        if (kind % 5 == 0) a.Cypress(new(width * .7f, 0, 3), 1.8f, kind);
        if (kind % 9 != 4) return;
        (float, float)[] shaft = [(1.5f, 0), (1.2f, 13), (1.8f, 13.4f), (1.8f, 14.2f), (1.3f, 14.4f), (1.3f, 17)];
        m.Of(Surface.Plaster, .1f).Lathe(new(0, height, 0), shaft, 10, Palette.Cream);
        m.Of(Surface.Plaster, .3f).Lathe(new(0, height + 17, 0), [(1.6f, 0), (1.3f, 1.2f), (.4f, 2.2f), (0, 4)], 10, Palette.Teal);
    }
}
