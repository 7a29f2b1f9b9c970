using System.Numerics;
using Engine.Sound;

namespace Listen;

/// <summary>Frequency analysis of a section of sound.</summary>
static class Spectrum
{
    /// <summary>In-place fast Fourier transform. The length must be a power of two.</summary>
    public static void Transform(Span<Complex> x)
    {
        if (x.Length == 1) return;
        int half = x.Length / 2;
        var even = new Complex[half];
        var odd = new Complex[half];
        for (int i = 0; i < half; i++) (even[i], odd[i]) = (x[2 * i], x[2 * i + 1]);
        Transform(even);
        Transform(odd);
        for (int k = 0; k < half; k++)
        {
            var turned = Complex.FromPolarCoordinates(1, -Math.PI * k / half) * odd[k];
            (x[k], x[k + half]) = (even[k] + turned, even[k] - turned);
        }
    }

    /// <summary>Power of each frequency bin in a window of one channel of interleaved samples.</summary>
    public static double[] Power(ReadOnlySpan<float> samples, int from, int window, int channel = 0, int channels = 1)
    {
        var x = new Complex[window];
        for (int i = 0; i < window; i++)
        {
            int at = (from + i) * channels + channel;
            if (at >= 0 && at < samples.Length) x[i] = samples[at] * (.5 - .5 * Math.Cos(Math.Tau * i / window));
        }
        Transform(x);
        return [.. x[..(window / 2)].Select(PowerOf)];
    }

    static double PowerOf(Complex x) => x.Real * x.Real + x.Imaginary * x.Imaginary;

    /// <summary>Decibels by which the strongest tone exceeds the median of its surroundings.</summary>
    public static float Purity(ReadOnlySpan<Complex> spectrum)
    {
        double[] power = new double[spectrum.Length / 2];
        for (int k = 0; k < power.Length; k++) power[k] = PowerOf(spectrum[k]);
        double purest = 0, strong = power.Max() * .001;
        for (int k = 20; k < power.Length * .9; k++)
        {
            if (power[k] < strong || power[k] < power[k - 1] || power[k] < power[k + 1]) continue;
            double[] around = power[(int)(k * .794)..Math.Min(power.Length, (int)(k * 1.26) + 1)];
            Array.Sort(around);
            purest = Math.Max(purest, power[k] / Math.Max(around[around.Length / 2], 1e-15));
        }
        return 10 * (float)Math.Log10(Math.Max(purest, 1));
    }

    /// <summary>Decay time of each band: seconds from its peak until it stays 20 dB below.</summary>
    public static float[] Decay(ReadOnlySpan<float> mono)
    {
        const int window = 1024, step = 128;
        int[] edges = [1, 5, 23, 93, 512];                         // bins at 40, 200, 1000 and 4000 Hz
        var levels = new List<double[]>();
        for (int from = -window / 2; from < mono.Length; from += step)
        {
            double[] power = Power(mono, from, window);
            levels.Add([.. Enumerable.Range(0, 4).Select(b => power[edges[b]..edges[b + 1]].Sum())]);
        }
        var decay = new float[4];
        for (int b = 0; b < 4; b++)
        {
            double loudest = levels.Max(l => l[b]);
            int peak = levels.FindIndex(l => l[b] == loudest), last = levels.FindLastIndex(l => l[b] > loudest * .01);
            decay[b] = (last - peak) * step / (float)SoundClip.SampleRate;
        }
        return decay;
    }
}
