using System.Numerics;
using Engine.Drawing;

namespace Engine.Interface;

/// <summary>
/// Root of a screen's elements. Units are those of a 1280x720 window: larger windows scale the content up, and wider ones show
/// more at the sides. Canvases are drawn in order; the last one receives pointer events first.
/// </summary>
public sealed class Canvas(string name, int order = 0) : Element(name)
{
    const float MinFontPixels = 8.5f;
    static readonly Vector2 reference = new(1280, 720);

    public int Order { get; } = order;

    /// <summary>Visible size in units: at least 1280 by 720.</summary>
    public Vector2 Extent { get; private set; } = reference;
    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>Minimum visible size in a portrait window. The default is the same as in landscape.</summary>
    public Vector2? PortraitSize { get; init; }

    /// <summary>Minimum text size in units, which keeps text readable in small windows.</summary>
    public float MinFontSize { get; private set; }

    static void InvalidateTexts(SceneObject parent)
    {
        foreach (var child in parent.Children)
        {
            if (child is Label label) label.InvalidateText();
            InvalidateTexts(child);
        }
    }

    protected override void OnActiveChanged()
    {
        base.OnActiveChanged();
        if (ActiveInHierarchy) World.Current.Interface.Add(this); else World.Current.Interface.Remove(this);
    }

    internal void LayOut(Vector2 window)
    {
        var min = window.Y > window.X ? PortraitSize ?? reference : reference;
        PixelsPerUnit = Math.Max(.2f, Math.Min(window.X / min.X, window.Y / min.Y));
        Extent = window / PixelsPerUnit;
        if (MinFontSize != (MinFontSize = MinFontPixels / PixelsPerUnit)) InvalidateTexts(this);
        const int mostPasses = 4;                                 // the height of wrapped text is only known once its width is
        for (int i = 0; i < mostPasses && (i == 0 || NeedsLayout); i++) Arrange(new(0, 0, Extent.X, Extent.Y));
    }

    /// <summary>Fills the list with everything visible, in window pixels.</summary>
    public void Paint(DrawList list, Vector2 window)
    {
        list.Begin(PixelsPerUnit, new(0, 0, window.X, window.Y));
        DrawAll(list);
    }

    /// <summary>
    /// Converts a world point to canvas coordinates, and returns its distance in front of the camera: negative behind it.
    /// </summary>
    public (Vector2 Place, float Ahead) FromWorld(Camera camera, Vector3 point)
    {
        var seen = camera.ToViewport(point);
        return (new(seen.X * Extent.X, (1 - seen.Y) * Extent.Y), seen.Z);
    }
}

/// <summary>
/// An element that follows an object in the scene, such as a name plate. Its lower edge is at the point above the object. Hidden
/// while the object is destroyed, inactive, too far away or behind the camera.
/// </summary>
public sealed class WorldAnchor : Element
{
    public WorldAnchor(SceneObject target, Vector3 above = default)
    {
        (Target, Above) = (target, above);
        AnchorMin = AnchorMax = default;
        Pivot = new(.5f, 1);
    }

    public SceneObject Target { get; set; }
    public Vector3 Above { get; set; }

    /// <summary>Maximum distance at which it is shown.</summary>
    public float MaxDistance { get; init; } = 150;

    protected override void OnActiveChanged()
    {
        base.OnActiveChanged();
        if (ActiveInHierarchy) World.Current.Interface.Add(this); else World.Current.Interface.Remove(this);
    }

    internal void Follow(Camera? camera)
    {
        bool isVisible = camera.Exists() && Target.Exists() && Target.ActiveInHierarchy;
        var (position, ahead) = isVisible && Canvas is { } canvas ? canvas.FromWorld(camera!, Target.Position + Above) : default;
        Alpha = ahead > 0 && ahead < MaxDistance ? 1 : 0;
        if (Alpha > 0) LocalPosition = new(position, 0);
    }
}
