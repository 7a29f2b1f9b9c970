using System.Numerics;
using Engine.Drawing;

namespace Engine.Interface;

/// <summary>A box with a look: panels, bars, lines.</summary>
public class Box(Look look = default) : Element
{
    public Look Look { get; set; } = look;

    protected override void Draw(DrawList list) => list.Box(Area, Look);
}

/// <summary>A sprite by name, drawn at the size it is shown. An unknown one is an empty picture.</summary>
public sealed class Picture(string sprite = "", uint tint = Colour.White) : Element
{
    public string Sprite { get; set; } = sprite;
    public uint Tint { get; set; } = tint;

    /// <summary>Stays in proportion inside its area.</summary>
    public bool Square { get; init; } = true;

    protected override void Draw(DrawList list)
    {
        var area = Area;
        if (Square)
        {
            float side = Math.Min(area.Width, area.Height);
            area = new(area.X + (area.Width - side) / 2, area.Y + (area.Height - side) / 2, side, side);
        }
        list.Sprite(area, Sprite, Tint);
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
    float shown = 1;

    public float Share { get; set; } = 1;
    public Look Full { get; set; } = full;

    protected override void Draw(DrawList list)
    {
        shown += (Share - shown) * (1 - MathF.Exp(-14 * World.Current.RealFrameTime));
        list.Box(Area, ground);
        var inside = Area.Shrunk(1.5f);
        if (shown > .005f) list.Box(inside with { Width = Math.Max(inside.Height, inside.Width * Math.Min(1, shown)) }, Full);
    }
}
