/*
 * Checks how events of SDL become input of a World, from the keyboard, mouse, touch screen and
 * gamepads. Each test connects the shared window and world by creating InputDevices, then pushes
 * made-up events or moves a virtual gamepad, and reads the result from the world or its controls.
 * Send, Tilt and Connect end with Step, which pumps the events before it steps the world, so their
 * effect can be checked right after the call. The collection keeps these tests apart from others
 * that use a window, since SDL has one event queue for the process.
 */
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
        // Has to come before the window, because SDL chooses its video driver when that part of it
        // starts.
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        window = new("input", (640, 360));
    }

    public void Dispose() => window.Dispose();

    [DrawnFact]
    public void Texts_are_cut_and_pasted()
    {
        var input = new InputDevices(window, world);
        var field = new TextInput(default, maxLength: 100);
        var row = new Row(field);
        using (world.Enter())
        {
            world.Add(new Canvas("canvas").With(row.Build()));
            row.Show();
            field.Begin();
        }
        input.Update();
        const string address = "play.example.org:47800#0123456789abcdef";
        Assert.True(DesktopWindow.Copy(address));
        Control(SDL_Keycode.SDLK_V);
        Assert.Equal(address, field.Text);
        Control(SDL_Keycode.SDLK_A);
        Control(SDL_Keycode.SDLK_X);
        Assert.Equal("", field.Text);
        Control(SDL_Keycode.SDLK_V);
        Assert.Equal(address, field.Text);

        void Control(SDL_Keycode letter) => Send(new()
        {
            key = new() { type = SDL_EventType.SDL_EVENT_KEY_DOWN, down = true, key = letter, mod = SDL_Keymod.SDL_KMOD_LCTRL },
        });
    }

    /// <summary>
    /// The smallest panel that can hold the controls of a test. It places them side by side in the
    /// given order.
    /// </summary>
    sealed class Row(params Element[] controls) : Panel
    {
        protected override Element Layout() => new Stack(across: true).Fill().With(controls);
    }

    [DrawnFact]
    public void Holding_an_arrow_key_moves_through_a_text_but_not_out_of_it()
    {
        var input = new InputDevices(window, world);
        var field = new TextInput(default) { Text = "Zantrix", Size = new(200, 40) };
        // The button is to the left of the field. If the arrow key left the text, the focus would
        // move there.
        var row = new Row(new Button(new(default, default, default, default)) { Size = new(40, 40) }, field);
        using (world.Enter())
        {
            world.Add(new Canvas("canvas").With(row.Build()));
            row.Show();
            field.Begin();
        }
        input.Update();
        // From the end of "Zantrix", three steps lead to the place between "Zant" and "rix", where
        // the typed letter makes it "Zantorix".
        HoldLeft(steps: 3);
        Send(new() { key = new() { type = SDL_EventType.SDL_EVENT_KEY_UP, scancode = SDL_Scancode.SDL_SCANCODE_LEFT } });
        world.Input.Feed(InputEvent.Typed('o'));
        // Just five letters are left of the caret now, so most of these steps push against the
        // beginning of the text.
        HoldLeft(steps: 20);
        Assert.Equal(("Zantorix", field), (field.Text, world.Interface.Focus));

        void HoldLeft(int steps)
        {
            for (int i = 0; i < steps; i++)
                Send(new()
                {
                    key = new() { type = SDL_EventType.SDL_EVENT_KEY_DOWN, down = true, repeat = i > 0,
                        scancode = SDL_Scancode.SDL_SCANCODE_LEFT },
                });
        }
    }

    /// <summary>Otherwise, the gun would change twice when a finger slips, and be the same again.</summary>
    [DrawnFact]
    public void Sideways_scrolling_is_no_step_of_the_wheel()
    {
        // The constructor alone connects the window with the world, so the object needn't be kept
        // in a variable.
        _ = new InputDevices(window, world);
        world.Input.Bindings.Set(new ButtonBinding("Next", "Next", Key.None, MouseButton.WheelDown));
        // The tuple is evaluated from left to right. Send steps the world each time, so the press
        // from the first scroll is over when the second is checked.
        Assert.Equal((true, false), (Presses(0, -1), Presses(1, 0)));

        bool Presses(float x, float y)
        {
            Send(new() { wheel = new() { type = SDL_EventType.SDL_EVENT_MOUSE_WHEEL, x = x, y = y } });
            return world.Input.Pressed("Next");
        }
    }

    /// <summary>Otherwise, a match against bots would pause, and keys that the script holds would be released.</summary>
    [DrawnFact]
    public void Automated_runs_continue_when_the_window_loses_its_focus()
    {
        var automated = new World();
        _ = new InputDevices(window, world);
        _ = new InputDevices(window, automated) { IgnoresFocus = true };
        Send(new() { window = new() { type = SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST } });
        // Send steps just the field world, so this one needs a step of its own before its focus is
        // read.
        automated.Step(.02f);
        Assert.Equal((false, true), (world.Input.HasFocus, automated.Input.HasFocus));
    }

    /// <summary>Otherwise, players would keep running or firing after a gesture for the system, as with three fingers.</summary>
    [DrawnFact]
    public void Fingers_that_the_system_takes_over_release_their_button()
    {
        _ = new InputDevices(window, world);
        int clicks = 0;
        var button = new Button(new(default, default, default, default), () => clicks++);
        using (world.Enter()) world.Add(new Canvas("canvas").With(button.Fill()));
        Touch(SDL_EventType.SDL_EVENT_FINGER_DOWN);
        Assert.True(button.IsDown);
        // A cancelled finger differs from a lifted one: the button must come up without counting a
        // click.
        Touch(SDL_EventType.SDL_EVENT_FINGER_CANCELED);
        Assert.Equal((false, 0), (button.IsDown, clicks));

        void Touch(SDL_EventType type)
        {
            // SDL gives touches as fractions of the window, so this is its centre, which the
            // button covers.
            Send(new() { tfinger = new() { type = type, x = .5f, y = .5f } });
            Step();                                               // the first touch counts a frame later
        }
    }

    /// <summary>
    /// Otherwise, the player would keep running, a match against bots would go on, and each reconnection would use up another system
    /// handle.
    /// </summary>
    [DrawnFact]
    public unsafe void Disconnecting_a_gamepad_releases_its_stick_and_pauses()
    {
        _ = new InputDevices(window, world);
        var id = Connect();
        Tilt(id, short.MaxValue);
        // The raw value 32767 of SDL arrives as 1, the end of the range.
        Assert.Equal(1, world.Input.RawAxis(PadAxis.LeftX));
        SDL3.SDL_DetachVirtualJoystick(id);
        Step();
        Assert.Equal((0, false), (world.Input.RawAxis(PadAxis.LeftX), world.Input.HasFocus));
        // SDL finds a gamepad by its id just while it is open, so null shows that its handle was
        // closed.
        Assert.True(SDL3.SDL_GetGamepadFromID(id) is null);
        Send(new() { motion = new() { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, xrel = 1 } });
        Assert.True(world.Input.HasFocus);                        // the mouse turns the view at once
    }

    /// <summary>It would be in the middle of the screen after each death.</summary>
    [DrawnFact]
    public void The_pointer_is_hidden_while_a_gamepad_is_in_use()
    {
        var input = new InputDevices(window, world);
        Tilt(Connect(), short.MaxValue);
        // The visibility of the pointer is checked after Update, as Step alone doesn't call it.
        input.Update();
        Assert.False(SDL3.SDL_CursorVisible());
        Send(new() { motion = new() { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, xrel = 1 } });
        input.Update();
        Assert.True(SDL3.SDL_CursorVisible());
    }

    /// <summary>The second one works once the first is put aside. Until then, it may be noise, or the same gamepad again.</summary>
    [DrawnFact]
    public void One_gamepad_counts_at_a_time()
    {
        _ = new InputDevices(window, world);
        var (first, second) = (Connect(), Connect());
        Tilt(first, short.MaxValue);
        Thread.Sleep(1100);
        // The first stick is still held at the end of its range. Even after more than a second
        // without a change, it keeps the second gamepad out.
        Tilt(second, 3000);
        Tilt(second, -short.MaxValue);
        Assert.Equal(1, world.Input.RawAxis(PadAxis.LeftX));
        // 4000 of 32767 is about an eighth of the way, near enough to the centre to count as put
        // aside after the pause.
        Tilt(first, 4000);
        Thread.Sleep(1100);
        // The second stick has been fully to the left since before. It goes back halfway first, so
        // that the full tilt is a change again.
        Tilt(second, -short.MaxValue / 2);
        Tilt(second, -short.MaxValue);
        Assert.Equal(-1, world.Input.RawAxis(PadAxis.LeftX));
        // The loss of the gamepad that no longer counts must not reset the axis of the other one.
        SDL3.SDL_DetachVirtualJoystick(first);
        Step();
        Assert.Equal(-1, world.Input.RawAxis(PadAxis.LeftX));
    }

    [DrawnFact]
    public void Hints_name_the_buttons_as_the_gamepad_does()
    {
        _ = new InputDevices(window, world);
        PadButton[] buttons = [PadButton.A, PadButton.B, PadButton.X, PadButton.Y, PadButton.RightShoulder];
        // In the third row, PadButton.A is called B and PadButton.X is called Y: the values stand
        // for places on the gamepad, not for the letters printed there.
        foreach (var (vendor, product, names) in new (ushort, ushort, string)[] // USB ids of real models
            { (0x045e, 0x028e, "A B X Y RB"), (0x054c, 0x0ce6, "✕ ○ □ △ R1"), (0x057e, 0x2009, "B A Y X R") })
        {
            var id = Connect(vendor, product);
            Assert.Equal(names, string.Join(' ', buttons.Select(world.Input.Bindings.NameOf)));
            // Has to go before the next one connects, because one gamepad counts at a time.
            SDL3.SDL_DetachVirtualJoystick(id);
            Step();
        }
    }

    unsafe SDL_JoystickID Connect(ushort vendor = 0, ushort product = 0)
    {
        // SDL tells versions of this struct apart by its size. The type makes it a gamepad rather
        // than a plain joystick.
        var description = new SDL_VirtualJoystickDesc
        {
            version = (uint)sizeof(SDL_VirtualJoystickDesc), type = (ushort)SDL_JoystickType.SDL_JOYSTICK_TYPE_GAMEPAD,
            naxes = 6, nbuttons = 15, vendor_id = vendor, product_id = product,
        };
        var id = SDL3.SDL_AttachVirtualJoystick(&description);
        // InputDevices opens the gamepad when the event of its arrival is pumped. Tilt depends on
        // this, as it looks the open gamepad up by its id.
        Step();
        return id;
    }

    unsafe void Tilt(SDL_JoystickID id, int value)
    {
        var stick = SDL3.SDL_GetGamepadJoystick(SDL3.SDL_GetGamepadFromID(id));
        // Axis 0 is the left stick's horizontal one. SDL takes the new value over when events are
        // pumped, hence the Step.
        Assert.True(SDL3.SDL_SetJoystickVirtualAxis(stick, 0, (short)value));
        Step();
    }

    unsafe void Send(SDL_Event e)
    {
        // SDL copies the event into its queue, so the pointer to the parameter needn't outlive the
        // call.
        SDL3.SDL_PushEvent(&e);
        Step();
    }

    void Step()
    {
        window.PumpEvents();
        world.Step(.02f);
    }
}
