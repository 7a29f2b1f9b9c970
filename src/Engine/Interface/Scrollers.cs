using System.Numerics;

namespace Engine.Interface;

/// <summary>Base class of containers that scroll their content.</summary>
public abstract class Scroller : Element
{
    public override bool ReceivesPointer => true;

    /// <summary>Whether the container takes over a drag in this direction that started on one of its children.</summary>
    internal abstract bool AcceptsDrag(Vector2 direction);

    /// <summary>Scrolls a child into view.</summary>
    internal abstract void Show(Element child);

    /// <summary>Stops the movement after a flick. Returns true if it was too fast to tap a row.</summary>
    internal abstract bool Stop();
}

/// <summary>A scrollable list, moved by wheel, drag, flick or focus.</summary>
public sealed class ScrollList : Scroller
{
    const float WheelStep = 72, BarRoom = 12;

    /// <summary>Distance that a row can still move while it is tapped.</summary>
    const float NearlyStill = 16;

    readonly bool across;
    readonly Stack content;
    readonly Flick flick;
    float offset, arrangedOffset;

    /// <summary>Where the player holds the handle of the scroll bar, from its start.</summary>
    float? grip;
    Element? centred;

    public ScrollList(float gap = 6, bool across = false)
    {
        this.across = across;
        Clips = true;
        content = Add(new Stack(across, gap));
        flick = new(this);
    }

    /// <summary>Container for the rows.</summary>
    public Element Content => content;

    /// <summary>Scroll position: 0 at the start, 1 at the end.</summary>
    public float ScrollPosition
    {
        get => MaxOffset <= 0 ? 0 : offset / MaxOffset;
        set
        {
            offset = value * MaxOffset;
            InvalidateLayout();
        }
    }

    /// <summary>Scrolls a row to the middle as soon as the list has its layout.</summary>
    public void Centre(Element row)
    {
        centred = row;
        InvalidateLayout();
    }

    float ContentLength => across ? content.DesiredSize.X : content.DesiredSize.Y;
    float ViewLength => across ? Area.Width : Area.Height;
    internal float ScrollOffset => offset;
    internal float MaxOffset => Math.Max(0, ContentLength - ViewLength);

    protected override bool DependsOnChildren => true;
    protected override Vector2 Measure() =>
        new(across ? Size.X : Math.Max(Size.X, content.DesiredSize.X + BarRoom), across
            ? Math.Max(Size.Y, content.DesiredSize.Y + BarRoom) : Size.Y);

    protected override void ArrangeChildren(bool moved)
    {
        offset = Math.Clamp(offset, 0, MaxOffset);
        float bar = MaxOffset > 0 ? BarRoom : 0, length = Math.Max(ContentLength, ViewLength);
        var guard = World.Current.Interface.Guard;
        guard.IsScrolling = offset != arrangedOffset;
        arrangedOffset = offset;
        content.Arrange(across ? new(Area.X - offset, Area.Y, length, Area.Height - bar)
            : new(Area.X, Area.Y - offset, Area.Width - bar, length));
        guard.IsScrolling = false;
        if (centred is not { } row) return;
        centred = null;
        offset += across ? row.Area.Centre.X - Area.Centre.X : row.Area.Centre.Y - Area.Centre.Y;
        ArrangeChildren(moved);
    }

    internal void Scroll(float by)
    {
        float to = Math.Clamp(offset + by, 0, MaxOffset);
        if (to == offset) return;
        offset = to;
        InvalidateLayout();
    }

    internal override bool AcceptsDrag(Vector2 direction) =>
        MaxOffset > 0 && (across ? MathF.Abs(direction.X) > MathF.Abs(direction.Y) : MathF.Abs(direction.Y) > MathF.Abs(direction.X));

    protected internal override bool OnWheel(float turns)
    {
        if (MaxOffset <= 0) return false;
        Scroll(-turns * WheelStep);
        return true;
    }

    float HandleLength => Math.Max(24, ViewLength * ViewLength / ContentLength);
    float HandleStart => (ViewLength - HandleLength) * ScrollPosition;

    float Along(Vector2 at) => across ? at.X - Area.X : at.Y - Area.Y;

    protected internal override void OnPressed(Vector2 at)
    {
        float fromEdge = across ? Area.Y + Area.Height - at.Y : Area.X + Area.Width - at.X;
        if (MaxOffset <= 0 || fromEdge > BarRoom || World.Current.Input.UsesTouch) return; // fingers drag the rows
        float within = Along(at) - HandleStart;
        grip = within >= 0 && within <= HandleLength ? within : HandleLength / 2; // beside it, the handle jumps to the pointer
        OnDragged(at, default);
    }

    protected internal override void OnReleased(Vector2 at, bool inside)
    {
        grip = null;
        if (World.Current.Input.UsesTouch) flick.Release();
    }

    protected internal override void OnDragged(Vector2 at, Vector2 by)
    {
        if (grip is { } held)
        {
            Scroll((Along(at) - held) / Math.Max(1, ViewLength - HandleLength) * MaxOffset - offset);
            return;
        }
        float distance = across ? -by.X : -by.Y;
        flick.Drag(distance);
        Scroll(distance);
    }

    internal override bool Stop()
    {
        bool moves = flick.Remaining > NearlyStill;
        flick.Stop();
        return moves;
    }

    /// <summary>A long list without controls gets the focus itself, so that keyboard and gamepad can scroll it.</summary>
    public override bool CanFocus => MaxOffset > 0 && !HasControl(content);

    static bool HasControl(Element parent)
    {
        foreach (var child in parent.Children) if (child is Element e && (e.CanFocus || HasControl(e))) return true;
        return false;
    }

    protected internal override bool OnDirection(Vector2 direction)
    {
        float before = offset;
        Scroll((across ? direction.X : direction.Y) * WheelStep);
        return offset != before;
    }

    internal override void Show(Element child)
    {
        float begin = across ? child.Area.X - Area.X : child.Area.Y - Area.Y,
            end = begin + (across ? child.Area.Width : child.Area.Height) - ViewLength;
        if (begin < 0) Scroll(begin - 4); else if (end > 0) Scroll(end + 4);
    }

    protected override void DrawOver(DrawList list)
    {
        if (MaxOffset <= 0) return;
        list.Box(Bar(0, ViewLength), new(0x20ffffff, Radius: 2));
        list.Box(Bar(HandleStart, HandleLength), new(0x90ffffff, Radius: 2));
    }

    Rect Bar(float from, float length) => across
        ? new(Area.X + from, Area.Y + Area.Height - 5, length, 4)
        : new(Area.X + Area.Width - 5, Area.Y + from, 4, length);
}
