using Engine.Sound;

namespace Content.Sounds;

/// <summary>A sound in the making: layers of tones and noise with envelopes and filters. Every step returns it, so recipes read as one line.</summary>
sealed class Wave(float seconds)
{
    const float Rate = SoundClip.Rate;
    readonly float[] data = new float[Math.Max(2, (int)(seconds * Rate))];

    public float[] Data => data;

    /// <summary>Adds a tone whose pitch may glide; bright adds overtones.</summary>
    public Wave Tone(Func<float, float> hertz, Func<float, float> loud, float bright = 0)
    {
        double phase = 0;
        for (int i = 0; i < data.Length; i++)
        {
            float t = i / Rate;
            phase += hertz(t) / Rate * MathF.Tau;
            float p = (float)(phase % MathF.Tau), v = MathF.Sin(p);
            if (bright > 0) v += bright * (MathF.Sin(2 * p) * .5f + MathF.Sin(3 * p) * .33f + MathF.Sin(5 * p) * .15f);
            data[i] += v * loud(t);
        }
        return this;
    }

    /// <summary>Adds noise between two pitches.</summary>
    public Wave Noise(Func<float, float> loud, float low = 20, float high = 20000, int seed = 1)
    {
        var random = new Random(seed);
        float soft1 = 0, soft2 = 0, deep = 0;
        float a = 1 - MathF.Exp(-MathF.Tau * high / Rate), b = 1 - MathF.Exp(-MathF.Tau * low / Rate);
        for (int i = 0; i < data.Length; i++)
        {
            soft1 += (random.NextSingle() * 2 - 1 - soft1) * a;
            soft2 += (soft1 - soft2) * a;
            deep += (soft2 - deep) * b;
            data[i] += (soft2 - deep) * loud(i / Rate) * 1.6f;
        }
        return this;
    }

    /// <summary>Adds another sound, from that moment on.</summary>
    public Wave Mix(Wave other, float at = 0, float loud = 1)
    {
        int start = (int)(at * Rate);
        for (int i = 0; i < other.data.Length && start + i < data.Length; i++) data[start + i] += other.data[i] * loud;
        return this;
    }

    public Wave Drive(float strength)
    {
        for (int i = 0; i < data.Length; i++) data[i] = MathF.Tanh(data[i] * strength);
        return this;
    }

    /// <summary>A few early echoes and a fading tail: a place around the sound.</summary>
    public Wave Room(float size, float wet, int seed = 3)
    {
        var random = new Random(seed);
        float[] dry = (float[])data.Clone();
        for (int echo = 0; echo < 14; echo++)
        {
            float delay = size * (.12f + echo * .075f + random.NextSingle() * .05f), loud = wet * MathF.Exp(-echo * .28f) * (random.Next(2) * 2 - 1);
            int by = (int)(delay * Rate);
            float soft = 0, share = .55f - echo * .03f;
            for (int i = by; i < data.Length; i++) { soft += (dry[i - by] - soft) * share; data[i] += soft * loud; }
        }
        return this;
    }

    /// <summary>Equally loud as all others: by its strongest 50 ms, and no peak above .95.</summary>
    public SoundClip Done(float loudness = .3f)
    {
        int window = (int)(Rate * .05f), fade = Math.Min(data.Length, 220);
        float sum = 0, most = 1e-9f, peak = 1e-9f;
        for (int i = 0; i < data.Length; i++)
        {
            sum += data[i] * data[i] - (i >= window ? data[i - window] * data[i - window] : 0);
            most = Math.Max(most, sum / Math.Min(window, data.Length));
            peak = Math.Max(peak, MathF.Abs(data[i]));
        }
        float gain = Math.Min(loudness / MathF.Sqrt(most), .95f / peak);
        for (int i = 0; i < data.Length; i++) data[i] *= gain * Math.Min(1, (data.Length - i) / (float)fade);
        return new SoundClip(data);
    }

    /// <summary>Rises at once and falls to a third in so many seconds.</summary>
    public static Func<float, float> Fall(float loud, float seconds, float from = 0) => t => t < from ? 0 : loud * Math.Min(1, (t - from) * 900) * MathF.Exp(-(t - from) / seconds);

    /// <summary>Swells and sinks over a stretch.</summary>
    public static Func<float, float> Swell(float loud, float from, float to) => t => t < from || t > to ? 0 : loud * MathF.Sin((t - from) / (to - from) * MathF.PI);

    public static Func<float, float> Glide(float from, float to, float seconds) => t => to + (from - to) * MathF.Exp(-t / seconds);
}
