using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Input;
using Engine.Interface;
using SDL;
using static SDL.SDL3;
using static SDL.SDL_EventType;

namespace Engine.Desktop.Input;

/// <summary>Converts SDL events of mouse, keyboard, gamepads and touch screens to the engine's input events.</summary>
public sealed unsafe class InputDevices
{
    static readonly Dictionary<SDL_Scancode, Key> keys = KeyTable();
    readonly DesktopWindow window;
    readonly World world;
    readonly Gamepads gamepads;
    ulong lastWheel;

    public InputDevices(DesktopWindow window, World world)
    {
        (this.window, this.world, gamepads) = (window, world, new(world.Input));
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");            // don't report touches as mouse events as well
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0");              // pens count as a mouse only
        window.EventArrived += Handle;
        world.Input.Bindings.KeyLabel = static key =>
        {
            var code = key >= Key.Other ? (SDL_Scancode)(key - Key.Other) : keys.First(pair => pair.Value == key).Key;
            string label = SDL_GetKeyName(SDL_GetKeyFromScancode(code, SDL_Keymod.SDL_KMOD_NONE, false)) ?? "";
            return label.Length == 1 ? label.ToUpperInvariant() : label.Replace("Keypad ", "Num ", StringComparison.Ordinal);
        };
    }

    /// <summary>Whether the game continues as if the window always had the focus, for automated runs.</summary>
    public bool IgnoresFocus { get; init; }

    /// <summary>Updates mouse capture and text input. Call it once per frame.</summary>
    public void Update()
    {
        using var visit = world.Enter();                          // panels are evaluated in their own world
        window.MouseCaptured = world.Input.CapturesMouse && !world.Interface.CapturesInput && window.Focused;
        DesktopWindow.ShowsPointer = !world.Input.HidesPointer;
        // Cmd+W and Cmd+Q are beside the keys for jumping, running and changing the gun.
        window.OpensMenuOnClose = window.MouseCaptured && OperatingSystem.IsMacOS();
        window.TextInput = world.Interface.Focus is TextInput;
        if (window.TextInput && world.Interface.Focus is { Canvas: { } canvas, CanvasBounds: var field })
            window.SetTextInputArea(field.TopLeft * canvas.PixelsPerUnit, field.Size * canvas.PixelsPerUnit);
        world.Input.TouchScale = MathF.Sqrt(200 / window.DotsPerInch);
    }

    void Handle(in SDL_Event e)
    {
        var input = world.Input;
        switch (e.Type)
        {
            case SDL_EVENT_KEY_DOWN or SDL_EVENT_KEY_UP:
                Press(e.key, keys.GetValueOrDefault(e.key.scancode, Key.Other + (ushort)e.key.scancode));
                break;
            case SDL_EVENT_TEXT_INPUT: Type(Marshal.PtrToStringUTF8((nint)e.text.text) ?? ""); break;
            case SDL_EVENT_MOUSE_MOTION:
                // The window still has the focus after a gamepad was disconnected.
                if (!input.HasFocus && SDL_GetKeyboardFocus() is not null) input.Feed(new(InputKind.FocusGained));
                input.Feed(InputEvent.Moved(Pixel(e.motion.x, e.motion.y), new(e.motion.xrel, e.motion.yrel)));
                break;
            case SDL_EVENT_MOUSE_BUTTON_DOWN when ButtonOf(e.button.Button) is { } button:
                input.Feed(InputEvent.Down(button, Pixel(e.button.x, e.button.y)));
                break;
            case SDL_EVENT_MOUSE_BUTTON_UP when ButtonOf(e.button.Button) is { } button:
                input.Feed(InputEvent.Up(button, Pixel(e.button.x, e.button.y)));
                break;
            case SDL_EVENT_MOUSE_WHEEL when TurnsOf(e.wheel) is var turns and not 0:
                input.Feed(InputEvent.Wheel(StepsOf(turns, e.wheel.timestamp), Pixel(e.wheel.mouse_x, e.wheel.mouse_y)));
                break;
            case SDL_EVENT_FINGER_DOWN: Touch(InputKind.TouchDown, e.tfinger); break;
            case SDL_EVENT_FINGER_MOTION: Touch(InputKind.TouchMove, e.tfinger); break;
            case SDL_EVENT_FINGER_UP: Touch(InputKind.TouchUp, e.tfinger); break;
            case SDL_EVENT_FINGER_CANCELED: Touch(InputKind.TouchCancelled, e.tfinger); break;
            case SDL_EVENT_WINDOW_FOCUS_LOST or SDL_EVENT_WINDOW_MINIMIZED:
                StickyKeys.Restore();
                if (!IgnoresFocus) input.Feed(new(InputKind.FocusLost));
                break;
            case SDL_EVENT_WINDOW_FOCUS_GAINED:
                StickyKeys.DisableShortcut();
                input.Feed(new(InputKind.FocusGained));
                break;
            default: gamepads.Handle(e); break;
        }
    }

    Vector2 Pixel(float x, float y) => new Vector2(x, y) * window.PixelDensity;

    /// <summary>Handles a key press. Key repeat only applies to editing text.</summary>
    void Press(in SDL_KeyboardEvent e, Key key)
    {
        if (!e.down) world.Input.Feed(InputEvent.Up(key));
        else if (window.TextInput && IsPaste(e)) Type(DesktopWindow.ClipboardText);
        else if (window.TextInput && IsCommand(e, SDL_Keycode.SDLK_A)) world.Input.Feed(InputEvent.Typed(TextInput.SelectAll));
        else if ((IsCommand(e, SDL_Keycode.SDLK_C) || IsCommand(e, SDL_Keycode.SDLK_X))
            && world.Interface.Focus is TextInput { Selection: not "" and var selection })
        {
            DesktopWindow.Copy(selection);
            if (e.key == SDL_Keycode.SDLK_X) world.Input.Feed(InputEvent.Down(Key.Delete));
        }
        else if (!e.repeat || window.TextInput && key is Key.Backspace or Key.Delete or Key.Left or Key.Right)
            world.Input.Feed(InputEvent.Down(key));
    }

    /// <summary>Ctrl+V, Cmd+V or Shift+Insert. Letters count as labelled, not by position.</summary>
    static bool IsPaste(in SDL_KeyboardEvent e) =>
        IsCommand(e, SDL_Keycode.SDLK_V) || e.key == SDL_Keycode.SDLK_INSERT && (e.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0;

    static bool IsCommand(in SDL_KeyboardEvent e, SDL_Keycode letter) =>
        e.key == letter && (e.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0 && (e.mod & SDL_Keymod.SDL_KMOD_ALT) == 0;

    void Type(string text) { foreach (char letter in text) world.Input.Feed(InputEvent.Typed(letter)); }

    void Touch(InputKind kind, in SDL_TouchFingerEvent finger)
    {
        var size = new Vector2(window.Width, window.Height);
        Vector2 at = new Vector2(finger.x, finger.y) * size, by = new Vector2(finger.dx, finger.dy) * size;
        world.Input.Feed(InputEvent.Touch(kind, (int)finger.fingerID, at, by));
    }

    /// <summary>
    /// Turns of the mouse wheel, without sideways scrolling. While Shift is held, macOS reports them as sideways, with the opposite sign.
    /// </summary>
    static float TurnsOf(in SDL_MouseWheelEvent e) =>
        OperatingSystem.IsMacOS() && (SDL_GetModState() & SDL_Keymod.SDL_KMOD_SHIFT) != 0 && e.y == 0 ? -e.x : e.y;

    /// <summary>
    /// Steps of the mouse wheel. SDL reports a slow step as a tenth on macOS, so the first event after a pause counts as a whole one there.
    /// </summary>
    float StepsOf(float turns, ulong timestamp)
    {
        const ulong pause = 100_000_000;                          // in nanoseconds
        bool isFirst = timestamp - lastWheel > pause;
        lastWheel = timestamp;
        return OperatingSystem.IsMacOS() && isFirst ? MathF.CopySign(Math.Max(1, MathF.Abs(turns)), turns) : turns;
    }

    static MouseButton? ButtonOf(SDLButton button) => button switch
    {
        SDLButton.SDL_BUTTON_LEFT => MouseButton.Left,
        SDLButton.SDL_BUTTON_RIGHT => MouseButton.Right,
        SDLButton.SDL_BUTTON_MIDDLE => MouseButton.Middle,
        SDLButton.SDL_BUTTON_X1 => MouseButton.Back,
        SDLButton.SDL_BUTTON_X2 => MouseButton.Forward,
        _ => null,
    };

    /// <summary>Maps keys by their position, so that WASD is in the same place on every layout.</summary>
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
