/*
 * Feeds input with random errors into the world and checks that it still counts as what the player
 * meant: a tap, a held direction or one pull of a trigger. The tests pass Send a function that
 * makes a report from the progress so far, and Send feeds it and steps the world by one frame. The
 * random numbers have a fixed seed, so a failure can be repeated.
 */
using System.Numerics;
using Engine.Input;
using Engine.Interface;

namespace Tests;

/// <summary>Real devices are never quite still: fingers and mice tremble, and sticks and triggers report small movements at rest.</summary>
public sealed class DeviceNoiseTests : GameTest
{
    /// <summary>
    /// Seconds between two reports, and also the length of a frame.
    /// </summary>
    const float Report = 1 / 120f;

    static readonly ControlStyle look = new(default, default, default, default);
    readonly Random random = new(1);

    /// <summary>A random error with a normal distribution.</summary>
    float Noise(float deviation) =>
        deviation * MathF.Sqrt(-2 * MathF.Log(1 - random.NextSingle())) * MathF.Cos(random.NextSingle() * MathF.Tau);

    /// <summary>Sends reports of a device for a while, one per frame. Their parameter goes from 0 to 1.</summary>
    void Send(float seconds, Func<float, InputEvent> report)
    {
        // The parameter starts at 0 and stays below 1: .08 seconds give 10 reports, the last at
        // about .94.
        for (float time = 0; time < seconds; time += Report)
        {
            World.Input.Feed(report(time / seconds));
            World.Step(Report);
        }
    }

    /// <param name="noise">Standard deviation in pixels.</param>
    /// <param name="drift">Distance that the pointer moves on during the click.</param>
    [Theory]
    [InlineData(true, .08f, .6f, 0)]
    [InlineData(true, .3f, .6f, 0)]
    [InlineData(true, 1, .6f, 3)]
    [InlineData(false, .2f, 2, 0)]
    [InlineData(false, .12f, .5f, 14)]
    public void Taps_and_clicks_on_rows_of_a_list_count(bool isTouch, float seconds, float noise, float drift)
    {
        int clicks = 0;
        var list = World.Add(new Canvas("test")).Add(new ScrollList().At(0, 0, width: 300, height: 400));
        // The rows are 1200 high in a view of 400, so the list could scroll. That its position is
        // still 0 at the end shows that no tap was taken for a drag.
        for (int i = 0; i < 20; i++) list.Content.Add(new Button(look, () => clicks++) { Size = new(300, 60) });
        World.Step(Report);
        for (int i = 0; i < 40; i++)
        {
            var at = new Vector2(150, 90);
            World.Input.Feed(isTouch ? InputEvent.Touch(InputKind.TouchDown, 1, at) : InputEvent.Down(MouseButton.Left, at));
            Send(seconds, progress =>
            {
                var now = at + new Vector2(Noise(noise), Noise(noise) + progress * drift);
                // A mouse event carries its movement too, which is the distance from where the
                // pointer is now.
                return isTouch ? InputEvent.Touch(InputKind.TouchMove, 1, now) : InputEvent.Moved(now, now - World.Input.Pointer);
            });
            at.Y += drift;
            World.Input.Feed(isTouch ? InputEvent.Touch(InputKind.TouchUp, 1, at) : InputEvent.Up(MouseButton.Left, at));
            World.Step(Report);
        }
        Assert.Equal((40, 0), (clicks, list.ScrollPosition));
    }

    [Theory]
    [InlineData(PadButton.Down, 0)]
    [InlineData(PadButton.None, 1)]
    public void Holding_a_direction_moves_the_focus_to_the_end_of_a_list(PadButton held, float tilt)
    {
        Button[] rows = [.. Enumerable.Range(0, 15).Select(_ => new Button(look) { Size = new(100, 20) })];
        var panel = new Rows(rows);
        World.Add(new Canvas("test")).Add(panel.Build());
        panel.Show();
        World.Run(.6f);
        if (held != PadButton.None) World.Input.Feed(InputEvent.Down(held));
        // The noise is sent in both cases, so a trembling stick at rest must not disturb a held
        // button. Reaching the last of 15 rows takes 14 moves within two seconds.
        Send(2, _ => InputEvent.AxisMoved(PadAxis.LeftY, tilt + Noise(.02f)));
        Assert.Same(rows[^1], World.Interface.ShownFocus);
    }

    sealed class Rows(Button[] rows) : Panel
    {
        public override Element? FirstFocus => rows[0];
        protected override Element Layout() => new Stack().At(0, 0, width: 200, height: 400).With(rows);
    }

    /// <summary>
    /// The cosine takes the trigger from 0 to 1 and back 40 times. In the slowest case it moves at
    /// most about .009 a report, hardly more than the noise of .008, so the value wavers around any
    /// threshold and must still give one press. Pressed is read before the next report is fed, so
    /// it shows the result of the previous frame.
    /// </summary>
    [Theory]
    [InlineData(.1f), InlineData(1), InlineData(3)]
    public void Each_pull_of_a_trigger_is_one_press(float seconds)
    {
        World.Input.Bindings.Set(new ButtonBinding("Aim", "Aim", Key.None, MouseButton.Right, PadButton.LeftTrigger));
        int presses = 0;
        Send(40 * seconds, progress =>
        {
            presses += World.Input.Pressed("Aim") ? 1 : 0;
            return InputEvent.AxisMoved(PadAxis.LeftTrigger, .5f - .5f * MathF.Cos(progress * 40 * MathF.Tau) + Noise(2 / 255f));
        });
        Assert.Equal((40, false), (presses, World.Input.Held("Aim")));
    }
}
