using System.Numerics;

namespace Engine.Interface;

/// <summary>Input events of an element, and hit testing.</summary>
public partial class Element
{
    protected internal virtual void OnPointerEntered() { }
    protected internal virtual void OnPointerLeft() { }

    /// <summary>Called when the element is pressed. Positions are in the space of <see cref="Area"/>.</summary>
    protected internal virtual void OnPressed(Vector2 at) { }
    protected internal virtual void OnDragged(Vector2 at, Vector2 by) { }

    /// <summary>Called when a press ends. Inside is true if it was released over the element and not after a drag.</summary>
    protected internal virtual void OnReleased(Vector2 at, bool inside) { }

    /// <summary>Called for the mouse wheel. Returns true to consume the event.</summary>
    protected internal virtual bool OnWheel(float turns) => false;

    /// <summary>Called for Enter, or A on a gamepad, while the element has the focus.</summary>
    protected internal virtual void OnActivated() { }

    /// <summary>Called for direction keys while the element has the focus. Returns true to consume the event, as a slider does.</summary>
    protected internal virtual bool OnDirection(Vector2 direction) => false;
    protected internal virtual void OnTyped(char letter) { }

    /// <summary>Called for other keys while the element has the focus. Returns true to consume the event.</summary>
    protected internal virtual bool OnKey(Input.Key key) => false;
    protected internal virtual void OnFocusLeft() { }

    // ---- press filter ----

    /// <summary>Time from which the element responds. Earlier presses were meant for something else.</summary>
    internal double ReadyAt { get; private set; }

    /// <summary>
    /// Whether <see cref="PressGuard"/> filters presses. Off for controls where any press is fine, such as text fields and
    /// sliders.
    /// </summary>
    protected internal virtual bool IsGuarded => !KeepsDrag;

    /// <summary>
    /// Call this when a control takes on another action. Presses that began earlier are ignored. If the control is consequential,
    /// it also loses the focus.
    /// </summary>
    public void ChangeAction()
    {
        IgnoreEarlierPresses();
        if (IsConsequential && World.Current.Interface.Focus == this) World.Current.Interface.SetFocus(null);
    }

    /// <summary>Call this when pressing the control again would do something that players may not expect, such as paying twice.</summary>
    public void IgnoreEarlierPresses() => ReadyAt = World.Current.Interface.Guard.ReadyAfter();

    // ---- transform ----

    float Angle => LocalRotation.IsIdentity ? 0 : 2 * MathF.Atan2(LocalRotation.Z, LocalRotation.W);

    bool IsUntransformed => LocalPosition == Vector3.Zero && LocalScale.X == 1 && LocalRotation.IsIdentity;

    /// <summary>Transform from the element's space to its parent's.</summary>
    Matrix3x2 ToParent
    {
        get
        {
            var middle = Area.Centre;
            return Matrix3x2.CreateTranslation(-middle) * Matrix3x2.CreateScale(LocalScale.X) * Matrix3x2.CreateRotation(Angle)
                * Matrix3x2.CreateTranslation(middle + new Vector2(LocalPosition.X, LocalPosition.Y));
        }
    }

    Vector2 FromParent(Vector2 p) =>
        IsUntransformed ? p : Matrix3x2.Invert(ToParent, out var inward) ? Vector2.Transform(p, inward) : new(float.NaN);

    /// <summary>Hit test: the topmost element at a point that receives pointer events.</summary>
    internal Element? At(Vector2 p)
    {
        if (!ActiveInHierarchy || Alpha <= 0 || !Enabled) return null;
        p = FromParent(p);
        if (Clips && !Area.Contains(p)) return null;
        Element? found = null;
        foreach (var child in Children) if (child is Element e && e.At(p) is { } hit) found = hit;
        if (found is not null || !Area.Contains(p)) return found;
        if (MainControl is { EnabledInHierarchy: true, IsConsequential: false, KeepsDrag: false } control) return control;
        return ReceivesPointer ? this : null;
    }

    /// <summary>Converts a point from canvas space to the element's space.</summary>
    internal Vector2 FromCanvas(Vector2 p) => FromParent(Parent is Element parent ? parent.FromCanvas(p) : p);

    /// <summary>Converts a point from the element's space to canvas space.</summary>
    public Vector2 ToCanvas(Vector2 p)
    {
        for (var e = this; e is not null; e = e.Parent as Element) if (!e.IsUntransformed) p = Vector2.Transform(p, e.ToParent);
        return p;
    }

    /// <summary>Bounds on the canvas, including all transforms.</summary>
    public Rect CanvasBounds
    {
        get
        {
            float scale = 1;
            for (var e = this; e is not null; e = e.Parent as Element) scale *= e.LocalScale.X;
            return Rect.Around(ToCanvas(Area.Centre), Area.Size * scale);
        }
    }

    /// <summary>The canvas that contains the element, or null.</summary>
    public Canvas? Canvas
    {
        get
        {
            for (SceneObject? o = this; o is not null; o = o.Parent) if (o is Canvas canvas) return canvas;
            return null;
        }
    }
}
