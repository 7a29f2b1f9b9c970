using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>Vehicles and street furniture of a modern city.</summary>
static class Street
{
    /// <summary>A parked car along z. Players can shoot over its ends and hide behind its middle.</summary>
    public static void Car(this ArenaBuilder a, Vector3 foot, float yaw, uint colour, bool lights = false)
    {
        using var _ = a.At(foot, yaw);
        using var solid = a.AsDrawn();
        var m = a.Mesh.Of(Surface.Plaster, .75f);
        m.Box(new(0, 1.05f, 0), new(3.7f, 1, 8.6f), colour, .24f, jitter: 0);
        m.Box(new(0, 1.5f, 2.9f), new(3.5f, .3f, 2.4f), colour, .14f, pitch: 5, jitter: 0);
        m.Box(new(0, 2.1f, -.7f), new(3.3f, 1.2f, 4.6f), Palette.Pane, .2f, taper: .8f);
        m.Box(new(0, 2.74f, -.8f), new(2.7f, .2f, 3.4f), colour, .09f, jitter: 0);
        m.Of(Surface.Plaster, .2f).Box(new(0, .62f, 0), new(3.5f, .3f, 8.4f), Palette.Navy, .08f);
        foreach (int x in Sides)
        {
            foreach (int z in Sides)
                using (m.Place(Matrix4x4.CreateRotationZ(MathF.PI / 2) * Matrix4x4.CreateTranslation(new(x * 1.72f, .72f, z * 2.7f))))
                {
                    m.Of(Surface.Plaster, .1f).Lathe(default, [(0, -.26f), (.72f, -.26f), (.72f, .26f), (0, .26f)], 12, Palette.Shade);
                    m.Of(Surface.Metal, .5f).Lathe(default, [(0, -.29f), (.38f, -.29f), (.38f, .29f), (0, .29f)], 8, Palette.Concrete);
                }
            m.Of(Surface.Plaster, .4f, lights ? a.SignGlow : 0)
                .Box(new(x * 1.3f, 1.16f, 4.28f), new(.7f, .28f, .1f), Palette.LampLight, .04f);
            m.Of(Surface.Plaster, .4f, a.SignGlow * .4f).Box(new(x * 1.35f, 1.2f, -4.28f), new(.6f, .24f, .1f), Palette.Coral, .04f);
        }
        if (lights) a.Lamp(new(0, 1.4f, 7), 13, new(18, 15, 10));
        m.Of(Surface.Metal);                                       // for footsteps on the car
    }

    /// <summary>A van along z, too high to see over.</summary>
    public static void Van(this ArenaBuilder a, Vector3 foot, float yaw, uint colour)
    {
        using var _ = a.At(foot, yaw);
        using var solid = a.AsDrawn();
        var m = a.Mesh.Of(Surface.Metal, .5f);
        m.Box(new(0, 3.1f, -1.3f), new(4.4f, 4.4f, 9), colour, .2f, jitter: 0);
        m.Of(Surface.Plaster, .6f).Box(new(0, 2.3f, 4.5f), new(4.1f, 2.8f, 2.8f), Palette.Concrete, .3f);
        m.Box(new(0, 3.2f, 5.2f), new(3.7f, 1.3f, 1.6f), Palette.Pane, .14f);
        m.Of(Surface.Plaster, .3f).Box(new(0, 3.2f, -1.3f), new(4.46f, .7f, 8.4f), Palette.Cream, .04f);
        m.Of(Surface.Plaster, .2f).Box(new(0, .8f, 0), new(3.9f, .4f, 11.6f), Palette.Navy, .08f);
        foreach (int x in Sides)
        {
            foreach (float z in (ReadOnlySpan<float>)[-3.6f, 3.8f])
                using (m.Place(Matrix4x4.CreateRotationZ(MathF.PI / 2) * Matrix4x4.CreateTranslation(new(x * 1.95f, .85f, z))))
                    m.Of(Surface.Plaster, .1f).Lathe(default, [(0, -.3f), (.85f, -.3f), (.85f, .3f), (0, .3f)], 12, Palette.Shade);
            m.Of(Surface.Plaster, .4f, a.SignGlow * .5f).Box(new(x * 1.6f, 1.6f, 5.92f), new(.7f, .4f, .1f), Palette.LampLight, .04f);
            using (m.Place(new(x * 1.8f, 1.7f, -5.84f), 180))
                m.Of(Surface.Plaster, .4f, a.SignGlow * .4f).Paint(default, new(.34f, .9f), Palette.Coral);
            using var side = a.At(x * 2.22f, 0, x * 90);
            m.Of(Surface.Metal, .4f);
            a.Lettering(new(x * 1.3f, 4.35f, 0), "EXPRESS", 1.1f, Palette.Cream);
            m.Of(Surface.Plaster, .7f).Paint(new(x * -4.6f, 2.75f, -.15f), new(1.7f, 1), Palette.Pane);
        }
        m.Of(Surface.Metal);                                       // for footsteps on the van
    }

    /// <summary>A chest-high concrete barrier, along x.</summary>
    public static void Barrier(this ArenaBuilder a, float length)
    {
        var m = a.Mesh;
        int parts = Math.Max(1, (int)(length / 2.6f));
        float each = length / parts;
        for (int i = 0; i < parts; i++)
        {
            float x = CentreOf(i, parts, length);
            m.Of(Surface.Plaster, .1f).Box(new(x, .35f, 0), new(each - .08f, .7f, 1.5f), Palette.Concrete, .12f);
            m.Box(new(x, 1.35f, 0), new(each - .08f, 1.5f, 1.1f), Palette.Concrete, .1f, taper: .6f);
            m.Of(Surface.Plaster, .3f).Box(new(x, 1.74f, 0), new(each - .3f, .26f, .84f), i % 2 == 0 ? Palette.Amber : Palette.Cream, .02f);
        }
        float end = length / 2;                                   // one slope: players would step onto a ledge, out of cover
        a.Solid(new(-end, 0, -.75f), new(-end, 0, .75f), new(-end, .7f, -.75f), new(-end, .7f, .75f), new(-end, 2.1f, -.35f),
            new(-end, 2.1f, .35f), new(end, 0, -.75f), new(end, 0, .75f), new(end, .7f, -.75f), new(end, .7f, .75f), new(end, 2.1f, -.35f),
            new(end, 2.1f, .35f));
    }

    /// <summary>A chest-high rubbish container, along x.</summary>
    public static void Dumpster(this ArenaBuilder a, Vector3 foot, float yaw, uint colour)
    {
        using var _ = a.At(foot, yaw);
        var m = a.Mesh.Of(Surface.Metal, .35f);
        m.Box(new(0, 1.08f, 0), new(3.8f, 2.14f, 2.2f), colour, .08f, taper: 1.06f);
        m.Box(new(0, 2.26f, -.1f), new(4.1f, .22f, 2.3f), Palette.Navy, .06f, pitch: 6);
        for (int i = -1; i <= 1; i++) m.Box(new(i * 1.5f, 1.2f, 1.16f), new(.2f, 1.8f, .12f), Palette.Navy, 0);
        a.Solid(new(0, 1.15f, 0), new(4, 2.3f, 2.4f));
    }

    /// <summary>Rooftop machinery that serves as cover.</summary>
    public static void AirUnit(this ArenaBuilder a, Vector3 foot, float yaw)
    {
        using var _ = a.At(foot, yaw);
        var m = a.Mesh.Of(Surface.Metal, .4f);
        m.Box(new(0, 1.05f, 0), new(3.2f, 2.1f, 2.2f), Palette.Concrete, .1f);
        m.Lathe(new(0, 2.1f, 0), [(.9f, 0), (.9f, .2f), (.7f, .2f), (.7f, .05f), (0, .05f)], 12, Palette.Slate);
        for (int i = 0; i < 4; i++) m.Box(new(0, .5f + i * .38f, 1.12f), new(2.6f, .12f, .08f), Palette.Slate, 0);
        a.Solid(new(0, 1.1f, 0), new(3.2f, 2.2f, 2.2f));
    }

    /// <summary>A zebra crossing, along x.</summary>
    public static void Crossing(this ArenaBuilder a, float length, float width)
    {
        a.Mesh.Of(Surface.Slabs, .3f);
        for (float x = -length / 2 + .7f; x < length / 2; x += 2)
            a.Mesh.Box(new(x, .02f, 0), new(1, .05f, width), Palette.Cream, 0, jitter: .08f);
    }

    /// <summary>A puddle that reflects the sky.</summary>
    public static void Puddle(this ArenaBuilder a, Vector3 middle, Vector2 radius, int variant, uint? colour = null) =>
        a.Mesh.Of(Surface.Plaster, 1).Patch(middle + new Vector3(0, .04f, 0), radius, colour ?? Palette.Wet, variant, .3f);

    /// <summary>A basketball court along x, with a basket at each end.</summary>
    public static void BallCourt(this ArenaBuilder a, float length, float width)
    {
        var m = a.Mesh.Of(Surface.Slabs, .3f);
        m.Box(new(0, .01f, 0), new(length, .06f, width), Palette.DeepTeal, 0);
        m.Box(new(0, .03f, 0), new(length * .5f, .06f, width * .99f), Palette.Teal, 0);
        m.Of(Surface.Plaster, .2f);
        foreach (int side in Sides)
        {
            m.Box(new(side * length / 2, .05f, 0), new(.2f, .06f, width), Palette.Cream, 0);
            m.Box(new(0, .05f, side * width / 2), new(length, .06f, .2f), Palette.Cream, 0);
            using var _ = a.At(side * (length / 2 - .4f), 0, side * -90);
            m.Of(Surface.Metal, .4f).Thin().Box(new(0, 2.6f, 0), new(.3f, 5.2f, .3f), Palette.Navy, .05f);
            m.Box(new(0, 5.2f, .7f), new(.2f, .2f, 1.6f), Palette.Navy, .04f);
            m.Of(Surface.Plaster, .3f).Thin().Box(new(0, 5.9f, 1.4f), new(3.4f, 2.2f, .16f), Palette.Cream, .05f);
            m.Box(new(0, 5.6f, 1.5f), new(1.2f, .9f, .1f), Palette.Amber, .02f);
            m.Lathe(new(0, 5.1f, 2.2f), [(.56f, 0), (.64f, 0), (.64f, .1f), (.56f, .1f), (.56f, 0)], 10, Palette.Amber);
            a.Solid(new(0, 2.6f, 0), new(.5f, 5.2f, .5f));
        }
        a.Mosaic(.085f, 2.4f, 2.6f, 1, Palette.Cream);
    }
}
