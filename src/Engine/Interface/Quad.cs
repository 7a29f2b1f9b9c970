using System.Numerics;

namespace Engine.Interface;

/// <summary>A rectangle with its origin at the top left.</summary>
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public Vector2 TopLeft => new(X, Y);
    public Vector2 Size => new(Width, Height);
    public Vector2 Centre => new(X + Width / 2, Y + Height / 2);
    public bool Contains(Vector2 p) => p.X >= X && p.Y >= Y && p.X < X + Width && p.Y < Y + Height;
    public Rect Inset(float by) => new(X + by, Y + by, Width - 2 * by, Height - 2 * by);

    public Rect Intersect(in Rect other)
    {
        float x = Math.Max(X, other.X), y = Math.Max(Y, other.Y);
        return new(x, y, Math.Max(0, Math.Min(X + Width, other.X + other.Width) - x),
            Math.Max(0, Math.Min(Y + Height, other.Y + other.Height) - y));
    }

    public static Rect Around(Vector2 centre, Vector2 size) => new(centre.X - size.X / 2, centre.Y - size.Y / 2, size.X, size.Y);
}

/// <summary>Style of a box, with a gradient from top to bottom. The default is invisible.</summary>
public readonly record struct BoxStyle(uint Top, uint Bottom = 0, float Radius = 0, uint Border = 0, float BorderWidth = 0,
    float Shadow = 0);

public enum QuadKind : byte { Box, Glyph, Picture, Sprite, Ring }

/// <summary>A single draw command, in window pixels.</summary>
public struct Quad
{
    public QuadKind Kind;

    /// <summary>Rectangle before rotation around its centre. For glyphs, only the position counts: the start of the baseline.</summary>
    public Rect Area;

    /// <summary>Clip rectangle, with rounded corners of <see cref="ClipRadius"/>.</summary>
    public Rect Clip;
    public float ClipRadius;

    public uint Top, Bottom, Border;
    public float Radius, BorderWidth, Softness;

    /// <summary>Clockwise rotation in radians.</summary>
    public float Rotation;

    /// <summary>Visible fraction of a ring or sprite, clockwise from the top.</summary>
    public float Fraction;

    /// <summary>Font index of a glyph. Glyph is its number in the font.</summary>
    public int Font;
    public ushort Glyph;
    public float PixelSize;

    /// <summary>
    /// Scale between the rasterized and the displayed size of a glyph or sprite. Only differs from 1 while it is animated.
    /// </summary>
    public float Stretch;

    /// <summary>Name of a sprite, or a <see cref="Drawing.RenderTarget"/>.</summary>
    public object? Source;
}
