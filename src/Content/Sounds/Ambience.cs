using Engine;
using static Content.Sounds.Wave;

namespace Content.Sounds;

/// <summary>
/// Ambient sounds of the arenas: loops that are generated when they are first played. Slow modulations have the same period as the loop.
/// </summary>
static class Ambience
{
    const float Loop = 10.8f, Half = Loop / 2;

    public static void Register()
    {
        Register("wind", static w => w.Wind(.6f, 500));
        Register("cicadas", w => w
            .Wind(.4f, 420)
            .NoiseBand(Chirps(.16f, 46, 0), 4300, 9, 2)
            .NoiseBand(Chirps(.1f, 61, Half / 2), 5600, 9, 3));
        Register("city", w => w
            .Noise(Gusts(.9f), 50, 260)
            .Tone(100, Steady(.05f), .5f)
            .Tone(200, Steady(.03f), .5f)
            .Noise(Swell(.3f, 2, 9), 200, 900, 2));
        Register("machines", w => w
            .Noise(Gusts(.5f), 60, 500)
            .Tone(50, Steady(.12f), .8f)
            .NoiseBand(Every(Loop / 8, .5f, .16f), 140, 3, 2)
            .Noise(Every(Loop / 4, .25f, .35f), 2600, 7000, 3));
        Register("desert", w => w
            .Wind(.8f, 620)
            .NoiseBand(Swell(.09f, 1.5f, 7), 540, 14, 2)
            .NoiseBand(Swell(.07f, 5, 10), 710, 16, 3));
        Register("ice", w => w
            .Wind(.6f, 1100)
            .NoiseBand(Swell(.1f, 1.5f, 7.5f), 930, 18, 2)
            .NoiseBand(Swell(.08f, 5, 10.5f), 1240, 20, 3)
            .Strike(5.2f, .25f, .16f, 83, 131, 222));
        Register("crickets", w => w
            .Wind(.4f, 380)
            .NoiseBand(Chirps(.12f, 23, 0), 4100, 9, 2)
            .NoiseBand(Chirps(.09f, 31, Half / 2), 4700, 9, 3));
    }

    /// <summary>Registers an ambient sound. It is generated on demand, since a match needs only one.</summary>
    static void Register(string name, Func<Wave, Wave> factory)
    {
        var clip = Mastering.Loop(Loop, -33, factory);
        Resources.Register("air/" + name, () => clip);
    }

    static Wave Wind(this Wave w, float volume, float hertz) =>
        w.Noise(Gusts(volume), 90, t => hertz * (1 + .45f * MathF.Sin(MathF.Tau * t / Half)));

    /// <summary>Slow modulation between 20 and 100 %.</summary>
    static Curve Gusts(float volume) =>
        t => volume * (.6f + .25f * MathF.Sin(MathF.Tau * t / Loop) + .15f * MathF.Sin(MathF.Tau * t / Half + 1));

    /// <summary>Insects: pulses with pauses of the same length.</summary>
    static Curve Chirps(float volume, float perSecond, float from) => t =>
    {
        float sings = MathF.Sin(MathF.Tau * (t - from) / Half);
        return sings <= 0 ? 0 : volume * MathF.Min(1, sings * 4) * (.5f + .5f * MathF.Sin(MathF.Tau * perSecond * t));
    };

    /// <summary>A machine with a steady rhythm.</summary>
    static Curve Every(float seconds, float volume, float decay) => t =>
    {
        float since = t % seconds;
        return volume * Math.Min(1, since * 60) * MathF.Exp(-since / decay);
    };
}
