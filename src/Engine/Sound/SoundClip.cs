namespace Engine.Sound;

/// <summary>A mono sound in memory, -1 to 1. Content offers one under each id.</summary>
public sealed class SoundClip(float[] samples)
{
    public const int Rate = 44100;

    public float[] Samples { get; } = samples;
    public float Seconds => Samples.Length / (float)Rate;
}
