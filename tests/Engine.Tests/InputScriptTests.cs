/*
 * Checks the text scripts that stand in for input devices. Parse turns lines into timed events,
 * and Play is called before each step of the world to feed those that are due. The first two tests
 * play a script and look at the input and interface it leads to, and the others check the messages
 * of wrong lines and the events of right ones.
 */
using System.Numerics;
using Engine.Input;
using Engine.Interface;

namespace Tests;

public sealed class InputScriptTests : GameTest
{
    [Fact]
    public void Events_are_sent_at_their_time()
    {
        World.Input.Bindings.Set(new ButtonBinding("Go", "Go", Key.W));
        var script = InputScript.Parse(["# walk", "", "0.5 key W for 1   # a second", "0.2 mouse move 60 -30 for 0.1"]);
        var travel = Vector2.Zero;
        int held = 0;
        // Two seconds in 100 frames, so a key held for one second counts 50. The mouse move is
        // spread over .1 seconds, and its parts must add up to the whole.
        for (int i = 0; i < 100; i++)
        {
            script.Play(World);
            World.Step(.02f);
            travel += World.Input.MouseDelta;
            if (World.Input.Held("Go")) held++;
        }
        Assert.True(script.Finished);
        Assert.Equal(50, held);
        Assert.Equal(60, travel.X, .01f);
        Assert.Equal(-30, travel.Y, .01f);
    }

    [Fact]
    public void The_wheel_scrolls_what_is_under_the_pointer()
    {
        var list = World.Add(new Canvas("test")).Add(new ScrollList().At(0, 0, 100, 100, 200, 200));
        for (int i = 0; i < 20; i++) list.Content.Add(new Stack { Size = new(200, 40) });
        // Moves are relative: 100 and then 50 put the pointer at 150. The wheel event carries no
        // position, so the list has to be found from there.
        var script = InputScript.Parse(["0.1 mouse move 100 100", "0.1 mouse move 50 50", "0.1 wheel -1"]);
        for (int i = 0; i < 50; i++)
        {
            script.Play(World);
            World.Step(.02f);
        }
        Assert.Equal(new(150, 150), World.Input.Pointer);
        Assert.True(list.ScrollPosition > 0);
    }

    [Theory]
    [InlineData("soon key W", "expected a time, not \"soon\"")]
    [InlineData("1", "a device is missing")]
    [InlineData("1 lever", "unknown device \"lever\"")]
    [InlineData("1 key", "a key is missing")]
    [InlineData("1 key Wurst", "\"Wurst\" is not a key")]
    [InlineData("1 key 17", "\"17\" is not a key")]
    [InlineData("1 key W dwon", "unexpected \"dwon\"")]
    [InlineData("1 key W for ever", "expected seconds, not \"ever\"")]
    [InlineData("1 mouse move 5", "a number y is missing")]
    [InlineData("1 mouse move 5 5 for 1e9", "a move can take at most 600 seconds")]
    [InlineData("1 touch 1 hop 5 5", "expected down, move or up, not \"hop\"")]
    [InlineData("1 click 5,5 3", "expected a number x, not \"5,5\"")]
    public void Errors_name_file_and_line(string line, string says)
    {
        var wrong = Assert.Throws<FormatException>(() => InputScript.Parse(["0 key A", line], "walk.txt"));
        Assert.StartsWith($"walk.txt, line 2: \"{line}\": ", wrong.Message);
        Assert.Contains(says, wrong.Message);
    }

    /// <summary>
    /// The code is the key, button, axis or finger, and 0 for the wheel. A key called 5 is the
    /// digit, not the fifth value of Key. RightTrigger is an axis when a number follows and a
    /// button when down follows.
    /// </summary>
    [Theory]
    [InlineData("key 5 down", InputKind.KeyDown, (int)Key.D5)]
    [InlineData("mouse Right up 3 4", InputKind.MouseUp, (int)MouseButton.Right)]
    [InlineData("pad RightTrigger 1", InputKind.PadAxis, (int)PadAxis.RightTrigger)]
    [InlineData("pad RightTrigger down", InputKind.PadDown, (int)PadButton.RightTrigger)]
    [InlineData("touch 2 move 3 4", InputKind.TouchMove, 2)]
    [InlineData("wheel -1", InputKind.Wheel, 0)]
    public void Every_device_can_be_scripted(string words, InputKind kind, int code)
    {
        var first = InputScript.Parse(["1 " + words]).Events.Single();
        Assert.Equal((1, kind, code), (first.Time, first.Event.Kind, first.Event.Code));
    }
}
