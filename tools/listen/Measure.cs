using System.Numerics;
using Engine.Sound;

namespace Listen;

/// <summary>Measurements of one sound.</summary>
sealed class Measure
{
    const int Window = 4096;
    static readonly float[] edges = [120, 500, 2000, 6000, 22050];

    public Measure(Samples samples)
    {
        var mono = new float[samples.Frames];
        for (int i = 0; i < mono.Length; i++)
            for (int c = 0; c < samples.Channels; c++) mono[i] += samples.Data[i * samples.Channels + c] / 32768f / samples.Channels;
        Peak = samples.Data.Max(static s => Math.Abs((int)s)) / 32768f;
        Offset = MathF.Abs(mono.Average());
        double loudest = 1e-12, all = 1e-12, pitch = 0;
        for (int from = 0; from < mono.Length; from += Window / 2)
        {
            var spectrum = new Complex[Window];
            double energy = 0;
            for (int i = 0; i < Window && from + i < mono.Length; i++)
            {
                energy += mono[from + i] * mono[from + i];
                spectrum[i] = mono[from + i] * (.5f - .5f * MathF.Cos(MathF.Tau * (i + (from == 0 ? Window / 2 : 0)) / Window));
            }
            loudest = Math.Max(loudest, energy / Window);
            Spectrum.Transform(spectrum);
            if (energy / Window > loudest * .1) Tone = Math.Max(Tone, Spectrum.Purity(spectrum));
            for (int k = 1; k < Window / 2; k++)
            {
                double power = spectrum[k].Magnitude * spectrum[k].Magnitude, hertz = k * (double)SoundClip.SampleRate / Window;
                all += power;
                pitch += power * hertz;
                Shares[Array.FindIndex(edges, edge => hertz < edge)] += (float)power;
            }
        }
        Decay = Spectrum.Decay(mono);
        for (int i = 0; i < Shares.Length; i++) Shares[i] /= (float)all;
        Loud = 10 * (float)Math.Log10(loudest);
        Bright = (float)(pitch / all);
    }

    /// <summary>Loudest tenth of a second in decibels, peak sample, and spectral centroid.</summary>
    public float Loud { get; }
    public float Peak { get; }
    public float Bright { get; }

    /// <summary>Decibels by which the strongest tone exceeds a third of an octave on either side. Noise has 13.</summary>
    public float Tone { get; }

    /// <summary>Seconds from the peak until the sound stays 20 dB below it, for bands from 40, 200, 1000 and 4000 Hz up.</summary>
    public float[] Decay { get; }

    /// <summary>DC offset, which should be near zero.</summary>
    public float Offset { get; }

    /// <summary>Distribution of energy: below 120, 500, 2000 and 6000 Hz, and above.</summary>
    public float[] Shares { get; } = new float[edges.Length];
}
