using System.Numerics;
using Engine;
using Engine.Input;
using Engine.Interface;

namespace Tests;

/// <summary>A press counts only for a control that was visible when the player decided to press.</summary>
public sealed class PressGuardTests : GameTest
{
    public enum Device { Mouse, Touch, Enter, A }

    static readonly ControlStyle look = new(default, default, default, default);
    static readonly Vector2 middle = new(640, 360);

    readonly Canvas canvas;
    int clicks;

    public PressGuardTests() => canvas = World.Add(new Canvas("test"));

    public static TheoryData<Device> Devices => [.. Enum.GetValues<Device>()];

    /// <summary>A panel with one button in the middle of the window.</summary>
    sealed class Question(Action<Question> clicked, bool isConsequential = false) : Panel
    {
        public Button Answer { get; } = new(look) { Size = new(200, 60), IsConsequential = isConsequential };

        public override Element? FirstFocus => Answer;

        protected override Element Layout()
        {
            Answer.Clicked += () => clicked(this);
            return new Element().Fill().With(Answer.At(.5f, .5f));
        }

        public override bool GoBack()
        {
            Close();
            return true;
        }
    }

    Question Add(Action<Question>? clicked = null, bool isConsequential = false)
    {
        var question = new Question(clicked ?? (_ => clicks++), isConsequential);
        canvas.Add(question.Build());
        return question;
    }

    void Tap(Device device, float pause = .1f, Vector2? place = null)
    {
        var at = place ?? middle;
        var (down, up) = device switch
        {
            Device.Mouse => (InputEvent.Down(MouseButton.Left, at), InputEvent.Up(MouseButton.Left, at)),
            Device.Touch => (InputEvent.Touch(InputKind.TouchDown, 1, at), InputEvent.Touch(InputKind.TouchUp, 1, at)),
            Device.Enter => (InputEvent.Down(Key.Enter), InputEvent.Up(Key.Enter)),
            _ => (InputEvent.Down(PadButton.A), InputEvent.Up(PadButton.A)),
        };
        World.Input.Feed(down);
        World.Run(.04f);
        World.Input.Feed(up);
        World.Run(.04f + pause);
    }

    [Theory]
    [MemberData(nameof(Devices))]
    public void Tapping_that_began_in_the_game_doesnt_reach_a_panel_that_opens(Device device)
    {
        Tap(device);
        Add().Show();
        for (int i = 0; i < 15; i++) Tap(device, .1f);
        Assert.Equal(0, clicks);
        World.Run(.6f);
        Tap(device);
        Assert.Equal(1, clicks);
    }

    [Theory]
    [MemberData(nameof(Devices))]
    public void A_panel_that_opens_by_itself_needs_a_moment(Device device)
    {
        var question = Add();
        question.Show();
        World.Run(.2f);
        Tap(device, .6f);
        Assert.Equal(0, clicks);
        Tap(device);
        Assert.Equal(1, clicks);
    }

    [Theory]
    [MemberData(nameof(Devices))]
    public void A_double_press_never_spends_when_the_button_offers_something_else(Device device)
    {
        var question = Add(q =>
        {
            clicks++;
            q.Answer.IsConsequential = true;
            q.Answer.ChangeAction();
        });
        question.Show();
        World.Run(1);
        for (int i = 0; i < 8; i++) Tap(device);
        Assert.Equal(1, clicks);
        World.Run(.6f);
        Tap(device);
        Assert.Equal(device is Device.Enter or Device.A ? 1 : 2, clicks);       // a key needs the focus, which has to be moved there
    }

    [Theory]
    [MemberData(nameof(Devices))]
    public void Players_may_tap_through_windows_that_they_opened_but_never_into_a_consequence(Device device)
    {
        var last = Add(isConsequential: true);
        var third = Add(q => { clicks += 10; q.Close(); last.Show(); });
        var second = Add(q => { clicks += 10; q.Close(); third.Show(); });
        second.Show();
        World.Run(1);
        for (int i = 0; i < 12; i++) Tap(device, .25f);
        Assert.Equal(20, clicks);
    }

    [Fact]
    public void A_press_elsewhere_counts_at_once_after_the_players_own()
    {
        var other = canvas.Add(new Button(look, () => clicks++) { Size = new(100, 40) }.At(0, 0)).Hidden();
        Add(_ => other.Active = true).Show();
        World.Run(1);
        Tap(Device.Mouse, .02f);
        Tap(Device.Mouse, .02f, new(50, 20));
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void A_button_that_moves_under_the_pointer_ignores_the_press_that_was_meant_for_its_neighbour()
    {
        var list = new Stack(gap: 0).At(0, 0, width: 200);
        Button first = new(look) { Size = new(0, 40) }, second = new(look, () => clicks++) { Size = new(0, 40) };
        Add().Show();
        canvas.Add(list).With(first, second);
        World.Run(1);
        first.Active = false;
        World.Run(.2f);
        Tap(Device.Mouse, .6f, new(100, 20));
        Assert.Equal(0, clicks);
        Tap(Device.Mouse, 0, new(100, 20));
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Rows_that_the_player_scrolls_respond_at_once()
    {
        var list = new ScrollList(0).At(0, 0, width: 200, height: 200);
        for (int i = 0; i < 20; i++) list.Content.Add(new Button(look, () => clicks++) { Size = new(0, 40) });
        Add().Show();
        canvas.Add(list);
        World.Run(1);
        World.Input.Feed(InputEvent.Wheel(-2, new(100, 20)));
        World.Run(.04f);
        Tap(Device.Mouse, 0, new(100, 20));
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void The_focus_never_moves_to_a_consequence_by_itself()
    {
        var question = Add(isConsequential: true);
        question.Show();
        World.Run(1);
        Tap(Device.Enter, .6f);
        Tap(Device.Enter, .6f);
        Assert.Equal(0, clicks);
    }

    [Fact]
    public void A_stick_that_is_still_held_doesnt_steer_the_next_panel()
    {
        World.Input.Feed(InputEvent.AxisMoved(PadAxis.LeftY, 1));
        World.Run(.1f);
        var list = Add();
        var below = ((Element)list.Object).Add(new Button(look) { Size = new(200, 60) }.At(.5f, .8f));
        list.Show();
        World.Run(1);
        World.Input.Feed(InputEvent.AxisMoved(PadAxis.LeftY, .9f));
        World.Run(1);
        Assert.NotSame(below, World.Interface.Focus);
        World.Input.Feed(InputEvent.AxisMoved(PadAxis.LeftY, 0));
        World.Input.Feed(InputEvent.AxisMoved(PadAxis.LeftY, 1));
        World.Run(1);
        Assert.Same(below, World.Interface.Focus);
    }

    /// <summary>A trigger shows its button.</summary>
    sealed class Page(Button button) : Panel
    {
        public override Element? FirstFocus => button;
        protected override Element Layout() => new Element().Fill().With(button.At(.5f, .5f).Hidden());
        public override bool OnButton(PadButton pressed) => button.Active = pressed == PadButton.RightTrigger;
    }

    [Fact]
    public void A_page_opened_with_a_trigger_responds_at_once_but_not_to_a_trigger_still_used_in_the_fight()
    {
        var button = new Button(look, () => clicks++) { Size = new(200, 60) };
        var page = new Page(button);
        canvas.Add(page.Build());
        Pull();
        page.Show();
        for (int i = 0; i < 8; i++) Pull();
        Assert.False(button.Active);
        World.Run(.6f);
        Pull();
        Tap(Device.A);
        Assert.Equal(1, clicks);

        void Pull()
        {
            World.Input.Feed(InputEvent.AxisMoved(PadAxis.RightTrigger, 1));
            World.Run(.04f);
            World.Input.Feed(InputEvent.AxisMoved(PadAxis.RightTrigger, 0));
            World.Run(.1f);
        }
    }

    [Fact]
    public void Typing_continues_when_another_panel_opens()
    {
        string sent = "";
        var input = new TextInput(default) { Size = new(200, 40) };
        input.Submitted += text => sent += text;
        var form = Add();
        ((Element)form.Object).Add(input.At(0, 0));
        form.Show();
        input.Begin();
        World.Input.Feed(InputEvent.Typed('a'));
        World.Run(1);
        Add().Show();
        World.Input.Feed(InputEvent.Typed('b'));
        World.Run(.04f);
        Assert.Equal(("ab", ""), (input.Text, sent));
        Tap(Device.Enter);
        Assert.Equal("ab", sent);
        input.Begin();
        World.Interface.SetFocus(null);
        Assert.Equal("ab", sent);                                        // ending text input doesn't submit it
    }

    [Fact]
    public void Keys_of_the_game_keep_working_until_the_player_moves_the_focus()
    {
        World.Input.Bindings.Set(new ButtonBinding("jump", "", Key.Space, null, PadButton.A));
        canvas.Add(new Deathbed(() => clicks++).Build()).Active = true;
        World.Run(1);
        World.Input.Feed(InputEvent.Down(Key.Space));
        World.Run(.04f);
        Assert.Equal((true, 0), (World.Input.Held("jump"), clicks));
        World.Input.Feed(InputEvent.Up(Key.Space));
        World.Run(1);
        World.Input.Feed(InputEvent.Down(Key.Down));
        World.Input.Feed(InputEvent.Up(Key.Down));
        World.Input.Feed(InputEvent.Down(Key.Space));
        World.Run(.04f);
        Assert.Equal((false, 1), (World.Input.Held("jump"), clicks));
    }

    sealed class Deathbed(Action clicked) : Panel
    {
        public override bool LeavesToGame(string control) => control == "jump";
        protected override Element Layout() => new Element().Fill().With(new Button(look, clicked) { Size = new(200, 60) }.At(.5f, .5f));
    }

    [Fact]
    public void Key_bindings_ignore_repeated_presses()
    {
        Add(_ => World.Input.NextPress = _ => clicks++).Show();
        World.Run(1);
        for (int i = 0; i < 5; i++) Tap(Device.Mouse, .1f);
        Assert.Equal(0, clicks);
        World.Run(.6f);
        Tap(Device.Mouse);
        Assert.Equal(1, clicks);
    }
}
