using System.Numerics;

namespace Engine.Interface;

/// <summary>A scrollable list, moved by wheel, drag, flick or focus.</summary>
public sealed class ScrollList : Element
{
    const float WheelStep = 72, BarRoom = 12;

    /// <summary>Distance that a row can still move while it is tapped.</summary>
    const float NearlyStill = 16;

    readonly Stack content;
    readonly Flick flick;
    float offset, arrangedOffset;

    /// <summary>Where the player holds the handle of the scroll bar, from its top.</summary>
    float? grip;
    Element? centred;

    public ScrollList(float gap = 6)
    {
        Clips = true;
        content = Add(new Stack(gap: gap));
        flick = new(this);
    }

    public override bool ReceivesPointer => true;

    /// <summary>Container for the rows.</summary>
    public Element Content => content;

    /// <summary>Scroll position: 0 at the top, 1 at the bottom.</summary>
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

    internal float ScrollOffset => offset;
    internal float MaxOffset => Math.Max(0, content.DesiredSize.Y - Area.Height);

    protected override bool DependsOnChildren => true;
    protected override Vector2 Measure() => new(Math.Max(Size.X, content.DesiredSize.X + BarRoom), Size.Y);

    protected override void ArrangeChildren(bool moved)
    {
        offset = Math.Clamp(offset, 0, MaxOffset);
        var guard = World.Current.Interface.Guard;
        guard.IsScrolling = offset != arrangedOffset;
        arrangedOffset = offset;
        content.Arrange(new(Area.X, Area.Y - offset, Area.Width - (MaxOffset > 0 ? BarRoom : 0),
            Math.Max(content.DesiredSize.Y, Area.Height)));
        guard.IsScrolling = false;
        if (centred is not { } row) return;
        centred = null;
        offset += row.Area.Centre.Y - Area.Centre.Y;
        ArrangeChildren(moved);
    }

    internal void Scroll(float by)
    {
        float to = Math.Clamp(offset + by, 0, MaxOffset);
        if (to == offset) return;
        offset = to;
        InvalidateLayout();
    }

    /// <summary>Whether the list takes over a drag in this direction that started on one of its children.</summary>
    internal bool AcceptsDrag(Vector2 direction) => MaxOffset > 0 && MathF.Abs(direction.Y) > MathF.Abs(direction.X);

    protected internal override bool OnWheel(float turns)
    {
        if (MaxOffset <= 0) return false;
        Scroll(-turns * WheelStep);
        return true;
    }

    float HandleLength => Math.Max(24, Area.Height * Area.Height / content.DesiredSize.Y);
    float HandleStart => (Area.Height - HandleLength) * ScrollPosition;

    protected internal override void OnPressed(Vector2 at)
    {
        if (MaxOffset <= 0 || Area.X + Area.Width - at.X > BarRoom || World.Current.Input.UsesTouch) return; // fingers drag the rows
        float within = at.Y - Area.Y - HandleStart;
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
            Scroll((at.Y - Area.Y - held) / Math.Max(1, Area.Height - HandleLength) * MaxOffset - offset);
            return;
        }
        flick.Drag(-by.Y);
        Scroll(-by.Y);
    }

    /// <summary>Stops the movement after a flick. Returns true if it was too fast to tap a row.</summary>
    internal bool Stop()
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
        Scroll(direction.Y * WheelStep);
        return offset != before;
    }

    /// <summary>Scrolls a child into view.</summary>
    internal void Show(Element child)
    {
        float begin = child.Area.Y - Area.Y, end = begin + child.Area.Height - Area.Height;
        if (begin < 0) Scroll(begin - 4); else if (end > 0) Scroll(end + 4);
    }

    protected override void DrawOver(DrawList list)
    {
        if (MaxOffset <= 0) return;
        list.Box(Bar(0, Area.Height), new(0x20ffffff, Radius: 2));
        list.Box(Bar(HandleStart, HandleLength), new(0x90ffffff, Radius: 2));
    }

    Rect Bar(float from, float length) => new(Area.X + Area.Width - 5, Area.Y + from, 4, length);
}
