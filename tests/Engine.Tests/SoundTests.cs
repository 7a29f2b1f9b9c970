using System.Numerics;
using Engine;
using Engine.Sound;

namespace Tests;

public sealed class SoundTests : GameTest
{
    const int Stretch = 882;                                      // as much as a physics step lasts

    readonly float[] heard = new float[Stretch * 2];

    static SoundTests()
    {
        // Steady, so that a jump or a gap shows, and not so loud that it is softened.
        foreach (var (id, seconds) in new (string, float)[] { ("short", .5f), ("long", 2), ("tune", 1), ("other tune", 1) })
            Resources.Offer(id, () =>
            {
                var clip = new SoundClip(seconds, () => new([.. Enumerable.Repeat((short)4000, (int)(seconds * SoundClip.Rate))]));
                clip.Prepare();
                return clip;
            });
    }

    SoundRoom Sound => World.Sound;

    /// <summary>Steps the world and listens; gives how loud it is at the end of the step, left and right.</summary>
    Vector2 Listen(int steps = 1)
    {
        for (int i = 0; i < steps; i++)
        {
            World.Step(.02f);
            Sound.Mix(heard);
        }
        return new(heard[^2], heard[^1]);
    }

    [Fact]
    public void A_sound_ends_with_its_time_also_when_nobody_listens()
    {
        var handle = Sound.Play("short");
        World.Run(.48f);
        Assert.True(Sound.IsPlaying(handle) && Sound.IsPlaying("short"));
        World.Run(.04f);
        Assert.False(Sound.IsPlaying(handle) || Sound.IsPlaying("short"));
    }

    [Fact]
    public void A_handle_of_the_past_stops_nothing_and_an_unknown_id_is_silence()
    {
        var ended = Sound.Play("short");
        World.Run(2);
        var next = Sound.Play("long");
        foreach (var dead in (SoundHandle[])[ended, default, Sound.Play("no such sound"), Sound.Play("")]) Sound.Stop(dead);
        Assert.True(Sound.IsPlaying(next));
    }

    [Fact]
    public void A_loop_ends_with_its_emitter_and_a_shot_rings_out_where_it_was()
    {
        foreach (bool destroy in (bool[])[false, true])
        {
            var gun = World.Add("gun");
            var hum = Sound.Play("short", gun, loops: true);
            var shot = Sound.Play("long", gun);
            Listen(50);
            Assert.True(Sound.IsPlaying(hum));                    // far beyond its length
            if (destroy) gun.Destroy(); else gun.Active = false;
            Listen(5);
            Assert.False(Sound.IsPlaying(hum));
            Assert.True(Sound.IsPlaying(shot));
        }
    }

    [Fact]
    public void Each_emitter_has_its_own_loop()
    {
        SceneObject one = World.Add("one"), two = World.Add("two");
        Sound.Play("short", one, loops: true);
        Sound.Play("short", two, loops: true);
        Sound.Stop("short", one);
        Assert.Equal((false, true, true), (Sound.IsPlaying("short", one), Sound.IsPlaying("short", two), Sound.IsPlaying("short")));
    }

    [Fact]
    public void Music_goes_on_when_asked_for_again_and_makes_room_for_another_piece()
    {
        Sound.PlayMusic("tune");
        Listen(20);
        Sound.PlayMusic("tune");
        Assert.Equal(.122f, Listen().X, .005f);                    // one tune, not two
        Sound.PlayMusic("other tune");
        Assert.Equal((false, true), (Sound.IsPlaying("tune"), Sound.IsPlaying("other tune")));
        Sound.SetVolume(SoundCategory.Music, 0);
        Sound.Play("long");
        Assert.Equal(.122f, Listen(60).X, .005f);                  // effects have a volume of their own
    }

    [Fact]
    public void One_hears_where_it_is_and_how_far()
    {
        Sound.Listener = World.Add("ears");
        var bee = World.Add("bee");
        Sound.Play("short", bee, blend: 1, loops: true);
        Vector2 At(float x, float z)
        {
            bee.Position = new(x, 0, z);
            return Listen(40);
        }
        Vector2 here = At(0, 1), right = At(30, 0), left = At(-30, 0), far = At(0, 60), away = At(0, 400);
        Assert.Equal(here.X, here.Y, .001f);
        Assert.True(right.Y > right.X * 2 && left.X > left.Y * 2);
        Assert.True(here.X > 3 * right.Length() && right.Length() > far.Length() && far.X > 0);
        Assert.Equal(0, away.X, .0001f);
    }

    [Fact]
    public void Nothing_clicks_when_sounds_pause_stop_or_get_softer()
    {
        float before = 0, jump = 0;
        var hum = Sound.Play("short", loops: true);
        Listen();
        for (int i = 0; i < 200; i++)
        {
            if (i == 20) Sound.SetPaused(hum, true);
            if (i == 40) Sound.SetPaused(hum, false);
            if (i == 60) Sound.Paused = true;
            if (i == 80) Sound.Paused = false;
            if (i == 100) Sound.SetVolume(SoundCategory.SFX, .2f);
            if (i == 120) Sound.Stop(hum);
            Listen();
            if (i == 0) before = heard[0];
            for (int s = 0; s < heard.Length; s += 2)
            {
                jump = Math.Max(jump, MathF.Abs(heard[s] - before));
                before = heard[s];
            }
        }
        Assert.InRange(jump, 0, .002f);
        Assert.Equal(0, before);
    }

    [Fact]
    public void Much_at_once_never_goes_beyond_what_a_loudspeaker_can_do()
    {
        for (int i = 0; i < 100; i++) Sound.Play("long", World.Add("gun"), volume: 2);
        Listen(10);
        Assert.All(heard, sample => Assert.InRange(sample, -1, 1));
    }

    [Fact]
    public void Mixing_makes_no_garbage()
    {
        Sound.Listener = World.Add("ears");
        for (int i = 0; i < 32; i++) Sound.Play("long", World.Add("gun"), loops: true);
        Listen(20);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Listen(100);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }
}
