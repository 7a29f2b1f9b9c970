using Engine.Sound;

namespace Content.Sounds;

/// <summary>The three pieces. They go round without a seam, and leave room for what one must hear.</summary>
static class Music
{
    public static void Offer()
    {
        Add("Menu Music", .7f, 64, -19, Menu);
        Add("Loading Music", .75f, 32, -22, Loading);
        Add("Game Play Live Music", .58f, 128, -22.5f, Match);
    }

    static void Add(string id, float beat, int beats, float loud, Action<Score> write) =>
        SoundBook.Add(id, new SoundClip(beat * beats, () =>
    {
        var score = new Score(beat, beats);
        write(score);
        return score.Finish(loud);
    }));

    /// <summary>A chord over two bars, by its lowest step: its notes are kept in the middle, where strings sound warm.</summary>
    static void Chord(Score s, int root, float at, float seconds, float loud)
    {
        foreach (int third in (ReadOnlySpan<int>)[0, 2, 4, 8])
        {
            int step = 14 + (root + third) % 7;
            s.Put(s.Play.Strings(Score.Pitch(step), seconds), at, loud * (third == 8 ? .45f : 1), (step % 3 - 1) * .6f, .5f);
        }
    }

    static void Menu(Score s)
    {
        ReadOnlySpan<int> roots = [0, 5, 2, 6, 3, 5, 4, 4];
        for (int c = 0; c < roots.Length; c++)
        {
            int root = roots[c], at = c * 8;
            Chord(s, root, at, 5.4f, .2f);
            s.Put(s.Play.Bass(Score.Pitch(root), 2), at, .5f, 0, .1f);
            s.Put(s.Play.Bass(Score.Pitch(root), .9f), at + 3.5f, .32f, 0, .1f);
            s.Put(s.Play.Bass(Score.Pitch(root + (c % 2 == 0 ? 4 : 2)), 1.8f), at + 5, .34f, 0, .1f);
            s.Put(s.Play.Tom, at, .34f, -.2f, .6f);
            if (c % 2 == 1)
            {
                s.Put(s.Play.Tom, at + 6.5f, .2f, .3f, .6f);
                s.Put(s.Play.Tom, at + 7, .26f, .1f, .6f);
            }
            for (int i = 0; i < 16; i++)
            {
                int tone = 14 + root % 7 + (i % 8) switch { 0 => 0, 1 => 4, 2 => 7, 3 => 8, 4 => 9, 5 => 7, 6 => 4, _ => 2 };
                s.PutWithEcho(s.Play.Pluck(Score.Pitch(tone)), at + i * .5f, i % 4 == 0 ? .15f : .1f, i % 2 == 0 ? -.5f : .5f);
                if (i % 2 == 1) s.Put(s.Play.Shaker, at + i * .5f, .05f, .4f, .2f);
            }
        }
        // The theme: a call, and its answer one step further.
        Sing(s, 16, .17f, [(4, 3), (3, 1), (2, 2), (4, 2), (6, 3), (5, 1), (4, 4)]);
        Sing(s, 40, .17f, [(7, 3), (6, 1), (5, 2), (4, 2), (6, 3), (4, 1), (3, 4)]);
    }

    static void Sing(Score s, float at, float loud, ReadOnlySpan<(int Step, float Beats)> notes)
    {
        foreach (var (step, beats) in notes)
        {
            s.Put(s.Play.Horn(Score.Pitch(21 + step), beats * .62f), at, loud, -.15f, .7f);
            at += beats;
        }
    }

    static void Loading(Score s)
    {
        ReadOnlySpan<int> roots = [0, 5, 3, 4];
        for (int c = 0; c < roots.Length; c++)
        {
            Chord(s, roots[c], c * 8, 5.8f, .24f);
            s.Put(s.Play.Bass(Score.Pitch(roots[c]), 4.5f), c * 8, .4f, 0, .2f);
            foreach (var (at, third) in (ReadOnlySpan<(float, int)>)[(1, 7), (2.5f, 9), (4, 11), (6, 8)])
                s.PutWithEcho(s.Play.Bell(Score.Pitch(21 + (roots[c] + third) % 7)), c * 8 + at, .12f, at % 2 == 0 ? .5f : -.5f, .6f);
        }
    }

    /// <summary>A low pulse that comes closer and goes away again: four parts of eight bars.</summary>
    static void Match(Score s)
    {
        ReadOnlySpan<int> roots = [0, 0, 5, 6, 0, 0, 3, 4];
        for (int bar = 0; bar < 32; bar++)
        {
            int part = bar / 8, root = roots[bar % 8], at = bar * 4;
            bool drums = part != 2, full = part == 3 || part == 1 && bar % 8 >= 4;
            for (int i = 0; i < 8; i++)
            {
                int step = i switch { 3 => root + 7, 6 => root + (bar % 2 == 0 ? 4 : 2), _ => root };
                s.Put(s.Play.Bass(Score.Pitch(step), .2f), at + i * .5f, part == 2 ? .26f : i % 4 == 0 ? .46f : .34f, 0, .06f);
            }
            if (bar % 2 == 0 && part > 0) Chord(s, root, at, 4.4f, part == 2 ? .2f : .13f);
            if (drums)
            {
                s.Put(s.Play.Kick, at, .6f, 0, .05f);
                s.Put(s.Play.Kick, at + 2.5f, .42f, 0, .05f);
                s.Put(full ? s.Play.Snare : s.Play.Rim, at + 1, full ? .2f : .22f, .1f, .3f);
                s.Put(full ? s.Play.Snare : s.Play.Rim, at + 3, full ? .24f : .22f, .1f, .3f);
                for (int i = 0; i < 8; i++) s.Put(s.Play.Hat, at + i * .5f + (i % 2 == 1 ? .04f : 0), i % 2 == 1 ? .09f : .05f, .35f, .1f);
            }
            if (bar % 4 == 3) foreach (float beat in (ReadOnlySpan<float>)[2, 2.75f, 3.25f, 3.5f])
                s.Put(s.Play.Tom, at + beat, .3f, beat - 3, .5f);
            if (part >= 2 && bar % 2 == 1)
                foreach (var (beat, third) in (ReadOnlySpan<(float, int)>)[(.5f, 4), (1.25f, 2), (2, 7), (3, 4)])
                    s.PutWithEcho(s.Play.Pluck(Score.Pitch(14 + root + third)), at + beat, .13f, beat < 1.5f ? -.5f : .5f);
        }
    }
}
