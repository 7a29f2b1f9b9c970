using System.Numerics;

namespace Engine.Interface;

/// <summary>Chooses the element that gets the focus next.</summary>
sealed partial class FocusNavigation
{
    void Choose(in Press press)
    {
        if (!Usable) GoFirst();
        else if (ui.Accepts(Focus!, press))
        {
            ui.Guard.Activated(inPanel: true);
            Focus!.OnActivated();
        }
    }

    void Steer(Vector2 direction)
    {
        if (Focus is not { ActiveInHierarchy: true }) GoFirst();
        else if (Shown && !(Usable && Focus.OnDirection(direction))) Go(direction); // the first press only shows the focus
    }

    /// <summary>
    /// Moves the focus to the front panel's first focus, or else to the first element from the top left. Skips consequential
    /// controls, which players must choose themselves.
    /// </summary>
    public void GoFirst()
    {
        Element? best = null, wanted = ui.Front?.FirstFocus;
        if (wanted is { ActiveInHierarchy: true, EnabledInHierarchy: false, IsConsequential: false })
        {
            Set(wanted);                                          // the focus waits here until the element is enabled
            return;
        }
        float least = float.MaxValue;
        foreach (var e in Reachable())
        {
            if (e.IsConsequential) continue;
            if (e.IsWithin(wanted))
            {
                best = e;
                break;
            }
            var position = e.CanvasBounds.Centre;
            if (position.Y * 4 + position.X is var cost && cost < least) (least, best) = (cost, e);
        }
        Set(best);
    }

    /// <summary>Moves the focus to the nearest element in a direction on the screen.</summary>
    void Go(Vector2 direction)
    {
        var from = Focus!.CanvasBounds;
        Element? best = null;
        float least = float.MaxValue;
        foreach (var e in Reachable())
        {
            if (e == Focus) continue;
            var to = e.CanvasBounds;
            var delta = to.Centre - from.Centre;
            float along = Vector2.Dot(delta, direction);
            if (along <= 1) continue;
            float overlap = direction.X != 0                      // elements straight ahead come before closer ones off to the side
                ? Math.Min(from.Y + from.Height, to.Y + to.Height) - Math.Max(from.Y, to.Y)
                : Math.Min(from.X + from.Width, to.X + to.Width) - Math.Max(from.X, to.X);
            float aside = MathF.Abs(delta.X * direction.Y - delta.Y * direction.X);
            if (overlap <= 0 && aside > along) aside += OffAxisPenalty;
            aside = overlap > 0 ? aside * .2f : aside * 2.5f - overlap;
            if (along + aside < least) (least, best) = (along + aside, e);
        }
        if (best is null) return;
        Set(best);
        for (var e = best.Parent; e is not null; e = e.Parent) if (e is Scroller scroller) scroller.Show(best);
    }

    List<Element> Reachable()
    {
        focusable.Clear();
        if (ui.Front is { } panel) Collect(panel.Object);
        return focusable;
    }

    void Collect(SceneObject parent)
    {
        foreach (var child in parent.Children)
        {
            if (!child.ActiveInHierarchy || child is Element { Enabled: false }) continue;
            if (child is Element { CanFocus: true } e && !Covered(e)) focusable.Add(e);
            Collect(child);
        }
    }

    /// <summary>
    /// Whether something covers the element, such as a dialog over its panel. Elements scrolled out of view don't count as
    /// covered.
    /// </summary>
    bool Covered(Element e)
    {
        SceneObject home = e;
        var position = e.CanvasBounds.Centre;
        for (var up = e.Parent; up is not null; up = up.Parent)
            if (up is Scroller scroller)
            {
                home = scroller;
                var frame = scroller.CanvasBounds;
                position = Vector2.Clamp(position, frame.TopLeft + Vector2.One, frame.TopLeft + frame.Size - Vector2.One);
            }
        return ui.At(position * e.Canvas!.PixelsPerUnit) is { } top && !top.IsWithin(home);
    }
}
