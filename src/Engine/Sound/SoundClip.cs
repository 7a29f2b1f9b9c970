namespace Engine.Sound;

/// <summary>
/// A sound registered under an id. Its length is available immediately, because game rules use it. The samples are generated in
/// the background on first playback, or earlier by <see cref="Prepare"/>. Frequently repeated sounds have several variants
/// (takes) that are played in turn.
/// </summary>
public sealed class SoundClip
{
    public const int SampleRate = 44100;

    sealed class Take(Func<Samples> make)
    {
        public readonly Lazy<Samples> Samples = new(make);
        public int IsRequested;
    }

    readonly Take[] takes;
    int latestTake;

    public SoundClip(float seconds, Func<Samples> make) : this(seconds, 1, _ => make()) { }

    /// <param name="make">Generates a take by index, starting at 0.</param>
    public SoundClip(float seconds, int takes, Func<int, Samples> make)
    {
        Seconds = seconds;
        this.takes = [.. Enumerable.Range(0, takes).Select(n => new Take(() => make(n)))];
    }

    public float Seconds { get; }
    public int Takes => takes.Length;

    /// <summary>Generates a take immediately, on the calling thread.</summary>
    public Samples Prepare(int take = 0) => takes[take].Samples.Value;

    /// <summary>Selects the take for the next playback.</summary>
    internal int NextTake() => latestTake = (latestTake + 1) % takes.Length;

    /// <summary>The samples of a take, or null while they are being generated in the background.</summary>
    internal Samples? TryGetSamples(int take)
    {
        var entry = takes[take];
        if (entry.Samples.IsValueCreated) return entry.Samples.Value;
        if (Interlocked.Exchange(ref entry.IsRequested, 1) == 0)
            ThreadPool.QueueUserWorkItem(static take => _ = take.Samples.Value, entry, false);
        return null;
    }
}

/// <summary>Sound samples: mono, or interleaved stereo.</summary>
public sealed record Samples(short[] Data, int Channels = 1)
{
    public int Frames => Data.Length / Channels;
}
