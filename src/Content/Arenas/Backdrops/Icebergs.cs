using System.Numerics;
using Content.Arenas.Pieces;
using Engine.Drawing;

namespace Content.Arenas.Backdrops;

/// <summary>Icebergs and firs nearby, white mountains behind them.</summary>
static class Icebergs
{
    static readonly uint land = Colour.Hex(0xdfeaf4), near = Colour.Hex(0xb7cbe2), far = Colour.Hex(0x93abcd);

    public static void Build(ArenaBuilder a, Vector2 half)
    {
        a.Land(land);
        foreach (var (i, ring, foot, _) in a.Around(half, 3, 18, 16, 22))
            if ((i + ring) % 4 != 0) a.SnowFir(foot, a.Between(2, 3.6f), i);
            else a.Mesh.Of(Surface.Plaster, .7f)
            .Blob(foot, new(a.Between(7, 12), a.Between(9, 22), a.Between(7, 11)), Polar.Ice, i, .3f, .1f, .3f);
        a.Mesh.Of(Surface.Plaster, 0);
        for (int ring = 0; ring < 2; ring++)
            foreach (var (i, middle, height) in a.Horizon(15, 170 + ring * 60, 40 + ring * 42, 64 + ring * 42))
            {
                int variant = i + ring * 20;
                a.Mesh.Blob(middle, new(50, height, 46), ring == 0 ? near : far, variant, .26f, .1f, .5f);
                a.Mesh.Blob(middle + new Vector3(0, height * .36f, 0), new(31, height * .68f, 29), Polar.Snow, variant, .26f, .1f, .1f);
            }
    }
}
