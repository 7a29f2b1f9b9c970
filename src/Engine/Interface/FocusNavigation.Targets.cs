using System.Numerics;

namespace Engine.Interface;

/// <summary>Finds the elements that can have the focus, and the first one.</summary>
sealed partial class FocusNavigation
{
    readonly List<Element> focusable = [];

    /// <summary>The list that contains the focus.</summary>
    ScrollList? list;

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
        if (Focus is not { ActiveInHierarchy: true }) GoFirst(isChosen: true);
        else if (!Shown) ScrollToFocus(); // the first press only shows the focus
        else if (!(Usable && Focus.OnDirection(direction))) Go(direction);
    }

    /// <summary>
    /// Moves the focus to the front panel's first focus, or else to the nearest element around it. Skips consequential controls,
    /// which players must choose themselves. If the focus was in a list and has disappeared, its neighbour there gets it.
    /// </summary>
    /// <param name="isChosen">The player moves the focus, so it can also start on a consequential control if there is no other.</param>
    public void GoFirst(bool isChosen = false)
    {
        var wanted = ui.Front?.FirstFocus;
        Reachable();
        if (Neighbour() is { } neighbour)
        {
            neighbour.IgnoreEarlierPresses();                     // they were meant for the old one
            Set(neighbour);
        }
        else Set(Start(wanted) ?? (isChosen ? First(wanted, consequential: true) : null));
    }

    /// <summary>Element that gets the focus by itself. It waits on a disabled first focus until that is enabled.</summary>
    Element? Start(Element? wanted) => wanted is { ActiveInHierarchy: true, EnabledInHierarchy: false, IsConsequential: false }
        ? wanted : First(wanted, consequential: false);

    /// <summary>Whether the focused element would get the focus again at once if it lost it.</summary>
    public bool ReturnsToFocus
    {
        get
        {
            var wanted = ui.Front?.FirstFocus;
            if (!Shown && wanted is not { ActiveInHierarchy: true, CanFocus: true }) return false;
            Reachable();
            return Start(wanted) == Focus;
        }
    }

    /// <summary>The control that took the place of a focus that has disappeared from its list.</summary>
    Element? Neighbour()
    {
        if (Focus is not { ActiveInHierarchy: false } lost || !list.Exists()) return null;
        Element? best = null;
        float least = float.MaxValue;
        foreach (var e in focusable)
            if ((lost.IsConsequential || !e.IsConsequential) && e.IsWithin(list)
                && Vector2.DistanceSquared(e.Area.Centre, lost.Area.Centre) is var distance && distance < least)
                (least, best) = (distance, e);
        return best;
    }

    /// <summary>
    /// The first element within the wanted one, or the nearest one that shares the innermost container with it. Stays in the same
    /// panel, such as a page of the menu.
    /// </summary>
    Element? First(Element? wanted, bool consequential)
    {
        foreach (var e in focusable) if (e.IsConsequential == consequential && wanted is not null && e.IsWithin(wanted)) return e;
        var from = wanted?.CanvasBounds.Centre ?? default;
        Element? best = null;
        for (var around = wanted?.Parent ?? ui.Front?.Object; best is null && around is not null;
            around = around is Element { panel: not null } ? null : around.Parent)
        {
            float least = float.MaxValue;
            foreach (var e in focusable)
                if (e.IsConsequential == consequential && e.IsWithin(around)
                    && Vector2.Abs(e.CanvasBounds.Centre - from) is var way && way.Y * 4 + way.X is var cost && cost < least)
                    (least, best) = (cost, e);
        }
        return best;
    }

    void Reachable()
    {
        focusable.Clear();
        if (ui.Front is { } panel) Collect(panel.Object);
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
            if (up is ScrollList scroller)
            {
                home = scroller;
                var frame = scroller.CanvasBounds;
                position = Vector2.Clamp(position, frame.TopLeft + Vector2.One, frame.TopLeft + frame.Size - Vector2.One);
            }
        return ui.At(position * e.Canvas!.PixelsPerUnit) is { } top && !top.IsWithin(home);
    }
}
