using System.Numerics;
using Engine;
using Engine.Drawing;
using Engine.Interface;
using Game.Interface;

namespace Game.Hud;

/// <summary>
/// Shows the key, mouse button or gamepad button that triggers an action, with the player's bindings and for the device in use.
/// </summary>
public sealed class KeyHint(string action) : Element
{
    const float Height = 20;

    readonly Label text = new("", 12, Weight.Bold, Colour.Hex(0x14202f), .5f);
    (string Hint, bool Pad, bool Touch, int Changes) shown = ("", false, false, -1);

    protected override bool DependsOnChildren => true;

    protected override Vector2 Measure()
    {
        Refresh();
        return shown.Hint == "" ? default : new(Math.Max(Height, text.DesiredSize.X + 9), Height);
    }

    void Refresh()
    {
        if (!text.Parent.Exists()) Add(text.Fill());
        var input = World.Current.Input;
        if (shown.Pad == input.UsesGamepad && shown.Touch == input.UsesTouch && shown.Changes == input.Bindings.Changes) return;
        shown = (input.UsesTouch ? "" : Keycap.For(action, input.UsesGamepad), input.UsesGamepad, input.UsesTouch,
            input.Bindings.Changes);
        text.Set(shown.Hint);
        InvalidateLayout();
    }

    protected override void Draw(DrawList list)
    {
        Refresh();
        if (shown.Hint != "") list.Box(Area, Theme.Keycap);
    }
}
