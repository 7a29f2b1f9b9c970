/*
 * Builds controls on a canvas in a test world and checks their layout, focus, scrolling, text
 * editing and drawing without opening a window. Tests either add controls directly to the canvas
 * or open them in a panel through Open, which matters for keyboard and gamepad focus. Input goes
 * in as raw events through World.Input or as whole clicks and presses through the screen helper.
 * Areas are calculated and events handled while the world advances, so tests step or run it after
 * a change and before they read positions or results.
 */
using System.Numerics;
using Engine;
using Engine.Input;
using Engine.Interface;

namespace Tests;

/// <summary>Layout, pointer, keyboard and gamepad input, without a window.</summary>
public sealed class InterfaceTests : GameTest
{
    /// <summary>
    /// Empty styles are enough, since the tests look at behaviour and positions and not at how
    /// controls are drawn.
    /// </summary>
    static readonly ControlStyle look = new(default, default, default, default);
    static readonly BoxStyle none = default;

    readonly Canvas canvas;
    readonly Screen screen;

    public InterfaceTests()
    {
        canvas = World.Add(new Canvas("test"));
        screen = new(World);
    }

    /// <summary>
    /// The fixed size makes positions predictable, and the name is what screen.Click looks for.
    /// </summary>
    static Button Named(string name, Action? clicked = null) => new Button(look, clicked) { Size = new(100, 40) }.Named(name);

    /// <summary>Opens a panel with these controls in a column.</summary>
    sealed class Sheet(Func<Element[]> controls, Element? first = null) : Panel
    {
        /// <summary>
        /// Names the control that has the focus when the panel opens; null leaves the choice to the
        /// interface.
        /// </summary>
        public override Element? FirstFocus => first;

        protected override Element Layout() => new Stack(gap: 10).At(0, 0, width: 400, height: 600).With(controls());
    }

    /// <summary>
    /// Returns the same panel, so that a test can open it and keep it for closing in one statement.
    /// </summary>
    T Open<T>(T panel) where T : Panel
    {
        canvas.Add(panel.Build());
        panel.Show();
        World.Run(.6f);                                                  // a panel that opens by itself ignores presses at first
        return panel;
    }

    // ---- layout ----

    [Theory]
    [InlineData(1280, 720, 1, 1280)]
    [InlineData(2560, 1440, 2, 1280)]
    [InlineData(1000, 800, 1000 / 1280f, 1280)]
    [InlineData(2160, 720, 1, 2160)]
    public void A_window_of_any_size_shows_at_least_the_reference(int width, int height, float scale, float extent)
    {
        // The scale is the smaller of width / 1280 and height / 720, so the reference fits in both
        // directions and the other side gains space. For 1000 x 800 that is .78 rather than 1.11,
        // and for 2160 x 720 it is 1, which leaves 2160 units of width.
        World.Drawing.WindowSize = new(width, height);
        // Anchored to the bottom right corner and moved 10 units inwards, so its far corner must
        // lie 10 units before the extent of the canvas at each scale.
        var corner = canvas.Add(new Element().At(1, 1, -10, -10, 100, 50));
        World.Step(.02f);
        Assert.Equal(scale, canvas.PixelsPerUnit, 4);
        Assert.Equal(extent, canvas.Extent.X, .5f);
        Assert.Equal(canvas.Extent - new Vector2(10), corner.Area.TopLeft + corner.Area.Size);
    }

    [Fact]
    public void Stacks_distribute_free_space_and_follow_size_changes()
    {
        var (first, rest, last) = (new Element { Size = new(50, 0) }, new Element { Grow = 1 }, new Label("x", 20));
        canvas.Add(new Stack(across: true, gap: 10).At(0, 0, width: 400, height: 40)).With(first, rest, last);
        World.Step(.02f);
        float before = rest.Area.Width;
        last.Set("a much longer text");
        World.Step(.02f);
        // Of the 400 units, 50 go to the first element, 20 to the two gaps and the desired width
        // to the label; the growing element gets what is left.
        Assert.Equal(400 - 50 - 20 - last.DesiredSize.X, rest.Area.Width, 2);
        Assert.True(rest.Area.Width < before);
        first.Active = false;
        World.Step(.02f);
        // An inactive element gives up its gap as well as its width, otherwise the next one would
        // start at 10 instead of 0.
        Assert.Equal(0, rest.Area.X);
    }

    [Fact]
    public void Text_wraps_at_words_and_grows_in_height()
    {
        var text = new Label("Several words that do not fit into one narrow row", 20) { Wraps = true };
        var below = new Element { Size = new(0, 10) };
        // The stack has a width but no height: the width makes the label wrap, and the wrapped
        // height then has to move the next element down. With no gap that element starts exactly
        // where the text ends.
        canvas.Add(new Stack(gap: 0).At(0, 0, width: 180)).With(text, below);
        World.Step(.02f);
        Assert.InRange(text.Area.Height / 25.6f, 2.9f, 4.1f);
        Assert.Equal(text.Area.Height, below.Area.Y, 2);
    }

    [Fact]
    public void A_word_that_is_too_long_for_a_row_is_broken()
    {
        // The long word has no space to wrap at, so it must be split between letters to stay
        // within 180. WrapWidth is set directly, and the desired size can be read without a canvas
        // or a step.
        var text = new Label("Ann: " + new string('W', 100), 20) { WrapWidth = 180 };
        Assert.InRange(text.DesiredSize.X, 100, 180);
        Assert.InRange(text.DesiredSize.Y / 25.6f, 10, 20);
    }

    // ---- pointer ----

    [Fact]
    public void Only_the_topmost_visible_enabled_control_is_clicked()
    {
        int clicks = 0;
        var button = canvas.Add(Named("go", () => clicks++).At(.5f, .5f));
        World.Step(.02f);
        screen.Click("go");
        button.Enabled = false;
        // Calling Click on a disabled button does nothing, whereas the screen helper throws if the
        // pointer can't reach the named control.
        button.Click();
        Assert.Throws<InvalidOperationException>(() => screen.Click("go"));
        button.Enabled = true;
        // Covers the whole canvas and takes the pointer, so the enabled button below it is out of
        // reach. The step afterwards gives the cover its area.
        canvas.Add(new Element { ReceivesPointer = true }.Fill());
        World.Step(.02f);
        Assert.Throws<InvalidOperationException>(() => screen.Click("go"));
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Transformed_controls_are_clicked_where_they_appear()
    {
        // The group's centre is at (200, 200), and the button's centre lies 50 to the right of it.
        // Turned by 90 degrees and halved, that offset becomes 25 downwards; with the move by 300
        // the button ends up at (500, 225).
        var group = canvas.Add(new Element().At(0, 0, 100, 100, 200, 200));
        var button = group.Add(Named("turned").At(1, .5f));              // at the right edge of the group
        group.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.PI / 2);
        group.LocalPosition = new(300, 0, 0);
        group.LocalScale = new(.5f);
        World.Step(.02f);
        var centre = button.CanvasBounds.Centre;                             // the right edge is now at the bottom
        Assert.Equal(500, centre.X, 1);
        Assert.Equal(225, centre.Y, 1);
        Assert.Same(button, World.Interface.At(centre));
        // This point would hit the button if the group had only been moved, so it shows that
        // rotation and scale count for hits too.
        Assert.NotSame(button, World.Interface.At(new(545, 200)));
    }

    [Fact]
    public void Dragging_a_row_scrolls_without_a_click()
    {
        int clicks = 0;
        var list = canvas.Add(new ScrollList().At(0, 0, width: 200, height: 200));
        for (int i = 0; i < 20; i++) list.Content.Add(Named($"row {i}", () => clicks++));
        World.Step(.02f);
        // The whole gesture arrives in one frame and starts and ends on rows with buttons. It must
        // still count as a drag, so no button is clicked.
        World.Input.Feed(InputEvent.Touch(InputKind.TouchDown, 5, new(50, 150)));
        for (int y = 150; y >= 50; y -= 10) World.Input.Feed(InputEvent.Touch(InputKind.TouchMove, 5, new(50, y)));
        World.Input.Feed(InputEvent.Touch(InputKind.TouchUp, 5, new(50, 50)));
        World.Run(.06f);
        Assert.True(list.ScrollPosition > .05f);
        Assert.Equal(0, clicks);
        // A large positive turn scrolls far beyond the start, and the position stops at 0.
        World.Input.Feed(InputEvent.Wheel(100, new(50, 50)));
        World.Run(.04f);
        Assert.Equal(0, list.ScrollPosition);
    }

    [Fact]
    public void A_flicked_list_keeps_moving_until_a_tap_stops_it()
    {
        int clicks = 0;
        var list = canvas.Add(new ScrollList().At(0, 0, width: 200, height: 200));
        for (int i = 0; i < 40; i++) list.Content.Add(Named($"row {i}", () => clicks++));
        World.Step(.02f);
        Assert.Equal(0, MovementAfter(() => Drag(.5f)), .01f);                 // the finger rested before it was lifted
        Assert.InRange(MovementAfter(() => Drag(0)), .1f, .2f);
        // Sets the list in motion again. The first tap only stops it and clicks nothing; the
        // second finds it at rest and clicks the row.
        Drag(0);
        Assert.Equal(0, MovementAfter(Tap));
        Assert.Equal(0, clicks);
        Tap();
        Assert.Equal(1, clicks);

        // Measures only what happens after the gesture has ended, so the distance dragged by the
        // finger itself isn't included.
        float MovementAfter(Action gesture)
        {
            gesture();
            float before = list.ScrollPosition;
            World.Run(1.1f);
            return list.ScrollPosition - before;
        }

        // Moves the finger up by 100 units, 10 in each step of .02 seconds, which is a speed of
        // 500 units per second. The pause comes before the finger lifts, so a long one leaves no
        // speed for a flick.
        void Drag(float pause)
        {
            World.Input.Feed(InputEvent.Touch(InputKind.TouchDown, 1, new(50, 150)));
            for (int y = 150; y >= 50; y -= 10)
            {
                World.Input.Feed(InputEvent.Touch(InputKind.TouchMove, 1, new(50, y)));
                World.Step(.02f);
            }
            World.Run(pause);
            Lift(new(50, 50));
        }

        void Tap()
        {
            World.Input.Feed(InputEvent.Touch(InputKind.TouchDown, 1, new(50, 100)));
            World.Step(.02f);
            Lift(new(50, 100));
        }

        void Lift(Vector2 at)
        {
            World.Input.Feed(InputEvent.Touch(InputKind.TouchUp, 1, at));
            World.Step(.02f);
        }
    }

    [Fact]
    public void The_handle_of_a_scroll_bar_follows_the_mouse_until_the_window_loses_the_focus()
    {
        var list = canvas.Add(new ScrollList().At(0, 0, width: 200, height: 200));
        for (int i = 0; i < 20; i++) list.Content.Add(Named($"row {i}"));
        World.Step(.02f);
        World.Input.Feed(InputEvent.Down(MouseButton.Left, new(195, 10)));
        // The handle is taken at y = 10. At 95, which is 85 further down, the list is half way, so
        // about 170 lead to the end. Going on to 400 changes nothing, and on the way back 181
        // still means the end: the position follows the pointer and not the sum of its movements.
        foreach (var (y, position) in new[] { (95, .5f), (400, 1), (181, 1), (95, .5f) }) Drag(y, position);
        World.Input.Feed(new(InputKind.FocusLost));                      // another window may receive the release
        Drag(400, .5f);

        void Drag(int y, float position)
        {
            // The pointer is at x = 300, outside the list, and the handle has to follow all the
            // same.
            World.Input.Feed(InputEvent.Moved(new(300, y), Vector2.One));
            World.Run(.04f);
            Assert.Equal(position, list.ScrollPosition, .1f);
        }
    }

    [Fact]
    public void Two_touches_hold_two_buttons()
    {
        var (left, right) = (canvas.Add(Named("left").At(0, 0)), canvas.Add(Named("right").At(1, 0)));
        World.Step(.02f);
        World.Input.Feed(InputEvent.Touch(InputKind.TouchDown, 1, left.CanvasBounds.Centre));
        World.Input.Feed(InputEvent.Touch(InputKind.TouchDown, 2, right.CanvasBounds.Centre));
        World.Run(.04f);
        Assert.True(left.IsDown && right.IsDown);
        World.Input.Feed(InputEvent.Touch(InputKind.TouchUp, 1, left.CanvasBounds.Centre));
        World.Run(.04f);
        Assert.True(!left.IsDown && right.IsDown);
    }

    [Fact]
    public void A_button_is_held_until_the_last_of_two_fingers_lifts()
    {
        int clicks = 0;
        var button = canvas.Add(Named("button", () => clicks++).At(0, 0));
        World.Step(.02f);
        // Each entry holds an event, its finger and whether the button should be down afterwards.
        // While it is down there must be no click; the release of the last finger gives one click,
        // not two.
        foreach (var (kind, finger, isDown) in new[] { (InputKind.TouchDown, 1, true), (InputKind.TouchDown, 2, true),
            (InputKind.TouchUp, 1, true), (InputKind.TouchUp, 2, false) })
        {
            World.Input.Feed(InputEvent.Touch(kind, finger, button.CanvasBounds.Centre));
            World.Run(.04f);
            Assert.Equal((isDown, isDown ? 0 : 1), (button.IsDown, clicks));
        }
    }

    // ---- keyboard and gamepad ----

    [Fact]
    public void Every_control_works_with_the_keyboard()
    {
        int clicks = 0;
        var slider = new Slider(0, 10, none, none, none) { Step = 1, Size = new(200, 30) };
        var toggle = new Toggle(none, none, none) { Size = new(60, 30) };
        var input = new TextInput(none) { Size = new(200, 40) };
        Open(new Sheet(() => [Named("button", () => clicks++), slider, toggle, input]));
        screen.Press(Key.Down);                                          // the first press only shows the focus
        screen.Press(Key.Enter);
        screen.Press(Key.Down);
        // Two steps up and one down leave the slider at 1.
        screen.Press(Key.Right);
        screen.Press(Key.Right);
        screen.Press(Key.Left);
        screen.Press(Key.Down);
        screen.Press(Key.Space);
        screen.Press(Key.Down);
        World.Input.Feed(InputEvent.Typed('Z'));
        World.Input.Feed(InputEvent.Typed('o'));
        World.Input.Feed(InputEvent.Typed('x'));
        // Deletes the x of the three letters typed just before, which leaves Zo.
        screen.Press(Key.Backspace);
        Assert.Equal((1, 1f, true, "Zo"), (clicks, slider.Value, toggle.On, input.Text));
    }

    [Fact]
    public void Typing_replaces_a_selected_text()
    {
        var input = new TextInput(none) { Name = "name", Text = "Player1", Size = new(200, 40) };
        input.Select();
        Open(new Sheet(() => [input], input));
        // Only queues the letters; they reach the field when the world next runs. SelectAll is
        // typed like a letter, so it can stand in the same text.
        void Type(string text) { foreach (char letter in text) World.Input.Feed(InputEvent.Typed(letter)); }
        Type("Tim");
        World.Run(.1f);
        Assert.Equal("Tim", input.Text);
        Type($"{TextInput.SelectAll}Ann");
        World.Run(.1f);
        Assert.Equal("Ann", input.Text);
        Type($"{TextInput.SelectAll}");
        screen.Press(Key.Backspace);
        Assert.Equal("", input.Text);
        Type($"Ben{TextInput.SelectAll}");
        // End drops the selection and puts the caret behind the text, so the letters that follow
        // are appended instead of replacing Ben.
        screen.Press(Key.End);
        Type("no");
        World.Run(.1f);
        Assert.Equal("Benno", input.Text);
        Type($"{TextInput.SelectAll}");
        // The click lands right of the text. It ends the selection and leaves the caret at the
        // end, so Backspace removes one letter and not the whole text.
        screen.Click("name");
        screen.Press(Key.Backspace);
        Assert.Equal("Benn", input.Text);
    }

    /// <param name="from">The mouse goes down before this letter.</param>
    /// <param name="to">It comes up before this one.</param>
    [Theory]
    [InlineData("t", "t", 1, false, "one !two three")]
    [InlineData("t", "th", 1, false, "one !three")]
    [InlineData("th", "t", 1, false, "one !three")]
    [InlineData("w", "w", 2, false, "one ! three")]
    [InlineData("th", "th", 1, true, "one two!three")]
    public void The_mouse_and_Shift_select_a_part_of_a_text(string from, string to, int clicks, bool holdsShift, string expected)
    {
        // The exclamation mark shows what was selected, because it replaces the selection or goes
        // in at the caret. From t to th that is \"two \" in either direction, a double click takes
        // the word without its spaces, and Shift with Left takes the one space before three.
        var input = new TextInput(none) { Text = "one two three", Size = new(300, 40) };
        Open(new Sheet(() => [input]));
        for (int i = 0; i < clicks; i++)
        {
            World.Input.Feed(InputEvent.Down(MouseButton.Left, Before(from)));
            World.Input.Feed(InputEvent.Up(MouseButton.Left, Before(to)));
            World.Run(.04f);
        }
        if (holdsShift) World.Input.Feed(InputEvent.Down(Key.LeftShift));
        if (holdsShift) screen.Press(Key.Left);
        World.Input.Feed(InputEvent.Typed('!'));
        World.Run(.04f);
        Assert.Equal(expected, input.Text);

        // Finds the point by measuring the text before the first occurrence of the letters: t is
        // at index 4, w at 5 and th at 8. This holds only while the field indents its text by 14
        // and draws it in this size and weight.
        Vector2 Before(string letters)
        {
            string before = input.Text[..input.Text.IndexOf(letters, StringComparison.Ordinal)];
            return new(input.Area.X + 14 + TextLines.Get(before, 18, Weight.Medium).Width, input.Area.Centre.Y);
        }
    }

    [Fact]
    public void A_click_at_the_edge_of_a_long_text_selects_nothing()
    {
        var input = new TextInput(none, maxLength: 60) { Text = new('x', 60), Size = new(0, 40) };
        Open(new Sheet(() => [input]));
        // Painting is what scrolls a long text within its field, so it has to happen before the
        // press and again before the release. The mouse stays at the same point while the text
        // moves below it, and that must not select a letter.
        canvas.Paint(new(), World.Drawing.WindowSize);
        var edge = input.Area.TopLeft + new Vector2(8, 20);
        World.Input.Feed(InputEvent.Down(MouseButton.Left, edge));
        World.Run(.04f);
        canvas.Paint(new(), World.Drawing.WindowSize);                   // scrolls to the whole letter
        World.Input.Feed(InputEvent.Up(MouseButton.Left, edge));
        World.Run(.04f);
        Assert.Equal("", input.Selection);
    }

    /// <summary>An emoji consists of two characters, which are typed one after another.</summary>
    [Fact]
    public void A_text_at_its_maximum_length_ends_with_a_whole_emoji_or_none()
    {
        var input = new TextInput(none, maxLength: 4) { Size = new(200, 40) };
        Open(new Sheet(() => [input], input));
        // The first half of the emoji would fit as the fourth character, but the second would not,
        // so neither may stay. Once Backspace has made room, An and both halves fill the four
        // exactly.
        foreach (char letter in "Ann\U0001F600") World.Input.Feed(InputEvent.Typed(letter));
        World.Run(.1f);
        Assert.Equal("Ann", input.Text);
        screen.Press(Key.Backspace);
        foreach (char letter in "\U0001F600") World.Input.Feed(InputEvent.Typed(letter));
        World.Run(.1f);
        Assert.Equal("An\U0001F600", input.Text);
        // Setting the text follows the same rule: a cut after four of these five characters would
        // split the emoji, so it goes altogether.
        input.Text = "Ben\U0001F600";
        Assert.Equal("Ben", input.Text);
    }

    [Fact]
    public void The_focus_stays_visible_when_a_panel_opens_by_itself()
    {
        Open(new Sheet(() => [Named("below")]));
        // Shows the focus and makes the gamepad the device in use. The next panel must therefore
        // show its focus at once, and the following press already moves it.
        screen.Press(PadButton.Down);
        World.Run(1);
        Button first = Named("first"), second = Named("second");
        Open(new Sheet(() => [first, second], first));
        Assert.Same(first, World.Interface.ShownFocus);
        screen.Press(PadButton.Down);
        Assert.Same(second, World.Interface.ShownFocus);
    }

    [Fact]
    public void Gamepad_navigation_follows_positions_and_repeats()
    {
        // With three columns, Right and Down lead from 0 over 1 to 4. Holding the stick for a
        // second then repeats Down through 7 to 10, in the last row, where the focus stays.
        Button[] grid = [.. Enumerable.Range(0, 12).Select(i => Named($"{i}"))];
        Open(new Sheet(() => [new Grid(3, new(80, 40)).With(grid)]));
        screen.Press(PadButton.Down);
        Assert.Same(grid[0], World.Interface.ShownFocus);
        screen.Press(PadButton.Right);
        screen.Press(PadButton.Down);
        Assert.Same(grid[4], World.Interface.ShownFocus);
        World.Input.Feed(InputEvent.AxisMoved(PadAxis.LeftY, 1));
        World.Run(1);
        Assert.Same(grid[10], World.Interface.ShownFocus);
        World.Input.Feed(InputEvent.Moved(new(900, 600), new(5, 0)));
        World.Run(.04f);
        Assert.Null(World.Interface.ShownFocus);                         // no focus ring while the mouse is in use
    }

    [Fact]
    public void Lists_without_controls_scroll_with_the_gamepad()
    {
        var list = new ScrollList { Size = new(0, 300) };
        for (int i = 0; i < 20; i++) list.Content.Add(new Element { Size = new(0, 40) });
        Button above = Named("above"), below = Named("below");
        Open(new Sheet(() => [above, list, below], above));
        screen.Press(PadButton.Down);
        // The list takes the focus itself and scrolls with each press, and only at its end does
        // Down move on to the next control. The limit of 20 presses keeps the loop finite if the
        // list never gets there.
        for (int i = 0; i < 20 && list.ScrollPosition < 1; i++) screen.Press(PadButton.Down);
        Assert.Equal((1, list), (list.ScrollPosition, World.Interface.ShownFocus));
        screen.Press(PadButton.Down);
        Assert.Same(below, World.Interface.ShownFocus);
    }

    [Fact]
    public void The_first_press_activates_the_main_button()
    {
        int pressed = 0;
        Button other = Named("other"), main = Named("main", () => pressed++);
        Open(new Sheet(() => [other, main], main));
        // A acts on the first focus at once, unlike a direction, which at first only shows where
        // the focus is.
        screen.Press(PadButton.A);
        Assert.Equal((1, main), (pressed, World.Interface.ShownFocus));
        main.Enabled = false;
        screen.Press(PadButton.A);
        Assert.Equal((1, main), (pressed, World.Interface.ShownFocus));  // the focus stays until the button is enabled again
        screen.Press(PadButton.Up);
        Assert.Same(other, World.Interface.ShownFocus);
    }

    [Fact]
    public void Escape_and_B_close_the_front_panel_and_then_reach_the_game()
    {
        int asked = 0;
        World.Interface.BackPressed += () => asked++;
        var below = Open(new Sheet(() => [Named("below")]));
        var question = Open(new Question());
        Assert.True(World.Interface.CapturesInput);
        screen.Press(PadButton.B);
        Assert.False(question.Shown);
        // The remaining panel doesn't override GoBack, so this press is passed on and raises
        // BackPressed.
        screen.Press(Key.Escape);
        Assert.Equal(1, asked);
        below.Close();
        Assert.False(World.Interface.CapturesInput);
    }

    sealed class Question : Panel
    {
        protected override Element Layout() => new Element().Fill();

        /// <summary>
        /// Returning true tells the interface that the press has been used, so it doesn't reach the
        /// game as well.
        /// </summary>
        public override bool GoBack()
        {
            Close();
            return true;
        }
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void Escape_first_ends_typing_where_another_control_gets_the_focus_then(bool isEnabled)
    {
        int left = 0;
        World.Interface.BackPressed += () => left++;
        var start = Named("start");
        start.Enabled = isEnabled;
        var field = new TextInput(none) { Size = new(100, 40) };
        Open(new Sheet(() => [field, start], start));
        field.Begin();
        screen.Press(Key.Escape);
        // The first Escape only ends typing and moves the focus to the panel's first control, even
        // if that is disabled. The game hears of the second one only.
        Assert.Equal((0, start), (left, World.Interface.Focus));
        screen.Press(Key.Escape);
        Assert.Equal(1, left);
    }

    [Fact]
    public void A_panel_that_opens_behind_another_leaves_it_the_keys()
    {
        var below = Open(new Sheet(() => [Named("below")]));
        var question = Open(new Question());
        below.Close();
        World.Run(1);
        // The panel is shown again while the question is open, so it must not become the front
        // one. Escape therefore closes the question, and only then does the panel come to the
        // front.
        below.Show();
        Assert.Same(question, World.Interface.Front);
        World.Run(1);
        screen.Press(Key.Escape);
        Assert.Equal((false, below), (question.Shown, World.Interface.Front));
    }

    [Fact]
    public void Unhandled_keys_reach_the_game()
    {
        World.Input.Bindings.Set(new ButtonBinding("walk", "", Key.W, null, PadButton.None));
        var panel = Open(new Sheet(() => [Named("a")]));
        World.Input.Feed(InputEvent.Down(Key.W));
        World.Run(.04f);
        // The open panel keeps the key from the game. No second key-down follows, so the binding
        // must pick up the held key once the panel is closed.
        Assert.False(World.Input.Held("walk"));
        panel.Close();
        World.Run(.04f);
        Assert.True(World.Input.Held("walk"));                            // still held after the panel has closed
    }

    /// <summary>
    /// Draws a finished line of text as it is, which lets a test choose the glyphs itself without
    /// shaping any text.
    /// </summary>
    sealed class Line(TextLine text, uint colour) : Element
    {
        protected override void Draw(DrawList list) => list.Text(text, default, 20, colour);
    }

    [Fact]
    public void Emoji_keep_their_colours_in_coloured_text()
    {
        canvas.Add(new Line(new([new(0, 1, IsPicture: true, 0, 0), new(0, 2, IsPicture: false, 20, 0)], 40), 0x80ffd36f));
        World.Step(.02f);
        var list = new DrawList();
        canvas.Paint(list, World.Drawing.WindowSize);
        // The letter gets the full colour. The picture gets white, which leaves its own colours
        // alone, but with the same 0x80 of opacity, so that it fades along with the text.
        Assert.Equal([0x80ffffff, 0x80ffd36f], list.Quads.ToArray().Select(static q => q.Top));
    }

    // ---- allocations ----

    [Fact]
    public void An_unchanged_screen_does_not_allocate()
    {
        var (clip, time) = (new Label("", 30), new Label("", 20));
        canvas.Add(new Stack().At(0, 0)).With(clip, time, new Picture(), new ProgressBar(none, none));
        var list = new DrawList();
        void Frame(int i)
        {
            // The two labels go through 7 and 15 different texts, which recur many times in 200
            // frames. Formatting, layout and painting are all measured, so none of them may
            // allocate in any frame.
            clip.Set($"{i % 7} / {120}");
            time.Set($"{i % 3:00}:{i % 5:00}");
            World.Step(.02f);
            canvas.Paint(list, World.Drawing.WindowSize);
        }
        Assert.Equal(0, Allocations.Of(() =>
        {
            for (int i = 0; i < 200; i++) Frame(i);
        }));
    }

    [Fact]
    public void Text_shaping_is_thread_safe()
    {
        // Each of the 16 runs has its own world, so they can only collide in what text shaping
        // shares between worlds. Several scripts, changing numbers and 20 sizes from 12 to 31 keep
        // new texts coming on all threads.
        Parallel.For(0, 16, i =>
        {
            var world = new World();
            using var visit = world.Enter();
            for (int k = 0; k < 300; k++) Assert.True(new Label($"Игрок {i} {k} عمر 健太 Łukasz", 12 + k % 20).DesiredSize.X > 50);
        });
    }
}
