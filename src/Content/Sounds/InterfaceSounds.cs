using static Content.Sounds.SoundLibrary;
using static Content.Sounds.Wave;

namespace Content.Sounds;

/// <summary>Interface sounds, rewards and announcements. They use the scale of the music, so they always harmonise.</summary>
static class InterfaceSounds
{
    static readonly Reverb hall = new(1.1f, .2f, 5200, .015f), wide = new(1.9f, .26f, 4200, .02f);

    public static void Register()
    {
        Add("Ok and Save", .4f, w => w.Tap(0, .8f, 880).Bell(.004f, .22f, 1319).WithReverb(hall, -24.5f));
        Add("InviteButton", 1.1f, w => w
            .Bell(0, .6f, 880)
            .Bell(.1f, .6f, 1175)
            .WithReverb(hall, -22));
        Add("sound", .9f, w => w
            .Bell(0, .5f, 1175)
            .Bell(.08f, .4f, 1568)
            .WithReverb(hall, -23));

        Add("Gold & Cash", .8f, w =>
        {
            for (int i = 0; i < 6; i++)
                w.Strike(i * .045f + i % 2 * .012f, .5f - i * .05f, .045f, 3180 + 310 * (i * 3 % 5), 5230 + 270 * (i * 2 % 5), 7900);
            return w.Noise(Decay(.3f, .02f), 3000, 14000).WithReverb(hall, -22.5f);
        });
        Melody("Level Up", .105f, -17.5f, 587, 880, 1175, 1760);
        Melody("WIN - Congratulations", .13f, -16.5f, 587, 740, 880, 1175, 880, 1175, 1480);
        Melody("Round Complete", .17f, -17, 880, 659, 587, 440);

        Add("countdown", .3f, w => w.Tap(0, 1, 587).Bell(0, .3f, 587).Normalize(-20));
        Add("go", 1.4f, w => w
            .Tone(Glide(220, 73, .03f), Decay(1, .12f))
            .Bell(0, .6f, 587)
            .Bell(.005f, .5f, 880)
            .Bell(.01f, .5f, 1175)
            .WithReverb(wide, -16.5f));
        Add("streak", 1.8f, w => w
            .Tone(Glide(196, 49, .04f), Decay(1.2f, .25f), .3f)
            .Noise(Decay(1, .03f), 80, Glide(5000, 400, .05f))
            .Bell(.02f, .4f, 440)
            .Bell(.09f, .5f, 659)
            .Bell(.16f, .6f, 880)
            .WithReverb(wide, -12));
    }

    /// <summary>A fingertip on wood.</summary>
    static Wave Tap(this Wave w, float at, float volume, float pitch) =>
        w.Strike(at, volume * .5f, .014f, pitch, pitch * 2.76f).Noise(Decay(volume * .35f, .0025f, at), 1500, 9000)
        .Tone(Glide(pitch * .5f, pitch * .3f, .005f), Decay(volume * .4f, .01f, at));

    static void Melody(string id, float beat, float volume, params float[] notes) => Add(id, notes.Length * beat + 1.3f, w =>
    {
        for (int i = 0; i < notes.Length; i++) w.Bell(i * beat, .55f, notes[i]).Tone(notes[i] / 2, Decay(.22f, .14f, i * beat), .5f);
        return w.WithReverb(wide, volume);
    });
}
