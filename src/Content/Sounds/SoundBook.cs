using Engine;
using Engine.Sound;

namespace Content.Sounds;

/// <summary>All sounds by id. Each is worked out by its recipe when it is first heard, or ahead of time by <see cref="Prepare"/>.</summary>
static class SoundBook
{
    static readonly List<SoundClip> clips = [];

    public static void Offer()
    {
        Music.Offer();                                            // first, since the menu begins with it
        ScreenSounds.Offer();
        GunSounds.Offer();
        FightSounds.Offer();
        ArenaSounds.Offer();
        StepSounds.Offer();
        Ambience.Offer();
    }

    /// <summary>A recipe gets an empty wave of that length.</summary>
    public static void Add(string id, float seconds, Func<Wave, Samples> recipe) =>
        Add(id, new SoundClip(seconds, () => recipe(new Wave(seconds))));

    /// <summary>
    /// What is often repeated gets several takes; the recipe also gets the number of the take, for its chance and its pitch.
    /// </summary>
    public static void Add(string id, float seconds, int takes, Func<Wave, int, Samples> recipe) =>
        Add(id, new SoundClip(seconds, takes, n => recipe(new Wave(seconds), n)));

    public static void Add(string id, SoundClip clip)
    {
        Resources.Offer(id, () => clip);
        clips.Add(clip);
    }

    /// <summary>On two threads, to leave the others to the game that is starting.</summary>
    public static void Prepare() => Parallel.ForEach(clips, new ParallelOptions { MaxDegreeOfParallelism = 2 }, static clip =>
    {
        for (int i = 0; i < clip.Takes; i++) clip.Prepare(i);
    });
}
