namespace Engine.Sound;

/// <summary>
/// A sound that content offers under its id. Its length counts for the rules and is known at once; its samples are worked
/// out in the background when a loudspeaker first wants them, or ahead of time by <see cref="Prepare"/>. A sound that is often
/// repeated has several takes, which are played in turn.
/// </summary>
public sealed class SoundClip
{
    public const int Rate = 44100;

    sealed class Take(Func<Samples> make)
    {
        public readonly Lazy<Samples> Samples = new(make);
        public int Asked;
    }

    readonly Take[] takes;

    public SoundClip(float seconds, Func<Samples> make) : this(seconds, 1, _ => make()) { }

    /// <param name="make">Works out a take by its number, from 0.</param>
    public SoundClip(float seconds, int takes, Func<int, Samples> make)
    {
        Seconds = seconds;
        this.takes = [.. Enumerable.Range(0, takes).Select(n => new Take(() => make(n)))];
    }

    public float Seconds { get; }
    public int Takes => takes.Length;

    /// <summary>Works a take out now, on the caller's thread.</summary>
    public Samples Prepare(int take = 0) => takes[take].Samples.Value;

    /// <summary>Null as long as it is not ready; then somebody is at work on it.</summary>
    internal Samples? Ready(int take)
    {
        var one = takes[take];
        if (one.Samples.IsValueCreated) return one.Samples.Value;
        if (Interlocked.Exchange(ref one.Asked, 1) == 0) ThreadPool.QueueUserWorkItem(static take => _ = take.Samples.Value, one, false);
        return null;
    }
}

/// <summary>Sound in memory: one channel, or left and right in turn.</summary>
public sealed record Samples(short[] Data, int Channels = 1)
{
    public int Frames => Data.Length / Channels;
}
