using System.Numerics;
using Engine.Drawing;

namespace Engine.Interface;

/// <summary>A rectangle, from the left and from the top.</summary>
public readonly record struct Area(float X, float Y, float Width, float Height)
{
    public Vector2 Centre => new(X + Width / 2, Y + Height / 2);
    public bool Contains(Vector2 p) => p.X >= X && p.Y >= Y && p.X < X + Width && p.Y < Y + Height;
    public Area Shrunk(float by) => new(X + by, Y + by, Width - 2 * by, Height - 2 * by);

    public Area Common(in Area other)
    {
        float x = Math.Max(X, other.X), y = Math.Max(Y, other.Y);
        return new(x, y, Math.Max(0, Math.Min(X + Width, other.X + other.Width) - x), Math.Max(0, Math.Min(Y + Height, other.Y + other.Height) - y));
    }
}

/// <summary>How a box looks. Zero is nothing.</summary>
public readonly record struct Look(uint Top, uint Bottom = 0, float Radius = 0, uint Border = 0, float BorderWidth = 0, float Shadow = 0);

public enum QuadKind : byte { Box, Glyph, Picture, Sprite, Ring }

/// <summary>One thing to draw, in pixels of the window.</summary>
public struct Quad
{
    public QuadKind Kind;
    public Area Area, Clip;
    public uint Top, Bottom, Border;
    public float Radius, BorderWidth, Softness, Turned;

    /// <summary>How much of a ring is there, clockwise from the top.</summary>
    public float Share;

    /// <summary>For a glyph its font, number and pixel size.</summary>
    public int Font;
    public ushort Glyph;
    public float PixelSize;

    /// <summary>A sprite's name or a <see cref="RenderTarget"/>.</summary>
    public object? Source;
}

/// <summary>What the interface wants drawn, from back to front. Filled anew each frame into the same array.</summary>
public sealed class DrawList
{
    Quad[] quads = new Quad[1024];
    float scale = 1, alpha = 1, turned;
    Vector2 origin;
    Area clip;

    public int Count { get; private set; }
    public ReadOnlySpan<Quad> Quads => quads.AsSpan(0, Count);

    /// <summary>How many pixels a unit of the canvas is.</summary>
    public float Scale => scale;

    internal void Begin(float pixelsPerUnit, Area window)
    {
        (Count, scale, alpha, origin, clip, turned) = (0, pixelsPerUnit, 1, default, window, 0);
    }

    // ---- the place that elements draw in ----

    internal readonly record struct State(float Scale, float Alpha, Vector2 Origin, Area Clip, float Turned);

    internal State Enter(Vector2 move, float grow, Vector2 about, float opacity, float turn)
    {
        var before = new State(scale, alpha, origin, clip, turned);
        origin += (move + about * (1 - grow)) * scale;
        scale *= grow;
        alpha *= opacity;
        turned += turn;
        return before;
    }

    internal void Leave(in State before) => (scale, alpha, origin, clip, turned) = before;

    internal void Clip(in Area area) => clip = clip.Common(ToPixels(area));

    Area ToPixels(in Area a) => new(origin.X + a.X * scale, origin.Y + a.Y * scale, a.Width * scale, a.Height * scale);

    bool Visible => alpha > .004f && clip.Width > 0 && clip.Height > 0;

    ref Quad Next(QuadKind kind, in Area area)
    {
        if (Count == quads.Length) Array.Resize(ref quads, Count * 2);
        ref var q = ref quads[Count++];
        q = default;
        (q.Kind, q.Area, q.Clip, q.Turned) = (kind, ToPixels(area), clip, turned);
        return ref q;
    }

    uint Faded(uint colour) => Colour.WithAlpha(colour, alpha);

    // ---- what there is to draw ----

    public void Box(in Area area, in Look look)
    {
        if (!Visible) return;
        if (look.Shadow > 0)
        {
            ref var s = ref Next(QuadKind.Box, area with { Y = area.Y + look.Shadow * .25f });
            s.Top = s.Bottom = Faded(0x70180c06);
            (s.Radius, s.Softness) = ((look.Radius + look.Shadow * .3f) * scale, look.Shadow * scale);
        }
        if ((look.Top | look.Bottom | look.Border) >> 24 == 0) return;
        ref var q = ref Next(QuadKind.Box, area);
        (q.Top, q.Bottom) = (Faded(look.Top), Faded(look.Bottom == 0 ? look.Top : look.Bottom));
        (q.Border, q.Radius, q.BorderWidth) = (Faded(look.Border), look.Radius * scale, look.BorderWidth * scale);
    }

    /// <summary>From the left end of the baseline.</summary>
    public void Text(TextLine line, Vector2 at, float size, uint colour, bool shadowed = false)
    {
        if (!Visible) return;
        float pixels = MathF.Max(4, MathF.Round(size * scale));
        for (int pass = shadowed ? 0 : 1; pass < 2; pass++)
        {
            uint ink = Faded(pass == 0 ? Colour.WithAlpha(0xc0140a05, (colour >> 24) / 255f) : colour);
            float down = pass == 0 ? Math.Max(1, scale * 1.2f) : 0;
            foreach (ref readonly var glyph in line.Glyphs.AsSpan())
            {
                ref var q = ref Next(QuadKind.Glyph, new(at.X + glyph.X, at.Y + glyph.Y, 0, 0));
                q.Area = q.Area with { Y = q.Area.Y + down };
                (q.Font, q.Glyph, q.PixelSize, q.Top, q.Bottom) = (glyph.Font, glyph.Id, pixels, ink, ink);
            }
        }
    }

    public void Sprite(in Area area, string name, uint tint)
    {
        if (!Visible || name.Length == 0) return;
        ref var q = ref Next(QuadKind.Sprite, area);
        (q.Source, q.Top, q.Bottom) = (name, Faded(tint), Faded(tint));
    }

    public void Picture(in Area area, RenderTarget target, float radius = 0, uint border = 0, float borderWidth = 0)
    {
        if (!Visible) return;
        ref var q = ref Next(QuadKind.Picture, area);
        (q.Source, q.Top, q.Bottom) = (target, Faded(Colour.White), Faded(Colour.White));
        (q.Radius, q.Border, q.BorderWidth) = (radius * scale, Faded(border), borderWidth * scale);
    }

    /// <summary>Part of a ring, clockwise from the top.</summary>
    public void Ring(in Area area, float width, float share, uint colour)
    {
        if (!Visible || share <= 0) return;
        ref var q = ref Next(QuadKind.Ring, area);
        (q.Share, q.BorderWidth, q.Top, q.Bottom, q.Radius) = (Math.Min(1, share), width * scale, Faded(colour), Faded(colour), area.Width / 2 * scale);
    }
}
