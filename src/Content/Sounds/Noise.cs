namespace Content.Sounds;

/// <summary>Pseudo-random numbers, the same in every run.</summary>
struct Noise(uint seed)
{
    uint state = seed * 2654435761 + 88172645;

    /// <summary>-1 to 1.</summary>
    public float Next()
    {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return (int)state * (1f / int.MaxValue);
    }

    /// <summary>0 to 1.</summary>
    public float Chance() => MathF.Abs(Next());
}
