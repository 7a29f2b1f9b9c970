using Engine;
using Engine.Sound;

namespace Content.Sounds;

/// <summary>All sounds by id. Each is generated when it is first played, or in advance by <see cref="Prepare"/>.</summary>
static class SoundLibrary
{
    static readonly List<SoundClip> clips = [];

    public static void Register()
    {
        Music.Register();                                         // first, because the menu starts with it
        InterfaceSounds.Register();
        GunSounds.Register();
        CombatSounds.Register();
        ArenaSounds.Register();
        StepSounds.Register();
        Ambience.Register();
    }

    /// <summary>Registers a sound. The factory receives an empty wave of this length.</summary>
    public static void Add(string id, float seconds, Func<Wave, Samples> factory) =>
        Add(id, new SoundClip(seconds, () => factory(new Wave(seconds))));

    /// <summary>
    /// Registers variations of a frequent sound. The factory also receives the number of the variation, to vary pitch and noise.
    /// </summary>
    public static void Add(string id, float seconds, int takes, Func<Wave, int, Samples> factory) =>
        Add(id, new SoundClip(seconds, takes, n => factory(new Wave(seconds), n)));

    public static void AddLoop(string id, float seconds, float decibels, Func<Wave, Wave> factory) =>
        Add(id, Mastering.Loop(seconds, decibels, factory));

    public static void Add(string id, SoundClip clip)
    {
        Resources.Register(id, () => clip);
        clips.Add(clip);
    }

    /// <summary>Uses two threads and leaves the others to the starting game.</summary>
    public static void Prepare() => Parallel.ForEach(clips, new ParallelOptions { MaxDegreeOfParallelism = 2 }, static clip =>
    {
        for (int i = 0; i < clip.Takes; i++) clip.Prepare(i);
    });
}
