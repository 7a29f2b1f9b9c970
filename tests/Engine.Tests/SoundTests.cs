/*
 * Checks the sound system by calling Mix and reading the samples. The static constructor registers
 * clips of one constant value, so the level of a sample tells how many sounds are playing and how
 * loud. Listen advances the world and the mix together and returns the last left and right sample;
 * the tests play, stop or move sounds between such calls and compare the levels or ask IsPlaying.
 */
using System.Diagnostics;
using System.Numerics;
using Engine;
using Engine.Sound;

namespace Tests;

public sealed class SoundTests : GameTest
{
    const int Stretch = 882;                                      // samples in a physics step

    /// <summary>
    /// Left and right samples alternate, so one step fills 882 pairs.
    /// </summary>
    readonly float[] heard = new float[Stretch * 2];

    static SoundTests()
    {
        // A constant signal shows jumps and gaps; it is quiet enough not to reach the limiter.
        foreach (var (id, seconds) in new (string, float)[] { ("short", .5f), ("long", 2), ("tune", 1), ("other tune", 1) })
            Resources.Register(id, () =>
            {
                // Full scale of 16-bit samples is 32768, so at volume 1 a clip is heard as 4000 /
                // 32768 = .122.
                var clip = new SoundClip(seconds, () => new([.. Enumerable.Repeat((short)4000, (int)(seconds * SoundClip.SampleRate))]));
                clip.Prepare();
                return clip;
            });
    }

    SoundSystem Sound => World.Sound;

    /// <summary>Steps the world; returns the loudness at the end of the step, left and right.</summary>
    Vector2 Listen(int steps = 1)
    {
        for (int i = 0; i < steps; i++)
        {
            // One mix of 882 samples for each step of .02 s keeps the time of the sounds equal to
            // that of the game.
            World.Step(.02f);
            Sound.Mix(heard);
        }
        return new(heard[^2], heard[^1]);
    }

    [Fact]
    public void Sounds_end_without_a_listener_too()
    {
        var handle = Sound.Play("short");
        // Mix isn't called here, so the clip of .5 s has to end by the time of the world: it still
        // plays at .48 s and is over at .52 s.
        World.Run(.48f);
        Assert.True(Sound.IsPlaying(handle) && Sound.IsPlaying("short"));
        World.Run(.04f);
        Assert.False(Sound.IsPlaying(handle) || Sound.IsPlaying("short"));
    }

    [Fact]
    public void A_sound_played_twice_in_one_frame_is_as_loud_as_one()
    {
        // Two requests before the same step count as one. The third comes a step later and adds to
        // it, hence twice the loudness.
        for (int i = 0; i < 2; i++) Sound.Play("long", volume: .2f);
        float loudness = Listen().X;
        Sound.Play("long", volume: .2f);
        Assert.Equal(2 * loudness, Listen().X, .001f);
    }

    [Fact]
    public void A_repeated_sound_plays_all_its_takes_in_turn_whatever_else_is_played()
    {
        // The takes have the constant values 1000, 2000 and 3000 and last one step, so the level
        // after each step identifies the take.
        var shot = new SoundClip(.02f, 3, static take => new([.. Enumerable.Repeat((short)(1000 + 1000 * take), Stretch)]));
        for (int i = 0; i < shot.Takes; i++) shot.Prepare(i);
        Resources.Register("shot", () => shot);
        var takes = new HashSet<float>();
        for (int i = 0; i < shot.Takes; i++)
        {
            foreach (string other in (string[])["short", "long"]) Sound.Play(other, volume: 0);
            Sound.Play("shot");
            takes.Add(Listen().X);
        }
        Assert.Equal(shot.Takes, takes.Count);
    }

    [Fact]
    public void Stale_handles_and_empty_ids_are_ignored()
    {
        var ended = Sound.Play("short");
        World.Run(2);
        var next = Sound.Play("long");
        // If a dead handle still matched anything, this would stop the sound that was started
        // after it.
        foreach (var dead in (SoundHandle[])[ended, default, Sound.Play("")]) Sound.Stop(dead);
        Assert.True(Sound.IsPlaying(next));
    }

    [Fact]
    public void Only_sounds_without_a_place_are_heard_while_the_game_is_paused()
    {
        Sound.Listener = World.Add("ears");
        Sound.Play("long", World.Add("flamethrower"), loops: true);
        Assert.NotEqual(default, Listen(5));
        World.TimeScale = 0;
        Assert.Equal(default, Listen(5));
        Sound.Play("tune");
        Assert.NotEqual(default, Listen(5));
        Sound.Stop("tune");
        World.TimeScale = 1;
        Assert.NotEqual(default, Listen(10));
    }

    [Fact]
    public void Loops_end_with_their_emitter_and_single_sounds_finish()
    {
        foreach (bool destroy in (bool[])[false, true])
        {
            var gun = World.Add("gun");
            var hum = Sound.Play("short", gun, loops: true);
            var shot = Sound.Play("long", gun);
            // 50 steps are 1 s: twice the clip of the loop, but only half of the single sound,
            // which therefore still has time left at the end.
            Listen(50);
            Assert.True(Sound.IsPlaying(hum));                    // far beyond its length
            if (destroy) gun.Destroy(); else gun.Active = false;
            Listen(5);
            Assert.False(Sound.IsPlaying(hum));
            Assert.True(Sound.IsPlaying(shot));
        }
    }

    [Fact]
    public void Loops_are_separate_for_each_emitter()
    {
        SceneObject one = World.Add("one"), two = World.Add("two");
        Sound.Play("short", one, loops: true);
        Sound.Play("short", two, loops: true);
        Sound.Stop("short", one);
        Assert.Equal((false, true, true), (Sound.IsPlaying("short", one), Sound.IsPlaying("short", two), Sound.IsPlaying("short")));
    }

    [Fact]
    public void Playing_the_same_music_continues_it_and_another_track_replaces_it()
    {
        Sound.PlayMusic("tune");
        Listen(20);
        Sound.PlayMusic("tune");
        // Two tunes at once would give .244.
        Assert.Equal(.122f, Listen().X, .005f);                    // one tune, not two
        Sound.PlayMusic("other tune");
        Assert.Equal((false, true), (Sound.IsPlaying("tune"), Sound.IsPlaying("other tune")));
        Sound.SetVolume(SoundCategory.Music, 0);
        Sound.Play("long");
        // The music is muted, so after 1.2 s the level comes from the effect alone, which lasts 2
        // s.
        Assert.Equal(.122f, Listen(60).X, .005f);                  // effects have their own volume
    }

    [Fact]
    public void Sounds_are_panned_and_attenuated_by_distance()
    {
        Sound.Listener = World.Add("ears");
        var bee = World.Add("bee");
        // It loops because the five positions take 40 steps of .02 s each, 4 s in all, and the
        // clip lasts .5 s.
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
    public void Pausing_stopping_and_fading_cause_no_clicks()
    {
        float before = 0, jump = 0;
        var hum = Sound.Play("short", loops: true);
        Listen();
        for (int i = 0; i < 200; i++)
        {
            if (i == 60) Sound.Paused = true;
            if (i == 80) Sound.Paused = false;
            if (i == 100) Sound.SetVolume(SoundCategory.SFX, .2f);
            if (i == 120) Sound.Stop(hum);
            Listen();
            // The first sample is compared with itself, so the start of the sound before the loop
            // isn't measured.
            if (i == 0) before = heard[0];
            for (int s = 0; s < heard.Length; s += 2)
            {
                jump = Math.Max(jump, MathF.Abs(heard[s] - before));
                before = heard[s];
            }
        }
        // The sound has a level of .122, so cutting it off at once would be a jump 61 times as
        // large as this limit.
        Assert.InRange(jump, 0, .002f);
        Assert.Equal(0, before);
    }

    [Fact]
    public void Sounds_with_a_delay_keep_their_distance_to_the_requests_of_the_device()
    {
        Sound.LatestRequest = Stopwatch.GetTimestamp() - Stopwatch.Frequency / 100;
        Sound.Play("long", delay: 0);
        Listen();
        // The latest request is 10 ms old, so the sound has to begin 10 ms into the stretch: the
        // first half of the buffer stays silent.
        Assert.All(heard[..(SoundClip.SampleRate / 100 * 2)], static sample => Assert.Equal(0, sample));
        Assert.NotEqual(default, Listen(3));
    }

    [Fact]
    public void A_stopped_loop_fades_out_instead_of_being_cut_off()
    {
        var flame = Sound.Play("short", loops: true);
        float loudness = Listen(5).X;
        Sound.Stop(flame);
        // After .1 s the fade must be under way but not over; after .3 s there must be exact
        // silence.
        Assert.InRange(Listen(5).X, .2f * loudness, .8f * loudness);
        Assert.Equal(default, Listen(10));
    }

    [Fact]
    public void Many_sounds_at_once_never_clip()
    {
        // Without a limit these would add up to 100 * 2 * .122 = 24.4.
        for (int i = 0; i < 100; i++) Sound.Play("long", World.Add("gun"), volume: 2);
        Listen(10);
        Assert.All(heard, sample => Assert.InRange(sample, -1, 1));
    }

    [Fact]
    public void Mixing_does_not_allocate()
    {
        Sound.Listener = World.Add("ears");
        for (int i = 0; i < 32; i++) Sound.Play("long", World.Add("gun"), loops: true);
        Listen(20);
        // The steps before this keep the allocations of the start out of the count. The 100
        // measured steps last 2 s, as long as the clip, so the loops also start over within them.
        Assert.Equal(0, Allocations.Of(() => Listen(100)));
    }
}
