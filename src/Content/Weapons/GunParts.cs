using System.Numerics;
using Engine.Drawing;

namespace Content.Weapons;

/// <summary>The pieces that guns are put together from, along z: chunky, so that each is known by its outline. In units.</summary>
static class GunParts
{
    public static readonly uint
        Body = Colour.Hex(0xe4e0d6), Dark = Colour.Hex(0x2a303d), Steel = Colour.Hex(0x8b96a8), Grip = Colour.Hex(0x4a3f3a), Wood = Colour.Hex(0x9a6a42),
        Glow = Colour.Hex(0x8ff4ff), Amber = Colour.Hex(0xffb04a);

    /// <summary>A rounded block from z to z.</summary>
    public static void Block(this MeshBuilder m, float from, float to, float width, float height, float y, uint colour, float pitch = 0) =>
        m.Of(Surface.Metal, .45f).Box(new(0, y, (from + to) / 2), new(width, height, to - from), colour, Math.Min(width, height) * .22f, pitch: pitch, jitter: 0);

    public static void Barrel(this MeshBuilder m, float from, float to, float radius, float y, uint colour, float x = 0)
    {
        using var _ = m.Place(Matrix4x4.CreateRotationX(MathF.PI / 2) * Matrix4x4.CreateTranslation(x, y, from));
        float length = to - from;
        m.Of(Surface.Metal, .6f).Lathe(default, [(0, 0), (radius, 0), (radius, length), (radius * .6f, length), (radius * .6f, length - .04f), (0, length - .04f)], 10, colour);
    }

    public static void Handle(this MeshBuilder m, float z, float y, uint colour) =>
        m.Of(Surface.Planks, .3f).Box(new(0, y - .16f, z), new(.11f, .34f, .16f), colour, .03f, pitch: -16, jitter: 0);

    public static void Light(this MeshBuilder m, Vector3 at, Vector3 size, uint colour) =>
        m.Of(Surface.Plaster, .2f, .8f).Box(at, size, colour, .006f, jitter: 0);

    public static void Sight(this MeshBuilder m, float z, float y)
    {
        m.Block(z - .09f, z + .09f, .07f, .05f, y, Dark);
        m.Of(Surface.Metal, .4f).Box(new(-.045f, y + .07f, z), new(.018f, .11f, .1f), Dark, .006f);
        m.Box(new(.045f, y + .07f, z), new(.018f, .11f, .1f), Dark, .006f);
        m.Box(new(0, y + .125f, z), new(.108f, .018f, .1f), Dark, .006f);
    }
}
