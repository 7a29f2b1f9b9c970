namespace Engine.Sound;

/// <summary>
/// A sound that content offers under its id. Its length counts for the rules and is known at once; its samples are worked
/// out in the background when a loudspeaker first wants them, or ahead of time by <see cref="Prepare"/>.
/// </summary>
public sealed class SoundClip(float seconds, Func<Samples> make)
{
    public const int Rate = 44100;

    readonly Lazy<Samples> samples = new(make);
    int asked;

    public float Seconds => seconds;

    /// <summary>Works the samples out now, on the caller's thread.</summary>
    public Samples Prepare() => samples.Value;

    /// <summary>Null as long as they are not ready; then somebody is at work on them.</summary>
    internal Samples? Ready
    {
        get
        {
            if (samples.IsValueCreated) return samples.Value;
            if (Interlocked.Exchange(ref asked, 1) == 0) ThreadPool.QueueUserWorkItem(static clip => clip.Prepare(), this, false);
            return null;
        }
    }
}

/// <summary>Sound in memory: one channel, or left and right in turn.</summary>
public sealed record Samples(short[] Data, int Channels = 1)
{
    public int Frames => Data.Length / Channels;
}
