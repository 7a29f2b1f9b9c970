using Engine.Drawing;
using SkiaSharp;

namespace Engine.Interface;

/// <summary>
/// A picture drawn by code, on a canvas of its own units; it is painted anew for each size in which it is shown. Content offers
/// one under each sprite's name.
/// </summary>
public sealed record Sprite(Action<SKCanvas> Paint, float Width = 100, float Height = 100)
{
    /// <summary>More pixels than this show nothing new: it is stretched.</summary>
    public float Most { get; init; } = 1000;
}

/// <summary>A box with a look: panels, bars, lines.</summary>
public class Box(Look look = default) : Element
{
    public Look Look { get; set; } = look;

    protected override void Draw(DrawList list) => list.Box(Area, Look);
}

/// <summary>A sprite by name. An unknown one is an empty picture.</summary>
public sealed class Picture(string sprite = "", uint tint = Colour.White) : Element
{
    float aspect;

    public string Sprite
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            aspect = 0;
        }
    } = sprite;

    public uint Tint { get; set; } = tint;

    /// <summary>How much of it is there, as a clock's hand would uncover it.</summary>
    public float Share { get; set; } = 1;

    /// <summary>Fills its area whatever its proportions.</summary>
    public bool Stretched { get; init; }

    /// <summary>Fills its area and keeps its proportions: what doesn't fit is beyond the edges.</summary>
    public bool Covers { get; init; }

    protected override void Draw(DrawList list)
    {
        if (aspect == 0) aspect = Resources.Load<Sprite>(Sprite) is { } found ? found.Width / found.Height : 1;
        var area = Area;
        if (!Stretched)
        {
            float high = area.Height * aspect, width = Covers ? Math.Max(area.Width, high) : Math.Min(area.Width, high);
            area = Area.Around(area.Centre, new(width, width / aspect));
        }
        list.Sprite(area, Sprite, Tint, Share);
    }
}

/// <summary>What a camera sees, as a picture.</summary>
public sealed class CameraPicture(RenderTarget target, float radius = 0, uint border = 0, float borderWidth = 0) : Element
{
    protected override void Draw(DrawList list) => list.Picture(Area, target, radius, border, borderWidth);
}

/// <summary>A ring that fills clockwise.</summary>
public sealed class Dial(uint colour, float width = 5, uint ground = 0x30ffffff) : Element
{
    public float Share { get; set; } = 1;
    public uint Ink { get; set; } = colour;

    protected override void Draw(DrawList list)
    {
        list.Ring(Area, width, 1, ground);
        list.Ring(Area, width, Share, Ink);
    }
}

/// <summary>A bar that fills from the left.</summary>
public sealed class Bar(Look full, Look ground) : Element
{
    float shown = -1;

    public float Share { get; set; } = 1;
    public Look Full { get; set; } = full;

    protected override void Draw(DrawList list)
    {
        shown = shown < 0 ? Share : shown + (Share - shown) * (1 - MathF.Exp(-14 * World.Current.RealFrameTime));
        list.Box(Area, ground);
        var inside = Area.Shrunk(1.5f);
        if (shown > .005f)
            list.Box(inside with { Width = Math.Max(Math.Min(inside.Height, inside.Width), inside.Width * Math.Min(1, shown)) }, Full);
    }
}
