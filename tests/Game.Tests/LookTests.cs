using System.Numerics;
using Content;
using Engine;
using Engine.Input;
using Game;
using Game.Campaign;
using Game.Match;

namespace Tests;

/// <summary>Turning the view feels the same on every machine.</summary>
public sealed class LookTests : MatchTest
{
    [Fact]
    public void Mouse_and_stick_turn_equally_far_at_every_frame_rate()
    {
        var view = BeginFight(bots: 1).PlayerRotation;

        foreach (bool mouse in (bool[])[true, false])
        {
            var turns = new List<float>();
            foreach (int rate in (int[])[25, 60, 240])
            {
                float before = view.Yaw;
                if (!mouse) World.Input.Feed(InputEvent.Tilted(PadAxis.RightX, .8f));
                for (int i = 0; i < rate; i++)
                {
                    if (mouse) World.Input.Feed(InputEvent.Moved(default, new Vector2(600f / rate, 0)));
                    World.Step(1f / rate);
                }
                World.Input.Feed(InputEvent.Tilted(PadAxis.RightX, 0));
                World.Step(1f / rate);
                turns.Add(Turn.Wrap(view.Yaw - before));
            }
            Assert.True(turns[0] > 10, $"it turned by {turns[0]}");
            Assert.All(turns, turn => Assert.Equal(turns[0], turn, .1f));
        }
    }
}
