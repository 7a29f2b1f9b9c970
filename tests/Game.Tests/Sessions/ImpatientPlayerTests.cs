using Engine.Input;
using Game.Match;

namespace Tests;

/// <summary>
/// The first minutes of a player who taps everything, mostly twice. They may end up anywhere, but buy nothing by accident.
/// .ci/run plays it in a window.
/// </summary>
public sealed class ImpatientPlayerTests : SessionTest
{
    [Fact]
    public void Tapping_everything_starts_a_match_and_buys_nothing()
    {
        Play(minutes: 3.5f, every: .25f, () =>
        {
            if (World.RealTime > 150 && Rounds == 0 && GameManager.Instance is { IsTutorial: false, IsBetweenRounds: false } match)
                match.EndRound();                  // skips the rest of the round
            if (Gold is { IsConsequential: false } gold && Random.Next(4) == 0)
            {
                Click(gold);
                Click(gold);
            }
            else if (Random.Next(3) == 0) Tap(Any(PadButton.A, PadButton.B, PadButton.X, PadButton.Y));
            else Tap(Any(Key.Enter, Key.Space, Key.F, Key.C));
        });
        Assert.Empty(Payments);
        Assert.True(Rounds > 0);
    }
}
