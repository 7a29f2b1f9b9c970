using Engine;
using Engine.Sound;
using static Content.Sounds.Wave;

namespace Content.Sounds;

/// <summary>Short pieces that loop without a seam: chords that breathe, a bass, a plucked pattern and, in a match, drums.</summary>
static class Music
{
    sealed record Piece(string Id, float Beat, int[][] Chords, bool Drums, float Loudness);

    // Semitones from A. Four bars of four beats, twice.
    static readonly Piece[] pieces =
    [
        new("Menu Music", .62f, [[0, 3, 7, 10], [-4, 0, 3, 7], [-9, -5, -2, 3], [-2, 2, 5, 9]], false, .12f),
        new("Loading Music", .7f, [[0, 7, 12, 15], [-4, 3, 8, 12]], false, .09f),
        new("Game Play Live Music", .48f, [[0, 3, 7, 12], [0, 3, 8, 12], [-2, 3, 5, 10], [-5, 2, 5, 7]], true, .11f),
    ];

    public static void Offer() { foreach (var piece in pieces) Resources.Offer(piece.Id, () => Play(piece)); }

    public static void Prepare() => Parallel.ForEach(pieces, p => Resources.Load<SoundClip>(p.Id));

    static float Note(int semitone, int octave = 0) => 220 * MathF.Pow(2, semitone / 12f + octave);

    static SoundClip Play(Piece piece)
    {
        const int beats = 4;
        float bar = piece.Beat * beats, length = bar * piece.Chords.Length;
        var song = new Wave(length);
        for (int c = 0; c < piece.Chords.Length; c++)
        {
            int[] chord = piece.Chords[c];
            foreach (int tone in chord) Loop(song, Pad(Note(tone), bar * 1.25f), c * bar, length, .16f);
            for (int b = 0; b < beats; b++)
            {
                Loop(song, Pluck(Note(chord[0], -2), piece.Beat * 1.6f, .5f), c * bar + b * piece.Beat, length, b == 0 ? .75f : piece.Drums ? .5f : .2f);
                for (int half = 0; half < 2; half++)
                {
                    int step = (b * 2 + half + c) % chord.Length;
                    Loop(song, Pluck(Note(chord[step], half == 1 && b % 2 == 1 ? 1 : 0), .5f, .16f), c * bar + (b + half * .5f) * piece.Beat, length, .22f);
                }
                if (!piece.Drums) continue;
                if (b % 2 == 0) Loop(song, Kick(), c * bar + b * piece.Beat, length, .8f);
                else Loop(song, Snare(), c * bar + b * piece.Beat, length, .3f);
                for (int q = 0; q < 2; q++) Loop(song, Hat(), c * bar + (b + q * .5f) * piece.Beat, length, q == 0 ? .1f : .16f);
            }
        }
        return song.Done(piece.Loudness);
    }

    /// <summary>What rings beyond the end goes on at the beginning.</summary>
    static void Loop(Wave song, Wave sound, float at, float length, float loud)
    {
        song.Mix(sound, at, loud);
        int over = (int)(at * SoundClip.Rate) + sound.Data.Length - song.Data.Length;
        for (int i = 0; i < over; i++) song.Data[i] += sound.Data[sound.Data.Length - over + i] * loud;
    }

    static Wave Pad(float hertz, float seconds) => new Wave(seconds)
        .Tone(t => hertz * (1 + .0025f * MathF.Sin(t * 4.2f)), Swell(.5f, 0, seconds), .18f).Tone(_ => hertz * 1.004f, Swell(.4f, 0, seconds), .1f);
    static Wave Pluck(float hertz, float seconds, float ring) => new Wave(seconds).Tone(_ => hertz, Fall(.8f, ring), .5f).Tone(_ => hertz * 2, Fall(.25f, ring * .5f));
    static Wave Kick() => new Wave(.35f).Tone(Glide(150, 46, .03f), Fall(1, .1f)).Noise(Fall(.3f, .006f), 800, 5000);
    static Wave Snare() => new Wave(.25f).Noise(Fall(.9f, .06f), 900, 7000).Tone(_ => 190, Fall(.5f, .04f));
    static Wave Hat() => new Wave(.08f).Noise(Fall(.8f, .014f), 6000, 16000);
}
