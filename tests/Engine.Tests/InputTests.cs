using System.Numerics;
using Engine.Input;

namespace Tests;

public sealed class InputTests : GameTest
{
    const float Frame = 1 / 60f;

    InputRoom Input => World.Input;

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

    public static TheoryData<InputEvent, InputEvent> Ways => new()
    {
        { InputEvent.Down(Key.F), InputEvent.Up(Key.F) },
        { InputEvent.Down(MouseButton.Left, default), InputEvent.Up(MouseButton.Left, default) },
        { InputEvent.Down(PadButton.RightTrigger), InputEvent.Up(PadButton.RightTrigger) },
        { InputEvent.Tilted(PadAxis.RightTrigger, 1), InputEvent.Tilted(PadAxis.RightTrigger, 0) },
    };

    [Theory, MemberData(nameof(Ways))]
    public void A_press_is_new_once_and_a_click_when_it_ends(InputEvent down, InputEvent up)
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
        Step(down, up);
        Assert.Equal((true, true, false), Fire);
        Step(down, up);
        Assert.Equal((true, true, false), Fire);                  // and neither is a second one right after it
        Step();
        Assert.Equal((false, false, true), Fire);
    }

    [Fact]
    public void Letting_go_of_a_button_on_the_screen_is_a_click_unless_the_finger_was_dragged_away()
    {
        foreach (bool dragged in (bool[])[false, true])
        {
            Input.SetButton("Bomb", true);
            Step();
            Assert.True(Input.Pressed("Bomb"));
            Input.SetButton("Bomb", false, dragged);
            Step();
            Assert.Equal(!dragged, Input.Clicked("Bomb"));
        }
    }

    [Fact]
    public void Everything_must_be_pressed_anew_after_a_clearing()
    {
        Step(InputEvent.Down(Key.F), InputEvent.Down(Key.D), InputEvent.Tilted(PadAxis.LeftX, 1));
        Assert.Equal(1, Input.Axis("Across"));
        Input.ClearAll();
        Step();
        Assert.Equal((false, false, false), Fire);
        Assert.Equal(0, Input.Axis("Across"));
        Step(InputEvent.Down(Key.F));
        Assert.True(Input.Pressed("Fire"));
    }

    [Fact]
    public void Nothing_stays_held_when_the_window_loses_the_keys()
    {
        Step(InputEvent.Down(Key.D));
        Step(new InputEvent(InputKind.FocusLost));
        Assert.Equal(0, Input.Axis("Across"));
    }

    [Theory]
    [InlineData(.1f, .1f, 0, 0)]
    [InlineData(1, 0, 1, 0)]
    [InlineData(.7071f, .7071f, .7071f, .7071f)]
    public void A_stick_rests_in_the_middle_and_points_where_it_is_tilted(float x, float y, float across, float along)
    {
        Input.Bindings.Set(new AxisBinding("Along", "", "", PadAxis.LeftY));
        Step(InputEvent.Tilted(PadAxis.LeftX, x), InputEvent.Tilted(PadAxis.LeftY, y));
        Assert.Equal(across, Input.Axis("Across"), .001f);
        Assert.Equal(along, Input.Axis("Along"), .001f);
    }

    [Fact]
    public void A_new_key_is_taken_from_its_old_action_and_the_choice_can_be_kept()
    {
        InputEvent? chosen = null;
        Input.NextPress = e => chosen = e;
        Step(InputEvent.Down(Key.Space), InputEvent.Up(Key.Space));
        Assert.False(Input.Pressed("Jump"));                      // choosing a key doesn't make one jump
        Input.Bindings.Rebind("Fire", chosen!.Value);
        Step(InputEvent.Down(Key.Space));
        Assert.Equal((true, false), (Input.Pressed("Fire"), Input.Pressed("Jump")));
        Assert.Equal(("Space", ""), (Input.Bindings.HintFor("Fire", pad: false), Input.Bindings.HintFor("Jump", pad: false)));

        string kept = Input.Bindings.Choices;
        Input.Bindings.Reset();
        Assert.Equal("LMB", Input.Bindings.HintFor("Fire", pad: false));
        Input.Bindings.Choices = "Nonsense;Dance=Q,None,,A;Jump=Quark,,,;" + kept;
        Assert.Equal(("Space", ""), (Input.Bindings.HintFor("Fire", pad: false), Input.Bindings.HintFor("Jump", pad: false)));
    }

    [Fact]
    public void Reading_input_makes_no_garbage()
    {
        void Frames()
        {
            for (int i = 0; i < 50; i++)
            {
                Input.Feed(InputEvent.Moved(new Vector2(i, 5), new(1, 0)));
                World.Step(Frame);
                _ = Input.Axis("Across") + (Input.Pressed("Fire") ? 1 : 0);
            }
        }
        Frames();
        long before = GC.GetAllocatedBytesForCurrentThread();
        Frames();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }
}
