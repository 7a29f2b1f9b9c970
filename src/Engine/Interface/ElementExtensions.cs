using System.Numerics;

namespace Engine.Interface;

/// <summary>Extension methods to place elements.</summary>
public static class ElementExtensions
{
    /// <summary>Places an element of fixed size relative to a point of the parent: (0,0) is the top left, (1,1) the bottom right.</summary>
    public static T At<T>(this T e, float anchorX, float anchorY, float x = 0, float y = 0, float width = 0,
        float height = 0) where T : Element
    {
        e.AnchorMin = e.AnchorMax = e.Pivot = new(anchorX, anchorY);
        e.Offset = new(x, y);
        if (width > 0 || height > 0) e.Size = new(width, height);
        return e;
    }

    /// <summary>Fills the parent, except for a margin.</summary>
    public static T Fill<T>(this T e, float edge = 0) where T : Element => e.Fill(edge, edge, edge, edge);

    public static T Fill<T>(this T e, float left, float top, float right, float bottom) where T : Element
    {
        (e.AnchorMin, e.AnchorMax, e.Pivot) = (default, Vector2.One, new(.5f));
        (e.Offset, e.Size) = (new((left - right) / 2, (top - bottom) / 2), new(-left - right, -top - bottom));
        return e;
    }

    /// <summary>Spans the parent's width, except for margins, at its top (0), middle (.5) or bottom (1).</summary>
    public static T Across<T>(this T e, float anchorY, float y, float height, float left = 0, float right = 0) where T : Element
    {
        (e.AnchorMin, e.AnchorMax, e.Pivot) = (new(0, anchorY), new(1, anchorY), new(.5f, anchorY));
        (e.Offset, e.Size) = (new((left - right) / 2, y), new(-left - right, height));
        return e;
    }

    /// <summary>Spans the parent's height, except for margins, at its left (0), middle (.5) or right (1).</summary>
    public static T Down<T>(this T e, float anchorX, float x, float width, float top = 0, float bottom = 0) where T : Element
    {
        (e.AnchorMin, e.AnchorMax, e.Pivot) = (new(anchorX, 0), new(anchorX, 1), new(anchorX, .5f));
        (e.Offset, e.Size) = (new(x, (top - bottom) / 2), new(width, -top - bottom));
        return e;
    }

    /// <summary>Marks a control that spends something, sends something or leaves: <see cref="Element.IsConsequential"/>.</summary>
    public static T Consequential<T>(this T e) where T : Element
    {
        e.IsConsequential = true;
        return e;
    }

    public static T Sized<T>(this T e, float width, float height) where T : Element
    {
        e.Size = new(width, height);
        return e;
    }

    public static T Named<T>(this T e, string name) where T : SceneObject
    {
        e.Name = name;
        return e;
    }

    public static T Growing<T>(this T e, float share = 1) where T : Element
    {
        e.Grow = share;
        return e;
    }

    public static T With<T>(this T e, params ReadOnlySpan<Element> children) where T : Element
    {
        foreach (var c in children) e.Add(c);
        return e;
    }

    public static T Hidden<T>(this T e) where T : SceneObject
    {
        e.Active = false;
        return e;
    }

    public static T Faded<T>(this T e, float alpha) where T : Element
    {
        e.Alpha = alpha;
        return e;
    }
}
