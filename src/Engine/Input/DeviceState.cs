using System.Numerics;

namespace Engine.Input;

/// <summary>Keyboard and mouse, gamepad, or touch screen.</summary>
enum DeviceKind : byte { Desk, Pad, Touch }

/// <summary>
/// Current state of all keys, buttons and sticks. A press and release between two frames still counts as down for one frame, so
/// that quick taps work at low frame rates.
/// </summary>
sealed class DeviceState
{
    const float DeadZone = .16f, Nudge = 4, Tilted = .3f;

    /// <summary>Where a trigger counts as pressed, and as released again. A finger that rests on it trembles.</summary>
    const float TriggerPressed = .35f, TriggerReleased = .2f;

    /// <summary>Seconds after which a gamepad that isn't touched counts as put aside.</summary>
    const double PadIdle = 1;
    public const int Keys = 640;
    const int Mouse = Keys, Pad = Mouse + 16, All = Pad + 32;     // first code of each device

    readonly bool[] down = new bool[All], pressed = new bool[All];
    readonly float[] tilts = new float[6];
    float wheel;
    bool isSwipe;
    double padTouched, wheelTurned;

    /// <summary>The device used last.</summary>
    public DeviceKind Used { get; private set; }

    /// <summary>Whether a gamepad was used since the last movement or press of the mouse.</summary>
    public bool HidesPointer { get; private set; }

    public bool IsDown(ButtonBinding b) => Any(down, b) || Any(pressed, b);

    /// <summary>Whether the button was pressed since the last frame.</summary>
    public bool WentDown(ButtonBinding b) => Any(pressed, b);

    static bool Any(bool[] codes, ButtonBinding b) =>
        codes[(int)b.Key] || codes[(int)b.Second] || b.Mouse is { } mouse && codes[Mouse + (int)mouse] || codes[Pad + (int)b.Pad];

    /// <summary>
    /// Stick or trigger position from -1 to 1. Sticks have a circular dead zone across both axes, so that slow movements are
    /// smooth in every direction.
    /// </summary>
    public float AxisValue(PadAxis axis)
    {
        float value = tilts[(int)axis];
        float length = axis < PadAxis.LeftTrigger ? new Vector2(value, tilts[(int)axis ^ 1]).Length() : value;
        return length <= DeadZone ? 0 : value / length * Math.Min(1, (length - DeadZone) / (1 - DeadZone));
    }

    /// <summary>Updates the state from an event. Presses consumed by the interface don't count for the game.</summary>
    public void Apply(in InputEvent e, bool consumed, double now)
    {
        if (e.Kind is InputKind.PadDown or InputKind.PadUp || e.Kind == InputKind.PadAxis && MathF.Abs(e.Value) > Tilted)
            (padTouched, HidesPointer) = (now, true);
        else if (e.Kind is InputKind.MouseDown or InputKind.TouchDown || e.Move != default) HidesPointer = false;
        switch (e.Kind)
        {
            case InputKind.KeyDown: Press(e.Code, consumed); Used = DeviceKind.Desk; break;
            case InputKind.KeyUp: down[e.Code] = false; break;
            case InputKind.MouseDown: Press(Mouse + e.Code, consumed); Used = DeviceKind.Desk; break;
            case InputKind.MouseUp: down[Mouse + e.Code] = false; break;
            case InputKind.Wheel: if (!consumed) TurnWheel(e.Value, now); break;
            case InputKind.PadDown: Press(Pad + e.Code, consumed); Used = DeviceKind.Pad; break;
            case InputKind.PadUp: down[Pad + e.Code] = false; break;
            case InputKind.MouseMove:
                if (e.Move.LengthSquared() > Nudge * Nudge && !(Used == DeviceKind.Pad && IsPadTouched(now))) Used = DeviceKind.Desk;
                break;
            case InputKind.PadAxis: AxisValue((PadAxis)e.Code, e.Value); break;
            case InputKind.TouchDown: Used = DeviceKind.Touch; break;
            case InputKind.FocusLost: Clear(); break;
        }
    }

    /// <summary>Whether the player holds the gamepad. Those with a gyroscope report its movement as that of a mouse.</summary>
    bool IsPadTouched(double now) =>
        now < padTouched + PadIdle || down.AsSpan(Pad).Contains(true) || tilts.AsSpan().ContainsAnyExceptInRange(-Tilted, Tilted);

    /// <summary>The trigger that an event pulls, or null.</summary>
    public PadButton? PulledTrigger(in InputEvent e)
    {
        if (e.Kind != InputKind.PadAxis || e.Code < (int)PadAxis.LeftTrigger || e.Value <= TriggerPressed) return null;
        var trigger = e.Code == (int)PadAxis.LeftTrigger ? PadButton.LeftTrigger : PadButton.RightTrigger;
        return down[Pad + (int)trigger] ? null : trigger;
    }

    void Press(int code, bool consumed) =>
        down[code] = pressed[code] = !consumed && code is not ((int)Key.None or Pad + (int)PadButton.None);

    /// <summary>
    /// Counts each full step of the wheel as a press. Touchpads and smooth wheels send many fractions of a step, often for a second
    /// after the fingers have left, so a whole swipe counts once. Smooth wheels pause between two steps.
    /// </summary>
    void TurnWheel(float turns, double now)
    {
        const float step = .99f;
        const double pause = .1;
        if (now > wheelTurned + pause || wheel * turns < 0) (wheel, isSwipe) = (0, false);
        wheelTurned = now;
        isSwipe |= turns % 1 != 0;
        bool hasCounted = MathF.Abs(wheel) >= step;
        wheel += turns;
        if (MathF.Abs(wheel) < step || isSwipe && hasCounted) return;
        pressed[Mouse + (int)WheelButton(wheel)] = true;
        Used = DeviceKind.Desk;
    }

    public static MouseButton WheelButton(float turns) => turns > 0 ? MouseButton.WheelUp : MouseButton.WheelDown;

    void AxisValue(PadAxis axis, float value)
    {
        tilts[(int)axis] = value;
        if (MathF.Abs(AxisValue(axis)) > Tilted) Used = DeviceKind.Pad;
        if (axis < PadAxis.LeftTrigger) return;
        int trigger = Pad + (int)(axis == PadAxis.LeftTrigger ? PadButton.LeftTrigger : PadButton.RightTrigger);
        bool isPressed = value > (down[trigger] ? TriggerReleased : TriggerPressed);
        pressed[trigger] |= isPressed && !down[trigger];
        down[trigger] = isPressed;
    }

    /// <summary>Clears the presses at the end of a frame.</summary>
    public void ClearPresses() => Array.Clear(pressed);

    public void Clear()
    {
        Array.Clear(down);
        Array.Clear(pressed);
        Array.Clear(tilts);
    }
}
