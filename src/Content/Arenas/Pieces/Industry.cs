using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>Tanks, pipes and steel decks.</summary>
static class Industry
{
    /// <summary>A round tank with rings and a pipe on top.</summary>
    public static void Tank(this ArenaBuilder a, float radius, float height, uint colour)
    {
        var m = a.Mesh;
        float r = radius;
        using (a.AsDrawn())
            m.Of(Surface.Metal, .4f).Lathe(default,
                [(r, 0), (r, height), (r * .96f, height + .3f), (r * .5f, height + .8f), (0, height + 1)], 20, Palette.Cream);
        m.Of(Surface.Metal, .35f).Lathe(default, [(r + .06f, height * .45f), (r + .06f, height * .72f)], 20, colour);
        foreach (float y in (ReadOnlySpan<float>)[.2f, height * .45f, height * .72f, height - .2f])
            m.Of(Surface.Plaster, .3f)
                .Lathe(default, [(r, y - .14f), (r + .16f, y - .1f), (r + .16f, y + .1f), (r, y + .14f)], 20, Palette.Steel);
        for (int k = 0; k < 8; k++)
            using (m.Place(default, k * 45)) m.Of(Surface.Plaster, .2f).Box(new(0, .5f, r), new(.6f, 1, .6f), Palette.Concrete, .1f);
        m.Of(Surface.Metal, .4f)
            .Lathe(new(r * .4f, height + .6f, 0), [(.5f, 0), (.5f, .7f), (.7f, .8f), (.7f, 1), (0, 1)], 10, Palette.Rust);
    }

    /// <summary>Stacked pipes on stands, along x and chest-high.</summary>
    public static void PipeRun(this ArenaBuilder a, float length, int variant)
    {
        ReadOnlySpan<uint> colours = [Palette.Teal, Palette.Rust, Palette.Steel];
        var m = a.Mesh;
        for (int i = 0; i < 3; i++)
            a.Pipe(new(-length / 2, .5f + i * .68f, i % 2 * .3f - .15f), new(length / 2, .5f + i * .68f, i % 2 * .3f - .15f), .32f,
                colours[(i + variant) % 3]);
        a.Solid(new(0, 1.1f, 0), new(length, 2.2f, .96f));
        int stands = Math.Max(2, (int)(length / 3.4f));
        for (int i = 0; i <= stands; i++)
            m.Of(Surface.Plaster, .2f).Box(new(EdgeOf(i, stands, length - .5f), 1.08f, 0), new(.36f, 2.16f, 1.3f), Palette.Concrete, .08f);
    }

    /// <summary>A round pipe between two points, with flanges.</summary>
    public static void Pipe(this ArenaBuilder a, Vector3 from, Vector3 to, float radius, uint colour)
    {
        float length = Vector3.Distance(from, to);
        var lying = Matrix4x4.CreateRotationX(MathF.PI / 2) * Matrix4x4.CreateFromQuaternion(Engine.Rotations.Towards(to - from));
        using var _ = a.Mesh.Place(lying * Matrix4x4.CreateTranslation(from));
        a.Mesh.Of(Surface.Metal, .5f).Lathe(default, [(radius, 0), (radius, length)], 10, colour);
        for (float at = .3f; at < length; at += 4.6f)
            a.Mesh.Lathe(default, [(radius, at), (radius * 1.35f, at), (radius * 1.35f, at + .22f), (radius, at + .22f)], 10,
                Palette.Steel);
    }

    /// <summary>A raised steel deck on a solid base of machinery.</summary>
    public static void Deck(this ArenaBuilder a, Vector3 middle, float width, float depth, float height, uint colour)
    {
        using var _ = a.At(middle);
        var m = a.Mesh;
        m.Of(Surface.Metal, .35f).Box(new(0, height / 2 - .2f, 0), new(width - .3f, height - .4f, depth - .3f), colour, .06f);
        m.Box(new(0, height - .16f, 0), new(width, .32f, depth), Palette.Steel, .06f);
        a.Solid(new(0, height / 2, 0), new(width, height, depth));
        m.Of(Surface.Plaster, .3f).Box(new(0, .3f, 0), new(width, .6f, depth), Palette.Concrete, .08f);
        for (int side = 0; side < 4; side++)
        {
            float length = side % 2 == 0 ? width : depth, distance = side % 2 == 0 ? depth / 2 : width / 2;
            using var turned = a.At(0, 0, side * 90);
            int parts = Math.Max(2, (int)(length / 2.4f));
            for (int i = 0; i < parts; i++)                       // warning stripes on the edge, hidden where a walkway joins it
                m.Of(Surface.Plaster, .2f)
                    .Box(new(CentreOf(i, parts, length), height - .15f, distance), new(length / parts - .7f, .22f, .1f), i % 2 == 0
                        ? Palette.Safety : Palette.Navy, 0);
            for (int i = 0; i < parts; i += 2)
            {
                float x = CentreOf(i, parts, length);
                if ((i + side) % 4 == 0)
                {
                    for (int k = 0; k < 4; k++)
                        m.Of(Surface.Metal, .4f).Box(new(x, 1 + k * .36f, distance - .08f), new(1.7f, .12f, .1f), Palette.Navy, 0);
                }
                else m.Of(Surface.Metal, .5f).Lathe(new(x, .6f, distance - .1f), [(.34f, 0), (.34f, height - 1.2f)], 8, Palette.Rust);
            }
        }
    }

    /// <summary>A walkway along x with plates that hide players' legs. Players can pass below.</summary>
    public static void Catwalk(this ArenaBuilder a, float span, float width, float height)
    {
        var m = a.Mesh.Of(Surface.Metal, .4f);
        m.Box(new(0, height - .14f, 0), new(span + .1f, .28f, width), Palette.Steel, .04f);
        a.Solid(new(0, height - .2f, 0), new(span + .1f, .4f, width));
        foreach (int side in Sides)
        {
            float z = side * (width / 2 - .06f);
            m.Of(Surface.Metal, .4f).Box(new(0, height + .5f, z), new(span, 1, .1f), Palette.Rust, .02f);
            m.Thin().Box(new(0, height + 1.6f, z), new(span, .14f, .14f), Palette.Safety, 0);
            for (float x = -span / 2 + .1f; x <= span / 2; x += 2.4f)
                m.Box(new(x, height + .8f, z), new(.14f, 1.6f, .14f), Palette.Safety, 0);
            a.Solid(new(0, height + .5f, z), new(span, 1, .3f));
        }
        for (float x = 6 - span / 2; x < span / 2 - 3; x += 8)
        {
            m.Of(Surface.Metal, .4f).Thin().Box(new(x, height / 2, 0), new(.6f, height - .2f, .6f), Palette.Rust, .06f);
            a.Solid(new(x, height / 2, 0), new(.7f, height, .7f));
        }
    }

    /// <summary>Open steel stairs along z. Players can pass below.</summary>
    public static void SteelStairs(this ArenaBuilder a, Vector3 foot, float width, float height, float length)
    {
        var m = a.Mesh.Of(Surface.Metal, .4f);
        int steps = (int)MathF.Ceiling(height / .55f);
        float pitch = -MathF.Atan2(height, length) / Engine.Rotations.Degree, along = MathF.Sqrt(height * height + length * length);
        for (int i = 0; i < steps; i++)
            m.Box(foot + new Vector3(0, height * (i + 1) / steps - .08f, (i + .5f) * length / steps), new(width, .16f, length / steps),
                Palette.Steel, 0);
        foreach (int side in Sides)
        {
            float x = side * (width / 2 + .1f);
            m.Of(Surface.Metal, .4f)
                .Box(foot + new Vector3(x, height / 2 + .1f, length / 2), new(.2f, .6f, along), Palette.Rust, .04f, pitch: pitch);
            using var _ = a.AsDrawn();
            m.Thin().Box(foot + new Vector3(x, height / 2 + 1.9f, length / 2), new(.14f, .14f, along), Palette.Safety, 0, pitch: pitch);
            for (int i = 0; i <= 3; i++)
                m.Box(foot + new Vector3(x, height * i / 3 + 1, length * i / 3), new(.14f, 1.9f, .14f), Palette.Safety, 0);
        }
        Vector3 across = new(width / 2 + .2f, 0, 0), thick = new(0, .5f, 0), from = foot - new Vector3(0, 0, length / steps / 2),
            to = foot + new Vector3(0, height, length);
        a.Solid(from - across, from + across, to - across, to + across, from - across - thick, from + across - thick, to - across - thick,
            to + across - thick);
    }

    /// <summary>A moving pumpjack.</summary>
    public static void PumpJack(this ArenaBuilder a, uint colour)
    {
        var m = a.Mesh;
        m.Of(Surface.Plaster, .2f).Box(new(0, .3f, 0), new(4, .6f, 9), Palette.Concrete, .1f);
        a.Solid(new(0, .3f, 0), new(4, .6f, 9));
        m.Of(Surface.Metal, .4f);
        foreach (int x in Sides)
            foreach (int z in Sides)
                m.Box(new(x * .8f, 3.2f, z * .9f), new(.3f, 5.6f, .3f), colour, .05f, pitch: z * -14, roll: x * 6);
        m.Box(new(0, 1.6f, -3), new(2.2f, 2, 2.2f), Palette.Teal, .12f);
        a.Solid(new(0, 3, 0), new(2.2f, 6, 2.6f));
        a.Solid(new(0, 1.6f, -3), new(2.2f, 2, 2.2f));
        a.Rocking(new(0, 6.1f, 0), 11, 1.6f, beam =>
        {
            beam.Of(Surface.Metal, .4f).Box(new(0, 0, .2f), new(.7f, .8f, 8.4f), colour, .08f);
            beam.Box(new(0, -.5f, 4.5f), new(.8f, 2.6f, 1.1f), colour, .16f);
            beam.Box(new(0, 0, -3.8f), new(1.6f, 1.5f, 1.2f), Palette.Navy, .12f);
        });
    }
}
