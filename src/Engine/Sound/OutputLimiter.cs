namespace Engine.Sound;

/// <summary>
/// Compressor and limiter for the mixed sound. Reduces the volume when many sounds play, and softens peaks instead of clipping
/// them.
/// </summary>
sealed class OutputLimiter
{
    const float Comfortable = .16f, Pressed = .62f, Attack = .004f, Release = .00012f, Straight = .5f, Highest = .86f;

    float level;

    public void Apply(Span<float> stereo)
    {
        for (int i = 0; i < stereo.Length; i += 2)
        {
            float peak = Math.Max(MathF.Abs(stereo[i]), MathF.Abs(stereo[i + 1]));
            level += (peak - level) * (peak > level ? Attack : Release);
            float gain = level > Comfortable ? MathF.Pow(Comfortable / level, Pressed) : 1;
            stereo[i] = Bend(stereo[i] * gain);
            stereo[i + 1] = Bend(stereo[i + 1] * gain);
        }
    }

    static float Bend(float x)
    {
        float beyond = MathF.Abs(x) - Straight;
        return beyond <= 0 ? x : MathF.CopySign(Straight + (Highest - Straight) * MathF.Tanh(beyond / (Highest - Straight)), x);
    }
}
