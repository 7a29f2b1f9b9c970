using System.Numerics;
using Content.Arenas.Pieces;
using Engine.Drawing;

namespace Content.Arenas.Backdrops;

/// <summary>Towers with lit windows up to the horizon.</summary>
static class Skyline
{
    static readonly uint[] walls = [Palette.Slate, Palette.Asphalt, Palette.DarkBrick, Palette.Shade];

    public static void Build(ArenaBuilder a, Vector2 half)
    {
        a.Land(Palette.Shade);
        foreach (var (i, ring, foot, yaw) in a.Around(half, 3, 25, 26, 33))
        {
            using var _ = a.Mesh.Place(foot, yaw);
            Tower(a, a.Between(11, 19), a.Between(22, 40) + ring * a.Between(6, 26), i * 3 + ring);
        }
    }

    static void Tower(ArenaBuilder a, float width, float height, int kind)
    {
        var m = a.Mesh;
        m.Of(Surface.Masonry, .05f).Box(new(0, height / 2, 0), new(width, height, width), walls[kind % 4], .16f);
        if (kind % 3 == 0) m.Box(new(0, height + 3, 0), new(width * .6f, 6, width * .6f), walls[(kind + 1) % 4], .16f);
        if (kind % 4 == 1)
        {
            m.Of(Surface.Metal).Box(new(0, height + 6, 0), new(.4f, 12, .4f), Palette.Navy, 0);
            m.Of(Surface.Plaster, .1f, a.SignGlow).Box(new(0, height + 12, 0), new(.9f), Palette.Coral, 0);
        }
        uint pane = a.WindowGlow > 0 ? Palette.LampLight : Palette.Pane;
        for (int side = 0; side < 4; side++)
        {
            using var _ = m.Place(Vector3.Zero, side * 90);
            for (float y = 6; y < height - 2; y += 4)
            {
                float from = a.Between(-.42f, .1f), to = a.Between(from + .1f, .42f);
                if (a.Chance() < .35f) continue;                  // a dark floor
                var middle = new Vector3((from + to) / 2 * width, y, width / 2 + .06f);
                a.Pane(middle, (to - from) * width, 1.5f, pane, a.WindowGlow * a.Between(.25f, .6f));
            }
        }
    }
}
