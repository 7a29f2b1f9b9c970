using Engine;
using Engine.Sound;
using Game.Bots;

namespace Tests;

public sealed class SoundLibraryTests : MatchTest
{
    [Fact]
    public void Sounds_are_audible_and_loop_seamlessly()
    {
        Assert.All(Resources.Names<SoundClip>(), static id =>
        {
            var samples = Resources.Load<SoundClip>(id)!.Prepare();
            Assert.Contains(samples.Data, static s => Math.Abs((int)s) > 1000);
            if (!id.EndsWith("Music") && !id.StartsWith("air/")) return;
            for (int c = 0; c < samples.Channels; c++)
            {
                int[] channel = [.. samples.Data.Where((_, i) => i % samples.Channels == c)];
                int largest = channel.Zip(channel.Skip(1), static (a, b) => Math.Abs(b - a)).Max();
                Assert.InRange(Math.Abs(channel[0] - channel[^1]), 0, largest);
            }
        });
    }

    [Fact]
    public void The_first_round_has_music_and_only_own_kills_play_a_chime()
    {
        var (me, other) = Duel();
        Assert.True(World.Sound.IsPlaying("Game Play Live Music"));
        Assert.False(World.Sound.IsPlaying("Loading Music"));
        other.PlayerHealth.Kill();
        World.Step(Engine.World.PhysicsStep);
        Assert.True(World.Sound.IsPlaying("Kill sound"));
        Assert.False(World.Sound.IsPlaying("hit/kill"));
        Assert.True(World.RunUntil(other.IsAlive));
        World.Run(4);                                              // spawn protection
        (other.Find<BotBrain>()!.Enabled, other.PlayerController.Input) = (false, default);
        other.Mover.Teleport(new(5, 0, 0));
        World.Run(.2f);
        bool chimed = false;
        me.KilledEnemy += (_, _, _) => chimed = World.Sound.IsPlaying("hit/kill");
        Shoot(me, other, () => other.Chest, 6);
        World.Step(Engine.World.PhysicsStep);
        Assert.True(chimed || World.Sound.IsPlaying("hit/kill"));
    }
}
