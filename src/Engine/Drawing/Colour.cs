using System.Numerics;

namespace Engine.Drawing;

/// <summary>Packed sRGB colours: red in the lowest byte, then green, blue and alpha; not premultiplied.</summary>
public static class Colour
{
    public const uint White = 0xffffffff;
    public const uint Clear = 0;

    /// <summary>Creates a colour from 0xRRGGBB.</summary>
    public static uint Hex(uint rgb, float alpha = 1) =>
        (rgb >> 16 & 255) | (rgb & 0xff00) | (rgb & 255) << 16 | (uint)(Math.Clamp(alpha, 0, 1) * 255 + .5f) << 24;

    public static uint WithAlpha(uint colour, float alpha) =>
        (colour & 0xffffff) | (uint)(Math.Clamp(alpha, 0, 1) * (colour >> 24) + .5f) << 24;

    /// <summary>Multiplies the brightness: above 1 is brighter, below 1 darker.</summary>
    public static uint Shade(uint colour, float factor)
    {
        uint Part(int shift) => (uint)Math.Clamp((colour >> shift & 255) * factor, 0, 255) << shift;
        return Part(0) | Part(8) | Part(16) | (colour & 0xff000000);
    }

    public static uint Mix(uint a, uint b, float t)
    {
        uint Part(int shift) => (uint)((a >> shift & 255) * (1 - t) + (b >> shift & 255) * t + .5f) << shift;
        return Part(0) | Part(8) | Part(16) | Part(24);
    }

    /// <summary>Converts a colour to linear RGB, for lights and tints.</summary>
    public static Vector3 Linear(uint colour)
    {
        static float Part(uint c) => MathF.Pow((c & 255) / 255f, 2.2f);
        return new(Part(colour), Part(colour >> 8), Part(colour >> 16));
    }
}
