using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>Statues, fountains and fallen columns.</summary>
static class Monuments
{
    public static void Column(this ArenaBuilder a, Vector3 foot, float height, float radius = .5f, bool broken = false, bool lit = false)
    {
        var m = a.Mesh.Of(Surface.Plaster, .2f);
        float r = radius;
        m.Box(foot + new Vector3(0, .16f, 0), new(r * 3.2f, .32f, r * 3.2f), Palette.Stone, .06f);
        m.Lathe(foot, [(r * 1.5f, .3f), (r * 1.5f, .5f), (r * 1.1f, .7f), (r, height - .5f)], 12, Palette.Cream);
        if (broken)
        {
            m.Of(Surface.Masonry)
                .Blob(foot + new Vector3(0, height - .5f, 0), new(r * 1.02f, .4f, r * 1.02f), Palette.Plaster, (int)(foot.X * 7), .3f, 0);
            a.Ivy(foot + new Vector3(0, .3f, r + .1f), r * 1.6f, height * .8f, (int)foot.Z, 2);
        }
        else
        {
            m.Lathe(foot + new Vector3(0, height - .5f, 0), [(r, 0), (r * 1.3f, .16f), (r * 1.4f, .3f)], 12, Palette.Cream);
            m.Box(foot + new Vector3(0, height - .1f, 0), new(r * 3.1f, .26f, r * 3.1f), Palette.Cream, .06f);
        }
        if (lit) m.Of(Surface.Plaster, .1f, .9f)
            .Lathe(foot + new Vector3(0, height * .62f, 0), [(r * 1.03f, 0), (r * 1.08f, .1f), (r * 1.03f, .2f)], 12, Palette.Cyan);
        a.Solid(foot + new Vector3(0, height / 2, 0), new(r * 1.9f, height, r * 1.9f));
    }

    /// <summary>A fallen piece of a column along x: cover for crouching players.</summary>
    public static void Drum(this ArenaBuilder a, Vector3 middle, float length, float radius, float yaw)
    {
        using var _ = a.At(middle with { Y = middle.Y + radius * .9f }, yaw);
        using var solid = a.AsDrawn();
        using (a.Mesh.Place(Matrix4x4.CreateRotationZ(MathF.PI / 2)))
            a.Mesh.Of(Surface.Plaster, .2f).Lathe(default,
                    [(0, -length / 2), (radius * .94f, -length / 2), (radius, -length / 2 + .1f), (radius, length / 2 - .1f),
                        (radius * .94f, length / 2), (0, length / 2)], 12, Palette.Cream);
    }

    /// <summary>A fountain with a bowl above its basin.</summary>
    public static void Fountain(this ArenaBuilder a, float radius)
    {
        var m = a.Mesh;
        float r = radius;
        m.Of(Surface.Masonry).Lathe(default, [(r, 0), (r, 1.2f)], 8, Palette.Plaster, 22.5f, true);
        m.Of(Surface.Plaster, .25f)
            .Lathe(default, [(r + .1f, 1.05f), (r + .3f, 1.15f), (r + .3f, 1.5f), (r - .5f, 1.5f), (r - .5f, .8f)], 8, Palette.Teal, 22.5f,
                true);
        m.Lathe(default, [(r + .3f, 0), (r + .2f, .3f), (r, .36f)], 8, Palette.Stone, 22.5f, true);
        m.Of(Surface.Plaster, .9f, .04f).Lathe(default, [(r - .4f, 1.36f), (0, 1.36f)], 16, Palette.Water);
        m.Of(Surface.Plaster, .2f).Lathe(default,
                [(.9f, 1), (.8f, 1.5f), (.45f, 1.8f), (.4f, 3.6f), (1.9f, 4.3f), (2, 4.6f), (1.8f, 4.6f), (1.5f, 4.4f), (0, 4.3f)], 12,
                Palette.Cream);
        m.Of(Surface.Plaster, .9f, .05f).Lathe(default, [(1.75f, 4.5f), (0, 4.5f)], 12, Palette.Water);
        m.Lathe(default, [(.12f, 4.5f), (.2f, 5.6f), (.34f, 5.9f), (0, 6)], 8, Colour.Hex(0xbdf0f5));
        for (int i = 0; i < 8; i++)                               // water running from the bowl's rim
        {
            using var _ = m.Place(default, i * 45);
            m.Box(new(0, 3.6f, 2), new(.14f, 1.7f, .1f), Colour.Hex(0xbdf0f5), .04f, pitch: -6);
            m.Box(new(0, 1.96f, 2.12f), new(.12f, 1.7f, .09f), Colour.Hex(0xbdf0f5), .04f);
        }
        for (int i = 0; i < 4; i++) a.Solid(new(0, .75f, 0), new(r * .828f, 1.5f, r * 2), i * 45);
        a.Solid(new(0, 2.3f, 0), new(1.2f, 4.6f, 1.2f));
        a.Solid(new(0, 4.4f, 0), new(3, .6f, 3));
    }

    /// <summary>A stone guardian on a pedestal, facing z. It is tall enough to be seen from everywhere.</summary>
    public static void Guardian(this ArenaBuilder a, uint shield)
    {
        var m = a.Mesh;
        m.Of(Surface.Masonry).Box(new(0, 1.3f, 0), new(3.4f, 2.6f, 3.4f), Palette.Plaster, .14f, taper: .94f);
        m.Of(Surface.Plaster, .2f).Box(new(0, .3f, 0), new(4, .6f, 4), Palette.Stone, .1f);
        m.Box(new(0, 2.7f, 0), new(3.7f, .4f, 3.7f), Palette.Teal, .1f);
        using (a.Mesh.Place(new Vector3(0, 2.9f, 0)))
        {
            m.Of(Surface.Plaster, .15f)
                .Lathe(default, [(1.25f, 0), (1.15f, .3f), (.85f, 2.2f), (1.05f, 3.4f), (.5f, 4)], 9, Palette.Cream, faceted: true);
            m.Blob(new(0, 4.5f, 0), new(.66f, .74f, .66f), Palette.Cream, 3, .04f, .8f, 0);
            m.Box(new(0, 4.46f, .58f), new(.9f, .2f, .2f), Palette.Shade, .04f);
            m.Box(new(0, 5.1f, -.1f), new(.2f, .7f, 1.2f), shield, .08f);
            foreach (int side in Sides)
            {
                m.Blob(new(side * 1.16f, 3.3f, 0), new(.56f, .5f, .56f), Palette.Cream, 5, .05f, .8f, 0);
                m.Box(new(side * 1.3f, 2.5f, .25f), new(.44f, 1.6f, .5f), Palette.Cream, .14f, pitch: 14);
            }
            m.Box(new(-1.45f, 2.1f, .85f), new(1.7f, 2.3f, .24f), shield, .1f);
            m.Of(Surface.Plaster, .4f).Box(new(-1.45f, 2.1f, 1), new(.7f, .7f, .12f), Palette.Lemon, .04f, roll: 45);
            m.Box(new(1.5f, 2.9f, .8f), new(.16f, 6.4f, .16f), Palette.DarkWood, .04f);
            m.Box(new(1.5f, 6.3f, .8f), new(.4f, .9f, .16f), Palette.Lemon, .05f, taper: .1f);
        }
        a.Solid(new(0, 1.45f, 0), new(3.8f, 2.9f, 3.8f));
        a.Solid(new(0, 5.2f, 0), new(2.4f, 4.8f, 1.8f));
    }
}
