using System.Numerics;
using Engine;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Weapons;

/// <summary>
/// Common parts of guns, along z. They are chunky so that each gun is recognisable by its outline. Lengths are in units; the right hand
/// is at (0, -0.17, -0.1).
/// </summary>
static class GunParts
{
    static MeshBuilder Metal(this MeshBuilder m) => m.Of(Surface.Metal, .5f);

    public static void Metal(this MeshBuilder m, Vector3 at, Vector3 size, uint colour) =>
        m.Metal().Box(at, size, colour, Math.Min(size.Y, size.Z) * .25f, jitter: 0);

    /// <summary>A rounded block between two z positions.</summary>
    public static void Block(this MeshBuilder m, float from, float to, float width, float height, float y, uint colour, float pitch = 0,
        float x = 0) =>
        m.Metal().Box(new(x, y, (from + to) / 2), new(width, height, to - from), colour,
            Math.Min(width, Math.Min(height, to - from)) * .24f, pitch: pitch, jitter: 0);

    /// <summary>A plate with an outline of (forward, up).</summary>
    public static void Plate(this MeshBuilder m, float width, uint colour, params ReadOnlySpan<(float, float)> outline) =>
        m.Metal().Slab(width, Math.Min(.022f, width * .3f), colour, outline);

    public static void Barrel(this MeshBuilder m, float from, float to, float radius, float y, uint colour, float x = 0, int sides = 10)
    {
        using var _ = m.Place(new(x, y, from), Rotations.Euler(90, 0));
        float length = to - from, edge = Math.Min(.012f, radius * .3f);
        m.Metal().Lathe(default, [(0, 0), (radius - edge, 0), (radius, edge), (radius, length - edge), (radius - edge, length),
            (radius * .58f, length), (radius * .5f, length - .05f), (0, length - .05f)], sides, colour);
    }

    /// <summary>The pistol grip for the right hand, with trigger and guard.</summary>
    public static void Handle(this MeshBuilder m, GunColours colours, float top = -.05f)
    {
        m.Of(Surface.Planks, .3f).Slab(.1f, .024f, colours.Grip, (-.005f, top), (-.15f, top), (-.215f, -.33f), (-.2f, -.36f),
            (-.08f, -.37f), (-.065f, -.34f), (-.035f, -.19f));
        m.Plate(.035f, colours.Metal, (-.03f, top), (-.035f, -.155f), (-.005f, -.185f), (.1f, -.185f), (.135f, -.15f), (.14f, top),
            (.115f, top), (.11f, -.14f), (.09f, -.16f), (.01f, -.16f), (-.008f, -.14f), (-.005f, top));
        m.Block(.035f, .06f, .025f, .09f, top - .04f, colours.Accent, pitch: 14);
    }

    /// <summary>The foregrip for the left hand, below the barrel.</summary>
    public static void ForeGrip(this MeshBuilder m, float z, GunColours colours)
    {
        m.Block(z - .07f, z + .07f, .07f, .04f, -.09f, colours.Metal);
        m.Of(Surface.Planks, .3f).Slab(.085f, .022f, colours.Grip, (z - .045f, -.1f), (z - .065f, -.32f), (z - .045f, -.35f),
            (z + .025f, -.35f), (z + .045f, -.32f), (z + .05f, -.1f));
    }

    /// <summary>Light strips on both sides.</summary>
    public static void Lights(this MeshBuilder m, float from, float to, float y, float width, uint colour, float height = .026f)
    {
        m.Of(Surface.Plaster, .2f, .8f);
        foreach (int side in Sides)
            m.Box(new(side * width / 2, y, (from + to) / 2), new(.014f, height, to - from), colour, .005f, jitter: 0);
    }

    /// <summary>Cooling slots on both sides.</summary>
    public static void Vents(this MeshBuilder m, float from, int count, float y, float width, uint colour, float height = .05f)
    {
        for (int i = 0; i < count; i++)
            foreach (int side in Sides)
                m.Metal().Box(new(side * width / 2, y, from + i * .085f), new(.012f, height, .045f), colour, .004f, pitch: -14, jitter: 0);
    }

    /// <summary>A cartridge between thumb and fingers, in the space of the hand that holds it.</summary>
    public static Mesh Cartridge(float radius, float length, uint colour, int count = 1)
    {
        var m = new MeshBuilder();
        for (int i = 0; i < count; i++)
        {
            float x = (i - (count - 1) / 2f) * radius * 2.2f;
            m.Barrel(.1f, .1f + length, radius, 0, colour, x, 8);
            m.Barrel(.085f, .12f, radius * 1.12f, 0, Palette.Amber, x, 8);
        }
        return m.Build();
    }

    /// <summary>A rail for sights.</summary>
    public static void Rail(this MeshBuilder m, float from, float to, float y, uint colour)
    {
        m.Block(from, to, .05f, .025f, y, colour);
        for (float z = from + .025f; z < to; z += .06f)
            m.Metal().Box(new(0, y + .018f, z), new(.058f, .02f, .03f), colour, .005f, jitter: 0);
    }

    /// <summary>Iron sights.</summary>
    public static void IronSight(this MeshBuilder m, float back, float front, float y, uint colour, uint light)
    {
        foreach (int side in Sides) m.Metal().Box(new(side * .026f, y + .03f, back), new(.02f, .06f, .04f), colour, .006f, jitter: 0);
        m.Metal().Box(new(0, y + .026f, front), new(.02f, .052f, .045f), colour, .006f, jitter: 0);
        m.Of(Surface.Plaster, .2f, .9f).Box(new(0, y + .04f, front - .026f), new(.013f, .013f, .008f), light, .002f, jitter: 0);
    }

    /// <summary>A red dot sight. The dot is 0.09 above y.</summary>
    public static void DotSight(this MeshBuilder m, float z, float y, GunColours colours)
    {
        m.Block(z - .09f, z + .09f, .08f, .045f, y + .015f, colours.Metal);
        foreach (int side in Sides)
            using (m.Place(new Vector3(side * .056f, y, 0)))
                m.Plate(.02f, colours.Metal, (z - .03f, 0), (z - .015f, .135f), (z + .045f, .135f), (z + .07f, 0));
        m.Block(z - .017f, z + .047f, .132f, .02f, y + .137f, colours.Metal);
        m.Of(Surface.Plaster, .2f, 1).Box(new(0, y + .09f, z + .03f), new(.009f, .009f, .004f), colours.Light, .001f, jitter: 0);
    }

    /// <summary>A telescopic sight centred at y.</summary>
    public static void Scope(this MeshBuilder m, float from, float to, float y, GunColours colours, float radius = .05f)
    {
        m.Barrel(from + .1f, to - .14f, radius * .72f, y, colours.Metal);
        m.Barrel(from, from + .12f, radius, y, colours.Metal);
        m.Barrel(to - .17f, to, radius * 1.25f, y, colours.Metal);
        m.Of(Surface.Plaster, .9f, .35f).Box(new(0, y, to - .045f), new(radius * 1.2f, radius * 1.2f, .01f), colours.Light, .004f, roll: 45,
            jitter: 0);
        float middle = (from + to) / 2;
        m.Block(middle - .03f, middle + .03f, .04f, .04f, y + radius, colours.Accent);
        foreach (float z in (ReadOnlySpan<float>)[middle - .12f, middle + .1f])
            m.Block(z - .025f, z + .025f, radius * 1.7f, radius * 2.1f, y - radius * .35f, colours.Metal);
    }
}
