using System.Numerics;

namespace Engine.Interface;

/// <summary>
/// Moves the focus in a direction: first within the same list, then within the same panel, then anywhere. In each of them, elements
/// straight ahead come before those off to the side, and near ones before distant ones. Panels need no wiring.
/// </summary>
sealed partial class FocusNavigation
{
    /// <summary>Elements that overlap by less are neighbours.</summary>
    const float Touching = 4;

    /// <summary>The elements that the focus has passed in the current direction. The opposite direction leads back along them.</summary>
    readonly List<Element> path = [];
    Vector2 heading;

    void Go(Vector2 direction)
    {
        Reachable();
        if (direction == -heading && Previous() is { } previous)
        {
            Move(previous);
            return;
        }
        var origin = direction == heading && path.Count > 0 ? path[0] : Focus!;
        if (Nearest(direction, origin.CanvasBounds) is not { } next) return;
        if (direction != heading) path.Clear();
        heading = direction;
        path.Add(Focus!);
        Move(next);
    }

    /// <summary>Goes one step back along the path. Skips elements that have disappeared.</summary>
    Element? Previous()
    {
        while (path.Count > 0)
        {
            var previous = path[^1];
            path.RemoveAt(path.Count - 1);
            if (focusable.Contains(previous)) return previous;
        }
        return null;
    }

    /// <summary>Finds the next element in a direction.</summary>
    /// <param name="lane">The row or column to stay in.</param>
    Element? Nearest(Vector2 direction, in Rect lane)
    {
        var (from, side) = (Focus!.CanvasBounds, new Vector2(direction.Y, direction.X));
        var panel = PanelOf(Focus);
        Element? best = null;
        float least = float.MaxValue;
        foreach (var e in focusable)
        {
            if (e == Focus) continue;
            var itsList = ListOf(e);
            bool isSameList = itsList == list && list is not null, isSamePanel = PanelOf(e) == panel;
            var to = e.CanvasBounds;
            if (!isSameList && itsList is not null) to = to.Intersect(itsList.CanvasBounds); // only the part in view
            float distance = Gap(from, to, direction);
            if (distance < -Touching || to.Width <= 0 || to.Height <= 0 || Vector2.Dot(to.Centre - from.Centre, direction) <= 0) continue;
            float aside = Math.Max(Gap(lane, to, side), Gap(lane, to, -side));
            bool isAhead = aside <= -Touching, isFarAside = aside > distance; // more than 45 degrees
            if (isFarAside && !isSamePanel && direction.X != 0) continue; // only up and down leave a page at any angle
            int rank = (isSameList, isSamePanel, isAhead, isFarAside) switch
            {
                (true, _, true, _) => 0,
                (true, _, _, _) => 1,
                (_, true, true, _) => 2,
                (_, true, _, false) => 3,
                (_, true, _, _) or (_, _, true, _) => 4,
                _ => 5,
            };
            float cost = rank * 1e6f + Math.Max(0, distance) + 3 * Math.Max(0, aside)
                + MathF.Abs(Vector2.Dot(to.TopLeft - lane.TopLeft, side)) * .01f;
            if (cost < least) (least, best) = (cost, e);
        }
        return best;
    }

    /// <summary>Distance between two areas in a direction. Negative if they overlap or the second one isn't there.</summary>
    static float Gap(in Rect from, in Rect to, Vector2 direction)
    {
        var extent = (from.Size + to.Size) / 2;
        return Vector2.Dot(to.Centre - from.Centre, direction) - Vector2.Dot(extent, Vector2.Abs(direction));
    }

    static ScrollList? ListOf(Element? e)
    {
        for (var up = e?.Parent; up is not null; up = up.Parent) if (up is ScrollList scroller) return scroller;
        return null;
    }

    static Panel? PanelOf(Element e)
    {
        for (SceneObject? up = e; up is not null; up = up.Parent) if (up is Element { panel: { } panel }) return panel;
        return null;
    }
}
