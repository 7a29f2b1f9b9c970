using System.Numerics;

namespace Engine.Interface;

/// <summary>
/// A screen full of elements. Its units are those of a 1280x720 window; a larger window shows the same at a larger size, a
/// wider one has more room at the sides. Canvases are drawn in their order.
/// </summary>
public sealed class Canvas(string name, int order = 0) : Element(name)
{
    static readonly Vector2 reference = new(1280, 720);

    public int Order { get; } = order;

    /// <summary>Elements that stand over others and have the keys, like a question over a menu, are on a canvas of a higher order.</summary>
    public Vector2 Extent { get; private set; } = reference;
    public float PixelsPerUnit { get; private set; } = 1;

    protected override void OnActiveChanged()
    {
        base.OnActiveChanged();
        if (ActiveInHierarchy) World.Current.Interface.Add(this); else World.Current.Interface.Take(this);
    }

    internal void LayOut(Vector2 window)
    {
        PixelsPerUnit = Math.Max(.2f, Math.Min(window.X / reference.X, window.Y / reference.Y));
        Extent = window / PixelsPerUnit;
        Arrange(new(0, 0, Extent.X, Extent.Y));
    }

    /// <summary>Fills the list with all that shows, in pixels of the window.</summary>
    public void Paint(DrawList list, Vector2 window)
    {
        list.Begin(PixelsPerUnit, new(0, 0, window.X, window.Y));
        DrawAll(list);
    }
}
