using Engine.Input;

namespace Tests;

/// <summary>Twenty minutes of players who press without reading. They never get stuck and buy nothing by accident.</summary>
public sealed class RandomInputTests : SessionTest
{
    const float Minutes = 20, Patience = 30;

    [Fact]
    public void Tapping_Enter_and_Space_starts_matches_and_buys_nothing()
    {
        Play(Minutes, .3f, () => Tap(Any(Key.Enter, Key.Space)));
        Assert.Empty(Payments);
        Assert.True(Rounds > 1);
    }

    [Fact]
    public void Tapping_gamepad_buttons_starts_matches_and_buys_nothing()
    {
        Play(Minutes, .3f, () => Tap(Any(PadButton.A, PadButton.A, PadButton.A, PadButton.X, PadButton.B, PadButton.RightShoulder)));
        Assert.Empty(Payments);
        Assert.True(Rounds > 1);
    }

    [Fact]
    public void Pressing_the_golden_buttons_always_leads_on()
    {
        Play(Minutes, 1.2f, () => Click(Gold), Patience);
        Assert.True(Rounds > 1);
    }

    [Fact]
    public void Random_clicks_find_no_dead_end()
    {
        Play(Minutes, .6f, () =>
        {
            if (Buttons.ToArray() is { Length: > 0 } all) Click(Any(all));
        });
        Assert.True(Rounds > 0);
    }
}
