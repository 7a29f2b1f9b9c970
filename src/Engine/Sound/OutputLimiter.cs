namespace Engine.Sound;

/// <summary>
/// Compressor and limiter for the mixed sound. Reduces the volume when many sounds play, and softens peaks instead of clipping
/// them.
/// </summary>
sealed class OutputLimiter
{
    const float Threshold = .16f, Compression = .62f, Attack = .004f, Release = .00012f, LinearRange = .5f, Ceiling = .86f;

    float level;

    public void Apply(Span<float> stereo)
    {
        for (int i = 0; i < stereo.Length; i += 2)
        {
            float peak = Math.Max(MathF.Abs(stereo[i]), MathF.Abs(stereo[i + 1]));
            level += (peak - level) * (peak > level ? Attack : Release);
            float gain = level > Threshold ? MathF.Pow(Threshold / level, Compression) : 1;
            stereo[i] = SoftClip(stereo[i] * gain);
            stereo[i + 1] = SoftClip(stereo[i + 1] * gain);
        }
    }

    static float SoftClip(float x)
    {
        float beyond = MathF.Abs(x) - LinearRange;
        return beyond <= 0 ? x : MathF.CopySign(LinearRange + (Ceiling - LinearRange) * MathF.Tanh(beyond / (Ceiling - LinearRange)), x);
    }
}
