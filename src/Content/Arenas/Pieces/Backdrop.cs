using System.Numerics;
using Engine.Drawing;

namespace Content.Arenas.Pieces;

/// <summary>Beyond the walls: a town, trees and hills that the haze swallows. Nobody gets there.</summary>
static class Backdrop
{
    public static void Town(this ArenaBuilder a, Vector2 half)
    {
        var m = a.Mesh;
        m.Of(Surface.Plaster, 0).Box(new(0, -2.6f, 0), new(900, 2, 900), Colour.Hex(0xa9a468), .02f, jitter: 0);
        for (int i = 0; i < 46; i++)
        {
            float turn = i / 46f * MathF.Tau + a.Chance() * .1f, away = a.Between(1.4f, 2.1f);
            var foot = new Vector3(MathF.Cos(turn) * half.X * away, -1.5f, MathF.Sin(turn) * half.Y * (away + .2f));
            if (i % 3 == 2)
            {
                a.Cypress(foot, a.Between(1.9f, 3.1f), i);
                a.Cypress(foot + new Vector3(4, 0, 2), a.Between(1.6f, 2.6f), i + 90);
            }
            else a.House(foot, a.Between(8, 16), a.Between(10, 26), -turn / Engine.Turn.Degrees, i);
        }
        m.Of(Surface.Plaster, 0);
        for (int i = 0; i < 22; i++)
        {
            float turn = i / 22f * MathF.Tau, away = a.Between(220, 280);
            m.Blob(new(MathF.Cos(turn) * away, -12, MathF.Sin(turn) * away), new(a.Between(52, 80), a.Between(28, 68), 52), Colour.Hex(0x8d9a72), i, .22f, .2f);
        }
    }

    static void House(this ArenaBuilder a, Vector3 foot, float width, float height, float yaw, int kind)
    {
        using var _ = a.Mesh.Place(foot, yaw);
        var m = a.Mesh;
        m.Of(Surface.Masonry, .05f).Box(new(0, height / 2, 0), new(width, height, width * .9f), kind % 2 == 0 ? Palette.Plaster : Colour.Hex(0xdfb58c), .16f);
        m.Of(Surface.Plaster).Box(new(0, height + .3f, 0), new(width + 1.2f, .8f, width * .9f + 1.2f), Palette.Cream, .2f);
        float w = width;
        if (kind % 4 == 0)
            m.Lathe(new(0, height + .6f, 0), [(w * .42f, 0), (w * .4f, w * .1f), (w * .3f, w * .3f), (w * .12f, w * .42f), (0, w * .45f)], 12, Palette.Teal);
        else if (kind % 4 == 1) m.Lathe(new(0, height + .6f, 0), [(w * .72f, 0), (0, w * .35f)], 4, Palette.Coral, 45, true);
        m.Of(Surface.Plaster, .3f);
        for (int column = -1; column <= 1; column++)
            for (float y = 3.2f; y < height - 2; y += 4.4f)
                foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                    m.Box(new(side * width * .5f, y, column * width * .26f), new(.24f, 2.1f, 1.24f), Palette.Navy, .04f);
    }
}
