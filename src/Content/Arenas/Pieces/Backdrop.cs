using System.Numerics;
using Engine.Drawing;

namespace Content.Arenas.Pieces;

/// <summary>Beyond the walls: a town, trees and hills that the haze swallows. Nobody gets there.</summary>
static class Backdrop
{
    static readonly uint meadow = Colour.Hex(0xa9a468), hill = Colour.Hex(0x8d9a72);

    public static void Town(this ArenaBuilder a, Vector2 half)
    {
        var m = a.Mesh;
        m.Of(Surface.Plaster, 0).Box(new(0, -2.6f, 0), new(900, 2, 900), meadow, .02f, jitter: 0);
        for (int ring = 0; ring < 2; ring++)
        {
            int count = ring == 0 ? 30 : 34;
            for (int i = 0; i < count; i++)
            {
                float turn = (i + ring * .5f) / count * MathF.Tau + a.Chance() * .08f, away = ring == 0 ? a.Between(20, 30) : a.Between(44, 74);
                float x = MathF.Cos(turn), z = MathF.Sin(turn), edge = 1 / MathF.Max(MathF.Abs(x) / half.X, MathF.Abs(z) / half.Y);
                var foot = new Vector3(x * (edge + away), -1.7f, z * (edge + away));
                float yaw = MathF.Round(-turn / Engine.Turn.Degrees / 90) * 90 + a.Between(-12, 12);
                if (i % 5 == 2)
                {
                    a.Cypress(foot, a.Between(1.9f, 3.1f), i);
                    a.Cypress(foot + new Vector3(4, 0, 2), a.Between(1.6f, 2.6f), i + 90);
                }
                else a.FarHouse(foot, a.Between(9, 15), a.Between(9, 17) + ring * a.Between(2, 12), yaw, i + ring);
            }
        }
        m.Of(Surface.Plaster, 0);
        for (int i = 0; i < 22; i++)
        {
            float turn = i / 22f * MathF.Tau, away = a.Between(220, 280);
            m.Blob(new(MathF.Cos(turn) * away, -12, MathF.Sin(turn) * away), new(a.Between(52, 80), a.Between(28, 68), 52), hill, i, .22f, .2f);
        }
    }

    static void FarHouse(this ArenaBuilder a, Vector3 foot, float width, float height, float yaw, int kind)
    {
        using var _ = a.Mesh.Place(foot, yaw);
        var m = a.Mesh;
        ReadOnlySpan<uint> walls = [Palette.Plaster, Palette.Ochre, Palette.Cream, Palette.Rose];
        m.Of(Surface.Masonry, .05f).Box(new(0, height / 2, 0), new(width, height, width * .9f), walls[kind % 4], .16f);
        if (kind % 3 == 0) a.TiledRoof(new(0, height, 0), width + 1.4f, width * .9f + 1.6f, width * .24f);
        else m.Of(Surface.Plaster).Box(new(0, height + .3f, 0), new(width + 1, .8f, width * .9f + 1), Palette.Cream, .2f);
        if (kind % 7 == 1)
            m.Of(Surface.Plaster, .4f).Lathe(new(0, height + .6f, 0),
                [(width * .4f, 0), (width * .4f, width * .12f), (width * .38f, width * .24f), (width * .28f, width * .4f), (width * .12f, width * .5f), (.2f, width * .53f), (0, width * .68f)], 10, Palette.Teal);
        if (kind % 7 == 4)
        {
            m.Of(Surface.Masonry).Box(new(width * .2f, height + width * .3f, 0), new(width * .36f, width * .6f, width * .36f), walls[(kind + 1) % 4], .1f);
            m.Of(Surface.Plaster).Lathe(new(width * .2f, height + width * .6f, 0), [(width * .3f, 0), (0, width * .26f)], 4, Palette.Tile, 45, true);
        }
        m.Of(Surface.Plaster, .3f, a.PanesGlow * .6f);
        uint pane = a.PanesGlow > 0 ? Palette.LampLight : Palette.Pane;
        for (float y = height - 3; y > 5; y -= 4.2f)
            for (int column = -1; column <= 1; column++)
            {
                if ((kind + column + (int)y) % 4 == 0) continue;
                foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                {
                    m.Box(new(side * width * .5f, y, column * width * .26f), new(.24f, 2.1f, 1.24f), pane, 0);
                    m.Box(new(column * width * .28f, y, side * width * .45f), new(1.24f, 2.1f, .24f), pane, 0);
                }
            }
    }

    /// <summary>Towers with lit windows as far as one sees.</summary>
    public static void Skyline(this ArenaBuilder a, Vector2 half)
    {
        var m = a.Mesh;
        m.Of(Surface.Plaster, .1f).Box(new(0, -2.6f, 0), new(900, 2, 900), Palette.Shade, .02f, jitter: 0);
        for (int ring = 0; ring < 3; ring++)
        {
            int count = 22 + ring * 4;
            for (int i = 0; i < count; i++)
            {
                float turn = (i + ring * .4f) / count * MathF.Tau + a.Chance() * .1f, away = 26 + ring * 34 + a.Between(0, 16);
                float x = MathF.Cos(turn), z = MathF.Sin(turn), edge = 1 / MathF.Max(MathF.Abs(x) / half.X, MathF.Abs(z) / half.Y);
                using var _ = m.Place(new Vector3(x * (edge + away), -1.7f, z * (edge + away)), MathF.Round(-turn / Engine.Turn.Degrees / 90) * 90 + 90);
                a.FarTower(a.Between(11, 19), a.Between(22, 40) + ring * a.Between(6, 26), i * 3 + ring);
            }
        }
    }

    static void FarTower(this ArenaBuilder a, float width, float height, int kind)
    {
        var m = a.Mesh;
        ReadOnlySpan<uint> walls = [Palette.Slate, Palette.Asphalt, Palette.DarkBrick, Palette.Shade];
        m.Of(Surface.Masonry, .05f).Box(new(0, height / 2, 0), new(width, height, width), walls[kind % 4], .16f);
        if (kind % 3 == 0) m.Box(new(0, height + 3, 0), new(width * .6f, 6, width * .6f), walls[(kind + 1) % 4], .16f);
        if (kind % 4 == 1)
        {
            m.Of(Surface.Metal).Box(new(0, height + 6, 0), new(.4f, 12, .4f), Palette.Navy, 0);
            m.Of(Surface.Plaster, .1f, a.SignGlow).Box(new(0, height + 12, 0), new(.9f), Palette.Coral, 0);
        }
        for (int side = 0; side < 4; side += 1)
        {
            using var _ = m.Place(Vector3.Zero, side * 90);
            for (float y = 6; y < height - 2; y += 4)
            {
                float from = a.Between(-.42f, .1f), to = a.Between(from + .1f, .42f);
                if (a.Chance() < .35f) continue;                   // a floor whose people have gone home
                a.Pane(new((from + to) / 2 * width, y, width / 2 + .06f), (to - from) * width, 1.5f, a.PanesGlow > 0 ? Palette.LampLight : Palette.Pane, a.PanesGlow * a.Between(.25f, .6f));
            }
        }
    }
}
