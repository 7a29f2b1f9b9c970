using Engine;
using Engine.Desktop;
using Engine.Desktop.Input;
using Engine.Input;
using Engine.Interface;
using SDL;

namespace Tests;

[Collection(nameof(DesktopWindow))]                             // one at a time
public sealed class InputDevicesTests : IDisposable
{
    readonly World world = new();
    readonly DesktopWindow window;

    public InputDevicesTests()
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        window = new("input", (640, 360));
    }

    public void Dispose() => window.Dispose();

    [DrawnFact]
    public void Control_V_pastes_into_the_focused_field()
    {
        var input = new InputDevices(window, world);
        var field = new TextInput(default, maxLength: 100);
        using (world.Enter())
        {
            world.Add(new Canvas("canvas").With(field));
            field.Begin();
        }
        input.Update();
        const string address = "play.example.org:47800#0123456789abcdef";
        Assert.True(DesktopWindow.Copy(address));
        Send(new()
        {
            key = new() { type = SDL_EventType.SDL_EVENT_KEY_DOWN, down = true, scancode = SDL_Scancode.SDL_SCANCODE_V,
                key = SDL_Keycode.SDLK_V, mod = SDL_Keymod.SDL_KMOD_LCTRL },
        });
        Assert.Equal(address, field.Text);
    }

    /// <summary>Otherwise, a match against bots would pause, and keys that the script holds would be released.</summary>
    [DrawnFact]
    public void Automated_runs_continue_when_the_window_loses_its_focus()
    {
        var automated = new World();
        _ = new InputDevices(window, world);
        _ = new InputDevices(window, automated) { IgnoresFocus = true };
        Send(new() { window = new() { type = SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST } });
        automated.Step(.02f);
        Assert.Equal((false, true), (world.Input.HasFocus, automated.Input.HasFocus));
    }

    /// <summary>Otherwise, the player would keep running, and each reconnection would use up another system handle.</summary>
    [DrawnFact]
    public unsafe void Disconnecting_a_gamepad_releases_its_stick()
    {
        _ = new InputDevices(window, world);
        var description = new SDL_VirtualJoystickDesc
        {
            version = (uint)sizeof(SDL_VirtualJoystickDesc), type = (ushort)SDL_JoystickType.SDL_JOYSTICK_TYPE_GAMEPAD,
            naxes = 6, nbuttons = 15,
        };
        var id = SDL3.SDL_AttachVirtualJoystick(&description);
        Step();
        var pad = SDL3.SDL_GetGamepadFromID(id);
        Assert.True(SDL3.SDL_SetJoystickVirtualAxis(SDL3.SDL_GetGamepadJoystick(pad), 0, short.MaxValue));
        Step();
        Assert.Equal(1, world.Input.RawAxis(PadAxis.LeftX));
        SDL3.SDL_DetachVirtualJoystick(id);
        Step();
        Assert.Equal(0, world.Input.RawAxis(PadAxis.LeftX));
        Assert.True(SDL3.SDL_GetGamepadFromID(id) is null);
    }

    unsafe void Send(SDL_Event e)
    {
        SDL3.SDL_PushEvent(&e);
        Step();
    }

    void Step()
    {
        window.PumpEvents();
        world.Step(.02f);
    }
}
