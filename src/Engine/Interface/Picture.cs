using Engine.Drawing;
using SkiaSharp;

namespace Engine.Interface;

/// <summary>
/// A vector image drawn by code on a canvas of the given size. Rasterized once for each size in which it is shown. Content
/// registers sprites by name.
/// </summary>
public sealed record Sprite(Action<SKCanvas> Paint, float Width = 100, float Height = 100)
{
    /// <summary>Maximum raster size in pixels. Larger images are scaled up.</summary>
    public float MaxPixels { get; init; } = 1000;
}

/// <summary>A filled rectangle for panels, bars and lines.</summary>
public class Box(BoxStyle style = default) : Element
{
    public BoxStyle Style { get; set; } = style;

    protected override void Draw(DrawList list) => list.Box(Area, Style);
}

/// <summary>Shows a sprite by name. An empty name shows nothing.</summary>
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
            CheckSprite();
        }
    } = sprite;

    public uint Tint { get; set; } = tint;

    /// <summary>Visible fraction, as a clockwise sector from the top.</summary>
    public float Fraction { get; set; } = 1;

    /// <summary>Stretches the sprite to the area and ignores its aspect ratio.</summary>
    public bool Stretched { get; init; }

    /// <summary>Fills the area and keeps the aspect ratio; the overflow is cropped.</summary>
    public bool Covers { get; init; }

    protected override void OnActiveChanged()
    {
        base.OnActiveChanged();
        CheckSprite();
    }

    /// <summary>Logs an error if the sprite doesn't exist, also in tests and automated runs, which don't draw.</summary>
    void CheckSprite()
    {
        if (Sprite.Length > 0 && ActiveInHierarchy && !Resources.IsRegistered<Sprite>(Sprite))
            World.Current.Log.Error($"There is no sprite called \"{Sprite}\".");
    }

    protected override void Draw(DrawList list)
    {
        if (aspect == 0) aspect = Resources.TryLoad<Sprite>(Sprite) is { } found ? found.Width / found.Height : 1;
        var area = Area;
        if (!Stretched)
        {
            float high = area.Height * aspect, width = Covers ? Math.Max(area.Width, high) : Math.Min(area.Width, high);
            area = Rect.Around(area.Centre, new(width, width / aspect));
        }
        list.Sprite(area, Sprite, Tint, Fraction);
    }
}

/// <summary>Shows the image of a camera's render target.</summary>
public sealed class CameraPicture(RenderTarget target) : Element
{
    protected override void Draw(DrawList list) => list.Picture(Area, target);
}

/// <summary>A circular progress bar, clockwise from the top.</summary>
/// <param name="outline">Width by which the background is visible on both sides, for rings in front of the scene.</param>
public sealed class ProgressRing(uint colour, float width = 5, uint background = 0x30ffffff, float outline = 0) : Element
{
    public float Progress { get; set; } = 1;
    public uint Tint { get; set; } = colour;

    protected override void Draw(DrawList list)
    {
        list.Ring(Area.Inset(-outline), width + 2 * outline, 1, background);
        list.Ring(Area, width, Progress, Tint);
    }
}

/// <summary>A horizontal progress bar.</summary>
public sealed class ProgressBar(BoxStyle filled, BoxStyle background) : Element
{
    float shown = -1;

    public float Progress { get; set; } = 1;
    public BoxStyle Filled { get; set; } = filled;

    protected override void Draw(DrawList list)
    {
        shown = shown < 0 ? Progress : Smoothing.Approach(shown, Progress, 14, World.Current.RealFrameTime);
        list.Box(Area, background);
        var inside = Area.Inset(1.5f);
        if (shown > .005f)
            list.Box(inside with { Width = Math.Max(Math.Min(inside.Height, inside.Width), inside.Width * Math.Min(1, shown)) }, Filled);
    }
}
