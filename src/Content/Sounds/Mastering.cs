using Engine.Sound;

namespace Content.Sounds;

/// <summary>Normalises the loudness of finished sounds.</summary>
static class Mastering
{
    const float Ceiling = .97f, Inaudible = .002f;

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

    /// <summary>Loop whose last tenth is cross-faded into its start.</summary>
    public static Samples Loop(this Wave wave, float decibels)
    {
        float[] whole = wave.Data;
        int seam = whole.Length / 10;
        float[] loop = whole[..^seam];
        for (int i = 0; i < seam; i++)
        {
            float part = i / (float)seam;
            loop[i] = loop[i] * MathF.Sqrt(part) + whole[loop.Length + i] * MathF.Sqrt(1 - part);
        }
        return Finish(decibels, true, loop);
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
