using System.Numerics;

namespace Engine.Interface;

/// <summary>A rectangle, from the left and from the top.</summary>
public readonly record struct Area(float X, float Y, float Width, float Height)
{
    public Vector2 Corner => new(X, Y);
    public Vector2 Size => new(Width, Height);
    public Vector2 Centre => new(X + Width / 2, Y + Height / 2);
    public bool Contains(Vector2 p) => p.X >= X && p.Y >= Y && p.X < X + Width && p.Y < Y + Height;
    public Area Shrunk(float by) => new(X + by, Y + by, Width - 2 * by, Height - 2 * by);

    public Area Common(in Area other)
    {
        float x = Math.Max(X, other.X), y = Math.Max(Y, other.Y);
        return new(x, y, Math.Max(0, Math.Min(X + Width, other.X + other.Width) - x),
            Math.Max(0, Math.Min(Y + Height, other.Y + other.Height) - y));
    }

    public static Area Around(Vector2 centre, Vector2 size) => new(centre.X - size.X / 2, centre.Y - size.Y / 2, size.X, size.Y);
}

/// <summary>How a box looks. Zero is nothing. Sideways, the first colour is the left one.</summary>
public readonly record struct Look(uint Top, uint Bottom = 0, float Radius = 0, uint Border = 0, float BorderWidth = 0, float Shadow = 0,
    bool Sideways = false);

public enum QuadKind : byte { Box, Glyph, Picture, Sprite, Ring }

/// <summary>One thing to draw, in pixels of the window.</summary>
public struct Quad
{
    public QuadKind Kind;

    /// <summary>Where it is before it turns about its middle. Of a glyph only the corner counts: it is where its baseline begins.</summary>
    public Area Area;

    /// <summary>Nothing shows outside this, nor beyond its rounded corners.</summary>
    public Area Clip;
    public float ClipRadius;

    public uint Top, Bottom, Border;
    public bool Sideways;
    public float Radius, BorderWidth, Softness;

    /// <summary>In radians, clockwise.</summary>
    public float Turned;

    /// <summary>How much of a ring or a sprite is there, clockwise from the top.</summary>
    public float Share;

    /// <summary>For a glyph its font and number, and the size in pixels in which it is painted.</summary>
    public int Font;
    public ushort Glyph;
    public float PixelSize;

    /// <summary>How much larger than painted a glyph or a sprite is shown: 1 but for things that grow or shrink just now.</summary>
    public float Stretch;

    /// <summary>A sprite's name or a <see cref="Drawing.RenderTarget"/>.</summary>
    public object? Source;
}
