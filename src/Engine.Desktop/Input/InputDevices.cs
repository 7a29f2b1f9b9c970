using System.Numerics;
using Engine.Input;
using SDL;
using static SDL.SDL3;

namespace Engine.Desktop.Input;

/// <summary>Turns what mouse, keyboard, gamepads and fingers report into the engine's input events.</summary>
public sealed unsafe class InputDevices
{
    static readonly Dictionary<SDL_Scancode, Key> keys = KeyTable();
    readonly DesktopWindow window;
    readonly World world;

    public InputDevices(DesktopWindow window, World world)
    {
        (this.window, this.world) = (window, world);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");             // a finger is a finger: not also a mouse
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
        window.EventArrived += Take;
    }

    /// <summary>Once a frame: the mouse is held while the game wants it and the window is in front.</summary>
    public void Update()
    {
        using var visit = world.Enter();                           // panels say themselves whether they want the keys
        window.MouseCaptured = world.Input.WantsMouse && !world.Interface.HasKeys && window.Focused;
        window.TextInput = world.Interface.Focus is Engine.Interface.TextInput;
    }

    void Take(in SDL_Event e)
    {
        var input = world.Input;
        float density = window.PixelDensity;
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP when keys.TryGetValue(e.key.scancode, out var key):
                if (e.key.down) { if (!e.key.repeat || key is Key.Backspace or Key.Delete) input.Feed(InputEvent.Down(key)); }
                else input.Feed(InputEvent.Up(key));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                if (System.Runtime.InteropServices.Marshal.PtrToStringUTF8((nint)e.text.text) is { } text)
                    foreach (char letter in text) input.Feed(InputEvent.Typed(letter));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                input.Feed(InputEvent.Moved(new Vector2(e.motion.x, e.motion.y) * density, new(e.motion.xrel, e.motion.yrel)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when ButtonOf(e.button.Button) is { } button:
                var at = new Vector2(e.button.x, e.button.y) * density;
                input.Feed(e.button.down ? InputEvent.Down(button, at) : InputEvent.Up(button, at));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL: input.Feed(InputEvent.Wheel(e.wheel.y, new Vector2(e.wheel.mouse_x, e.wheel.mouse_y) * density)); break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_ADDED: SDL_OpenGamepad(e.gdevice.which); break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN or SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_UP when PadButtonOf(e.gbutton.Button) is var pad and not PadButton.None:
                input.Feed(e.gbutton.down ? InputEvent.Down(pad) : InputEvent.Up(pad));
                break;
            case SDL_EventType.SDL_EVENT_GAMEPAD_AXIS_MOTION: input.Feed(InputEvent.Tilted((PadAxis)e.gaxis.axis, e.gaxis.value / 32767f)); break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN: Touch(InputKind.TouchDown, e.tfinger); break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION: Touch(InputKind.TouchMove, e.tfinger); break;
            case SDL_EventType.SDL_EVENT_FINGER_UP: Touch(InputKind.TouchUp, e.tfinger); break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST: input.Feed(new(InputKind.FocusLost)); break;
        }
    }

    void Touch(InputKind kind, in SDL_TouchFingerEvent finger)
    {
        var size = new Vector2(window.Width, window.Height);
        world.Input.Feed(InputEvent.Touch(kind, (int)finger.fingerID, new Vector2(finger.x, finger.y) * size, new Vector2(finger.dx, finger.dy) * size));
    }

    static MouseButton? ButtonOf(SDLButton button) => button switch
    {
        SDLButton.SDL_BUTTON_LEFT => MouseButton.Left, SDLButton.SDL_BUTTON_RIGHT => MouseButton.Right, SDLButton.SDL_BUTTON_MIDDLE => MouseButton.Middle,
        SDLButton.SDL_BUTTON_X1 => MouseButton.Back, SDLButton.SDL_BUTTON_X2 => MouseButton.Forward, _ => null,
    };

    static PadButton PadButtonOf(SDL_GamepadButton button) => button switch
    {
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_SOUTH => PadButton.A, SDL_GamepadButton.SDL_GAMEPAD_BUTTON_EAST => PadButton.B,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_WEST => PadButton.X, SDL_GamepadButton.SDL_GAMEPAD_BUTTON_NORTH => PadButton.Y,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_BACK => PadButton.Back, SDL_GamepadButton.SDL_GAMEPAD_BUTTON_START => PadButton.Start,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_STICK => PadButton.LeftStick, SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_STICK => PadButton.RightStick,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_LEFT_SHOULDER => PadButton.LeftShoulder, SDL_GamepadButton.SDL_GAMEPAD_BUTTON_RIGHT_SHOULDER => PadButton.RightShoulder,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_UP => PadButton.Up, SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_DOWN => PadButton.Down,
        SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_LEFT => PadButton.Left, SDL_GamepadButton.SDL_GAMEPAD_BUTTON_DPAD_RIGHT => PadButton.Right,
        _ => PadButton.None,
    };

    /// <summary>By the place on the keyboard, so that W, A, S and D lie together on every layout.</summary>
    static Dictionary<SDL_Scancode, Key> KeyTable()
    {
        var table = new Dictionary<SDL_Scancode, Key>
        {
            [SDL_Scancode.SDL_SCANCODE_RETURN] = Key.Enter, [SDL_Scancode.SDL_SCANCODE_KP_ENTER] = Key.Enter,
            [SDL_Scancode.SDL_SCANCODE_LSHIFT] = Key.LeftShift, [SDL_Scancode.SDL_SCANCODE_RSHIFT] = Key.RightShift,
            [SDL_Scancode.SDL_SCANCODE_LCTRL] = Key.LeftControl, [SDL_Scancode.SDL_SCANCODE_RCTRL] = Key.RightControl,
            [SDL_Scancode.SDL_SCANCODE_LALT] = Key.LeftAlt, [SDL_Scancode.SDL_SCANCODE_RALT] = Key.RightAlt,
        };
        foreach (var key in Enum.GetValues<Key>())
        {
            string name = key.ToString();
            if (key is >= Key.D0 and <= Key.D9) name = name[1..];
            if (Enum.TryParse<SDL_Scancode>("SDL_SCANCODE_" + name.ToUpperInvariant(), out var code)) table.TryAdd(code, key);
        }
        return table;
    }
}
