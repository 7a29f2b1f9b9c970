using System.Numerics;
using Engine;
using Engine.Drawing;
using Engine.Interface;

namespace Game.Hud;

/// <summary>Movement stick. The farther the thumb moves, the faster the player walks. At the edge, they sprint.</summary>
sealed class MoveStick : Element
{
    const float Radius = 62, FromSide = 150, FromBottom = 170;

    /// <summary>Distance that a thumb moves only to reach a button, not to steer.</summary>
    const float ReachDistance = 100;

    /// <summary>Share of the radius from which the player sprints.</summary>
    const float SprintShare = .95f;

    Vector2 origin, thumb;
    bool isHeld;

    /// <summary>Where the stick is shown until the player touches it.</summary>
    public Vector2 RestingPlace =>
        new(HudPart.IsLeftHanded ? Area.X + Area.Width - FromSide : Area.X + FromSide, Area.Y + Area.Height - FromBottom);

    /// <summary>Only one finger steers. Another one in this area looks around.</summary>
    public override bool ReceivesPointer => !isHeld;
    public override bool KeepsDrag => true;

    protected override void OnPressed(Vector2 at) => (origin, thumb, isHeld) = (at, at, true);

    protected override void OnDragged(Vector2 at, Vector2 by)
    {
        var offset = at - origin;
        (thumb, isHeld) = (origin + (offset.Length() > Radius ? Vector2.Normalize(offset) * Radius : offset), true);
        SendInput();
    }

    /// <summary>A thumb that lets go on the auto-run button starts it, since it can't press the button while it steers.</summary>
    protected override void OnReleased(Vector2 at, bool inside)
    {
        Centre();
        if (Vector2.Distance(at, origin) < ReachDistance) return;
        var below = World.Current.Interface.At(ToCanvas(at) * Canvas!.PixelsPerUnit);
        if (below is Button { Name: AutoRunPrompt.Action } autoRun) autoRun.Click();
    }

    protected override void OnActiveChanged()
    {
        base.OnActiveChanged();
        if (!ActiveInHierarchy && isHeld) Centre();
    }

    void Centre()
    {
        (thumb, isHeld) = (origin, false);
        SendInput();
    }

    void SendInput()
    {
        var offset = (thumb - origin) / Radius;
        World.Current.Input.SetAxis("MoveHorizontal", offset.X);
        World.Current.Input.SetAxis("MoveVertical", -offset.Y);
        World.Current.Input.SetButton("Sprint", offset.Length() > SprintShare);
    }

    protected override void Draw(DrawList list)
    {
        var centre = isHeld ? origin : RestingPlace;
        list.Box(Rect.Around(centre, new(2 * Radius)), new(Colour.Hex(0x0c1930, .46f), 0, Radius, Colour.Hex(0xffffff, .5f), 2));
        list.Box(Rect.Around(isHeld ? thumb : centre, new(54)), new(Colour.Hex(0xffffff, isHeld ? .8f : .45f), 0, 27));
    }
}

/// <summary>Area for looking around by dragging.</summary>
sealed class LookArea : Element
{
    public override bool ReceivesPointer => true;
    public override bool KeepsDrag => true;

    protected override void OnDragged(Vector2 at, Vector2 by) => World.Current.Input.AddTouchDelta(by * Canvas!.PixelsPerUnit);
}
