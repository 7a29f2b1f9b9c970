using System.Numerics;

namespace Engine.Input;

/// <summary>Keyboard and mouse, a gamepad, or fingers.</summary>
enum DeviceKind : byte { Desk, Pad, Touch }

/// <summary>
/// Which keys and buttons are down, and how sticks are tilted. What was pressed and let go between two frames still counts as
/// down for one: a quick tap must work on a slow machine.
/// </summary>
sealed class DeviceState
{
    const float DeadZone = .16f, TriggerPressed = .35f, Nudge = 4;
    const int Mouse = 128, Pad = 144, All = 176;                  // where each device's codes begin

    readonly bool[] down = new bool[All], pressed = new bool[All];
    readonly float[] tilts = new float[6];

    /// <summary>What was used last.</summary>
    public DeviceKind Used { get; private set; }

    public bool IsDown(ButtonBinding b) => Any(down, b) || Any(pressed, b);

    /// <summary>Since the last frame.</summary>
    public bool WentDown(ButtonBinding b) => Any(pressed, b);

    static bool Any(bool[] codes, ButtonBinding b) =>
        codes[(int)b.Key] || codes[(int)b.Second] || b.Mouse is { } mouse && codes[Mouse + (int)mouse] || codes[Pad + (int)b.Pad];

    /// <summary>-1 to 1. Both ways of a stick share a round dead zone, so that slow turns are as smooth aslant as straight.</summary>
    public float Tilt(PadAxis axis)
    {
        float value = tilts[(int)axis];
        float length = axis < PadAxis.LeftTrigger ? new Vector2(value, tilts[(int)axis ^ 1]).Length() : value;
        return length <= DeadZone ? 0 : value / length * Math.Min(1, (length - DeadZone) / (1 - DeadZone));
    }

    /// <summary>Notes an event. What the interface has used is no press for the game.</summary>
    public void Note(in InputEvent e, bool used)
    {
        switch (e.Kind)
        {
            case InputKind.KeyDown: Press(e.Code, used); Used = DeviceKind.Desk; break;
            case InputKind.KeyUp: down[e.Code] = false; break;
            case InputKind.MouseDown: Press(Mouse + e.Code, used); Used = DeviceKind.Desk; break;
            case InputKind.MouseUp: down[Mouse + e.Code] = false; break;
            case InputKind.PadDown: Press(Pad + e.Code, used); Used = DeviceKind.Pad; break;
            case InputKind.PadUp: down[Pad + e.Code] = false; break;
            case InputKind.MouseMove: if (e.Move.LengthSquared() > Nudge * Nudge) Used = DeviceKind.Desk; break;
            case InputKind.PadAxis: Tilt((PadAxis)e.Code, e.Value); break;
            case InputKind.TouchDown: Used = DeviceKind.Touch; break;
            case InputKind.FocusLost: Clear(); break;
        }
    }

    void Press(int code, bool used) => down[code] = pressed[code] = !used && code is not ((int)Key.None or Pad + (int)PadButton.None);

    void Tilt(PadAxis axis, float value)
    {
        tilts[(int)axis] = value;
        if (Tilt(axis) is > .3f or < -.3f) Used = DeviceKind.Pad;
        if (axis < PadAxis.LeftTrigger) return;
        int trigger = Pad + (int)(axis == PadAxis.LeftTrigger ? PadButton.LeftTrigger : PadButton.RightTrigger);
        bool far = value > TriggerPressed;
        pressed[trigger] |= far && !down[trigger];
        down[trigger] = far;
    }

    /// <summary>After a frame has seen them.</summary>
    public void ForgetPresses() => Array.Clear(pressed);

    public void Clear()
    {
        Array.Clear(down);
        Array.Clear(pressed);
        Array.Clear(tilts);
    }
}
