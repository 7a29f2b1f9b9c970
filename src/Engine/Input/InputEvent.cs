using System.Numerics;

namespace Engine.Input;

public enum InputKind : byte
{
    KeyDown, KeyUp, MouseMove, MouseDown, MouseUp, Wheel, PadDown, PadUp, PadAxis, TouchDown, TouchMove, TouchUp, Text,
    FocusLost, FocusGained, TouchCancelled,
}

/// <summary>
/// Physical keys, named after the US keyboard layout. Keys without a name here, such as those of the number pad, have the value
/// <see cref="Other"/> plus their scancode.
/// </summary>
public enum Key : ushort
{
    None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Up, Down, Left, Right, Space, Enter, Escape, Tab, Backspace, Delete, Home, End, PageUp, PageDown,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt, Comma, Period, Minus, Equals, Slash,
    Other = 128,
}

/// <summary>Buttons of the mouse. A step of the wheel also counts as a press.</summary>
public enum MouseButton : byte { Left, Right, Middle, Back, Forward, WheelUp, WheelDown }

public enum PadButton : byte
{
    None, A, B, X, Y, Back, Start, LeftStick, RightStick, LeftShoulder, RightShoulder, Up, Down, Left, Right, LeftTrigger, RightTrigger,
}

public enum PadAxis : byte { LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger }

/// <summary>
/// An event of an input device. Devices, scripts and tests use the same events. Positions are in window pixels from the top left
/// corner; mouse moves also contain the distance.
/// </summary>
public readonly record struct InputEvent(InputKind Kind, int Code = 0, Vector2 Position = default, Vector2 Move = default, float Value = 0,
    char Character = '\0')
{
    public static InputEvent Down(Key key) => new(InputKind.KeyDown, (int)key);
    public static InputEvent Up(Key key) => new(InputKind.KeyUp, (int)key);
    public static InputEvent Down(MouseButton button, Vector2 at) => new(InputKind.MouseDown, (int)button, at);
    public static InputEvent Up(MouseButton button, Vector2 at) => new(InputKind.MouseUp, (int)button, at);
    public static InputEvent Moved(Vector2 at, Vector2 by) => new(InputKind.MouseMove, 0, at, by);
    public static InputEvent Down(PadButton button) => new(InputKind.PadDown, (int)button);
    public static InputEvent Up(PadButton button) => new(InputKind.PadUp, (int)button);
    public static InputEvent AxisMoved(PadAxis axis, float value) => new(InputKind.PadAxis, (int)axis, Value: value);
    public static InputEvent Wheel(float turns, Vector2 at) => new(InputKind.Wheel, 0, at, Value: turns);
    public static InputEvent Touch(InputKind kind, int finger, Vector2 at, Vector2 by = default) => new(kind, finger, at, by);
    public static InputEvent Typed(char letter) => new(InputKind.Text, Character: letter);
}
