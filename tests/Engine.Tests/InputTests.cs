/*
 * Feeds simulated device events into the input system of a test world and checks what named
 * buttons, axes, hints and saved bindings report afterwards. The constructor binds a few actions
 * that the tests share, and some tests add or rebind others. Step feeds its events and then
 * advances the world by one frame, so the state that a test reads is that of the latest frame.
 * Grouping therefore matters: events in one call share a frame, and a call without events lets a
 * frame pass.
 */
using System.Numerics;
using Engine.Input;

namespace Tests;

public sealed class InputTests : GameTest
{
    const float Frame = 1 / 60f;

    InputSystem Input => World.Input;

    /// <summary>
    /// Fire has a key, a mouse button and a gamepad button, so one action can be tested with
    /// several devices. Across has no keys of its own but names two other buttons, the negative one
    /// first: D holds Right and gives 1.
    /// </summary>
    public InputTests()
    {
        Input.Bindings.Set(new ButtonBinding("Fire", "Fire", Key.F, MouseButton.Left, PadButton.RightTrigger));
        Input.Bindings.Set(new ButtonBinding("Jump", "Jump", Key.Space, null, PadButton.A));
        Input.Bindings.Set(new ButtonBinding("Left", "Left", Key.A));
        Input.Bindings.Set(new ButtonBinding("Right", "Right", Key.D));
        Input.Bindings.Set(new AxisBinding("Across", "Left", "Right", PadAxis.LeftX));
    }

    void Step(params InputEvent[] events)
    {
        foreach (var e in events) Input.Feed(e);
        World.Step(Frame);
    }

    (bool Held, bool Pressed, bool Clicked) Fire => (Input.Held("Fire"), Input.Pressed("Fire"), Input.Clicked("Fire"));

    /// <summary>
    /// Pairs of events that press and release Fire. The last pair moves the trigger as an axis,
    /// from 1 back to 0, and has to act like the trigger button that Fire is bound to.
    /// </summary>
    public static TheoryData<InputEvent, InputEvent> Ways => new()
    {
        { InputEvent.Down(Key.F), InputEvent.Up(Key.F) },
        { InputEvent.Down(MouseButton.Left, default), InputEvent.Up(MouseButton.Left, default) },
        { InputEvent.Down(PadButton.RightTrigger), InputEvent.Up(PadButton.RightTrigger) },
        { InputEvent.AxisMoved(PadAxis.RightTrigger, 1), InputEvent.AxisMoved(PadAxis.RightTrigger, 0) },
    };

    [Theory, MemberData(nameof(Ways))]
    public void A_press_counts_once_and_clicks_on_release(InputEvent down, InputEvent up)
    {
        Step(down);
        Assert.Equal((true, true, false), Fire);
        Step();
        Assert.Equal((true, false, false), Fire);
        Step(up);
        Assert.Equal((false, false, true), Fire);
        Step();
        Assert.Equal((false, false, false), Fire);
    }

    [Theory, MemberData(nameof(Ways))]
    public void A_tap_shorter_than_a_frame_is_not_lost(InputEvent down, InputEvent up)
    {
        // Both events arrive before the world steps, so the frame has to show the press and keep
        // the release for later. The second tap comes while that release is still due: it counts
        // as a new press, and the click appears only in the first frame without events.
        Step(down, up);
        Assert.Equal((true, true, false), Fire);
        Step(down, up);
        Assert.Equal((true, true, false), Fire);                  // nor is a second tap right after it
        Step();
        Assert.Equal((false, false, true), Fire);
    }

    [Fact]
    public void Releasing_a_touch_button_clicks_unless_the_finger_has_left_it()
    {
        foreach (bool dragged in (bool[])[false, true])
        {
            // No binding exists for Bomb; SetButton drives it by name alone. The second round
            // reuses the button, so the click of the first must not linger.
            Input.SetButton("Bomb", true);
            Step();
            Assert.True(Input.Pressed("Bomb"));
            Input.SetButton("Bomb", false, dragged);
            Step();
            Assert.Equal(!dragged, Input.Clicked("Bomb"));
        }
    }

    [Fact]
    public void Held_keys_must_be_pressed_again_after_a_reset()
    {
        // The key and the fully tilted stick both push Across, yet it reads 1 and not 2. After
        // ClearAll neither sends a release, so the zeros below come from the reset alone.
        Step(InputEvent.Down(Key.F), InputEvent.Down(Key.D), InputEvent.AxisMoved(PadAxis.LeftX, 1));
        Assert.Equal(1, Input.Axis("Across"));
        Input.ClearAll();
        Step();
        Assert.Equal((false, false, false), Fire);
        Assert.Equal(0, Input.Axis("Across"));
        Step(InputEvent.Down(Key.F));
        Assert.True(Input.Pressed("Fire"));
    }

    [Fact]
    public void Losing_the_focus_releases_all_keys()
    {
        Step(InputEvent.Down(Key.D));
        // No key-up event follows for D, so the axis can only return to 0 if the loss of focus
        // itself releases the key.
        Step(new InputEvent(InputKind.FocusLost));
        Assert.Equal(0, Input.Axis("Across"));
    }

    [Theory]
    [InlineData(.1f, .1f, 0, 0)]
    [InlineData(1, 0, 1, 0)]
    [InlineData(.7071f, .7071f, .7071f, .7071f)]
    public void Sticks_have_a_dead_zone(float x, float y, float across, float along)
    {
        // Along gets no buttons, only the stick. Both axes are fed in one frame because the cases
        // are about the stick as a whole: .1 on both gives nothing, while a full diagonal of .7071
        // each passes unchanged.
        Input.Bindings.Set(new AxisBinding("Along", "", "", PadAxis.LeftY));
        Step(InputEvent.AxisMoved(PadAxis.LeftX, x), InputEvent.AxisMoved(PadAxis.LeftY, y));
        Assert.Equal(across, Input.Axis("Across"), .001f);
        Assert.Equal(along, Input.Axis("Along"), .001f);
    }

    [Theory]
    [InlineData(Key.Space, "Space"), InlineData(Key.Other + 92, "Num 4"), InlineData((Key)639, "639")]
    public void Rebinding_a_key_removes_its_old_binding_and_can_be_saved(Key key, string label)
    {
        // An empty label makes the hint fall back on the key's own name, as with Space, or on its
        // number, as with 639.
        Input.Bindings.KeyLabel = static key => key == Key.Other + 92 ? "Num 4" : "";
        // Jump owns the key first, so that binding it to Fire has to take it away from Jump.
        Input.Bindings.Choices = $"Jump={key},None,,A";
        InputEvent? chosen = null;
        Input.NextPress = e => chosen = e;
        Step(InputEvent.Down(key), InputEvent.Up(key));
        Assert.False(Input.Pressed("Jump"));                      // choosing a key doesn't trigger its action
        Input.Bindings.Rebind("Fire", chosen!.Value);
        Step(InputEvent.Down(key));
        Assert.Equal((true, false), (Input.Pressed("Fire"), Input.Pressed("Jump")));
        Assert.Equal((label, ""), (Input.Bindings.HintFor("Fire", pad: false), Input.Bindings.HintFor("Jump", pad: false)));

        string kept = Input.Bindings.Choices;
        Input.Bindings.Reset();
        Assert.Equal("LMB", Input.Bindings.HintFor("Fire", pad: false));
        // The kept choices come last and must still take effect after entries with no equals sign,
        // an action that isn't bound and values out of place.
        Input.Bindings.Choices = "Nonsense;Dance=Q,None,,A;Jump=Quark,,,;Jump=640,None,,A;Jump=A,None,99,A;" + kept;
        Assert.Equal((label, ""), (Input.Bindings.HintFor("Fire", pad: false), Input.Bindings.HintFor("Jump", pad: false)));
    }

    [Fact]
    public void A_pulled_trigger_can_be_bound()
    {
        Input.NextPress = e => Input.Bindings.Rebind("Jump", e);
        // A pull of .2 is too weak to be chosen, so NextPress is still waiting; .8 is enough. The
        // trigger then has to return to 0 before a new pull can count as a press of Jump, which
        // has taken it from Fire.
        Step(InputEvent.AxisMoved(PadAxis.RightTrigger, .2f));
        Assert.NotNull(Input.NextPress);
        Step(InputEvent.AxisMoved(PadAxis.RightTrigger, .8f));
        Step(InputEvent.AxisMoved(PadAxis.RightTrigger, 0));
        Step(InputEvent.AxisMoved(PadAxis.RightTrigger, 1));
        Assert.Equal((true, false), (Input.Pressed("Jump"), Input.Pressed("Fire")));
    }

    /// <summary>Gamepads with a gyroscope report turning as mouse movement.</summary>
    [Fact]
    public void Mouse_movement_counts_as_a_change_of_device_only_after_the_gamepad_was_put_aside()
    {
        void Turn(float seconds) { for (float t = 0; t < seconds; t += Frame) Step(InputEvent.Moved(default, new(20, 0))); }
        Step(InputEvent.Down(PadButton.A));
        Turn(2);
        Assert.True(Input.UsesGamepad);                           // the button is still held
        Step(InputEvent.Up(PadButton.A));
        // Movement during the two seconds with the button held doesn't count. After the release .9
        // seconds are too few and 1.1 are enough.
        Turn(.9f);
        Assert.True(Input.UsesGamepad);
        Turn(.2f);
        Assert.False(Input.UsesGamepad);
    }

    [Fact]
    public void Chosen_keys_win_over_the_defaults_of_a_newer_version()
    {
        Input.Bindings.Choices = "Jump=R,None,,A";
        Input.Bindings.Set(new ButtonBinding("Reload", "Reload", Key.R, null, PadButton.A)); // new, and shares a gamepad button with Jump
        // Applying the choices again settles the clash over R in favour of Jump. Reload loses only
        // that key and keeps the gamepad button A, which both may share.
        Input.Bindings.Choices = "Jump=R,None,,A";
        Step(InputEvent.Down(Key.R));
        Assert.Equal((true, false), (Input.Pressed("Jump"), Input.Pressed("Reload")));
        Assert.Equal("A", Input.Bindings.HintFor("Reload", pad: true));
    }

    [Fact]
    public void Each_step_of_the_wheel_is_a_press_and_can_be_bound()
    {
        Input.Bindings.Set(new ButtonBinding("Next", "Next", Key.None, MouseButton.WheelDown));
        // Gives each turn a frame of its own and counts the frames in which Next was pressed.
        int Presses(params float[] turns)
        {
            int count = 0;
            foreach (float turn in turns)
            {
                Step(InputEvent.Wheel(turn, default));
                if (Input.Pressed("Next")) count++;
            }
            return count;
        }
        Assert.Equal((2, 0), (Presses(-1, -1), Presses(1, 1)));
        for (int step = 0; step < 3; step++)
        {
            // Four quarter turns add up to one whole step and so to one press.
            Assert.Equal(1, Presses(-.25f, -.25f, -.25f, -.25f));
            World.Run(.12f);
        }
        Input.NextPress = e => Input.Bindings.Rebind("Jump", e);
        // The first step is used up by the choice and binds the wheel to Jump; the second one
        // already presses Jump, so Next counts none.
        Assert.Equal(0, Presses(-1, -1));
        Assert.True(Input.Pressed("Jump"));
    }

    /// <summary>Otherwise, two fingers on a touchpad would choose a random gun, and switch again after they have left.</summary>
    [Theory]
    [InlineData(1, new[] { -.1f, -.7f, -2, -1.3f, -1, -.6f, -.2f, -.1f })]
    [InlineData(0, new[] { -.1f, -.4f })]
    public void A_swipe_on_a_touchpad_is_one_press_and_a_touch_is_none(int expected, float[] turns)
    {
        Input.Bindings.Set(new ButtonBinding("Next", "Next", Key.None, MouseButton.WheelDown));
        for (int swipe = 0; swipe < 3; swipe++)
        {
            int presses = 0;
            foreach (float turn in turns)
            {
                Step(InputEvent.Wheel(turn, default));
                if (Input.Pressed("Next")) presses++;
            }
            // The long swipe adds up to 6 steps but may press only once. The short touch adds up
            // to half a step, so its remainder must be dropped in the pause, or the second round
            // would complete a step.
            Assert.Equal(expected, presses);
            World.Run(.3f);
        }
    }

    [Fact]
    public void Reading_input_does_not_allocate()
    {
        void Frames()
        {
            // Feeding, stepping and both kinds of lookup by name are all inside the measured code,
            // so an allocation in one of them fails the test.
            for (int i = 0; i < 50; i++)
            {
                Input.Feed(InputEvent.Moved(new Vector2(i, 5), new(1, 0)));
                World.Step(Frame);
                _ = Input.Axis("Across") + (Input.Pressed("Fire") ? 1 : 0);
            }
        }
        Assert.Equal(0, Allocations.Of(Frames));
    }
}
