using Engine.Sound;

namespace Content.Sounds;

/// <summary>Normalises the loudness of finished sounds.</summary>
static class Mastering
{
    const float Ceiling = .97f, Inaudible = .002f, Overlap = 1 / 9f;

    /// <summary>Loudness of the loudest tenth of a second in decibels, weighted for human hearing.</summary>
    public static float Loudness(params ReadOnlySpan<float[]> channels)
    {
        int window = SoundClip.SampleRate / 10;
        double loudest = 1e-12;
        var energy = new float[channels[0].Length];
        foreach (float[] channel in channels)
        {
            Filter deep = new(40, .5f), bright = new(1500);
            for (int i = 0; i < channel.Length; i++)
            {
                deep.Step(channel[i]);
                bright.Step(deep.High);
                float heard = deep.High + bright.High * .58f;
                energy[i] += heard * heard;
            }
        }
        double sum = 0;
        for (int i = 0; i < energy.Length; i++)
        {
            sum += energy[i] - (i >= window ? energy[i - window] : 0);
            loudest = Math.Max(loudest, sum / window);
        }
        return 10 * (float)Math.Log10(loudest);
    }

    /// <summary>Mono sound at this loudness, in decibels relative to full scale.</summary>
    public static Samples Normalize(this Wave wave, float decibels) => Finish(decibels, wave.Data);

    /// <summary>
    /// A loop of this length. The factory receives a longer wave, whose end is cross-faded into the start. Rhythms and slow modulations
    /// continue evenly if their period fits into the loop.
    /// </summary>
    public static SoundClip Loop(float seconds, float decibels, Func<Wave, Wave> factory) => new(seconds, () =>
    {
        float[] whole = factory(new Wave(seconds * (1 + Overlap))).Data, loop = whole[..(int)(seconds * SoundClip.SampleRate)];
        var end = whole.AsSpan(loop.Length);
        float similarity = Similarity(loop.AsSpan(0, end.Length), end);
        for (int i = 0; i < end.Length; i++)
        {
            float part = i / (float)end.Length, from = MathF.Sqrt(1 - part), to = MathF.Sqrt(part);
            loop[i] = (loop[i] * to + end[i] * from) / MathF.Sqrt(1 + 2 * from * to * similarity);
        }
        return Finish(decibels, true, loop);
    });

    /// <summary>1 for the same tones, which add up to more than different noises do; 0 for different noises.</summary>
    static float Similarity(ReadOnlySpan<float> a, ReadOnlySpan<float> b)
    {
        float both = 0, first = 0, second = 0;
        for (int i = 0; i < a.Length; i++) (both, first, second) = (both + a[i] * b[i], first + a[i] * a[i], second + b[i] * b[i]);
        return Math.Max(0, both / MathF.Sqrt(first * second + 1e-12f));
    }

    /// <summary>Stereo sound with the reverb of a room.</summary>
    public static Samples WithReverb(this Wave wave, Reverb reverb, float decibels)
    {
        float[] left = [.. wave.Data], right = [.. wave.Data];
        reverb.AddTo(wave.Data, left, right);
        return Finish(decibels, left, right);
    }

    public static Samples Finish(float decibels, params ReadOnlySpan<float[]> channels) => Finish(decibels, false, channels);

    /// <summary>Trims the inaudible end of a sound that doesn't loop, and fades it out.</summary>
    public static Samples Finish(float decibels, bool loops, params ReadOnlySpan<float[]> channels)
    {
        float gain = MathF.Pow(10, (decibels - Loudness(channels)) / 20);
        int length = loops ? channels[0].Length : Audible(channels, Inaudible / gain), fade = loops ? 0 : Math.Min(length / 4, 1500);
        var data = new short[length * channels.Length];
        for (int c = 0; c < channels.Length; c++)
            for (int i = 0; i < length; i++)
            {
                float left = length - i, sample = channels[c][i] * gain * (left < fade ? left / fade : 1);
                data[i * channels.Length + c] = (short)(Bend(sample) * short.MaxValue);
            }
        return new(data, channels.Length);
    }

    /// <summary>Number of samples until the sound stays below a level.</summary>
    static int Audible(ReadOnlySpan<float[]> channels, float level)
    {
        int length = 2;
        foreach (float[] channel in channels)
            length = Math.Max(length, 1 + Array.FindLastIndex(channel, sample => MathF.Abs(sample) > level));
        return length;
    }

    /// <summary>Soft limiter: linear up to 0.7, then increasingly flat.</summary>
    static float Bend(float x)
    {
        float size = MathF.Abs(x);
        return size < .7f ? x : MathF.CopySign(.7f + (Ceiling - .7f) * MathF.Tanh((size - .7f) / (Ceiling - .7f)), x);
    }
}
