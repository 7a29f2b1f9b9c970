using Engine.Sound;

namespace Content.Sounds;

/// <summary>
/// The place around a sound: echoes that go back and forth between walls until they have died away, different in each ear.
/// </summary>
/// <param name="Seconds">How long it rings: after that a thousandth is left.</param>
/// <param name="Loud">How loud the echoes are beside the sound itself.</param>
/// <param name="Dull">Up to which pitch the walls give sound back.</param>
/// <param name="Away">Seconds until the first echo: how far the walls are.</param>
sealed record Room(float Seconds, float Loud, float Dull = 3500, float Away = .02f)
{
    /// <summary>Walls far off under an open sky.</summary>
    public static readonly Room Arena = new(1.3f, .2f, 2800, .05f);

    static readonly int[] ways = [1123, 1361, 1583, 1789, 2039, 2297, 2543, 2837];

    /// <summary>Adds the echoes of a sound to both sides. A loop begins with the echoes of its end.</summary>
    public void Fill(float[] sound, float[] left, float[] right, bool loops = false)
    {
        var lines = new float[ways.Length][];
        var gains = new float[ways.Length];
        Span<float> soft = stackalloc float[ways.Length], ends = stackalloc float[ways.Length];
        soft.Clear();
        for (int k = 0; k < ways.Length; k++)
            (lines[k], gains[k]) = (new float[ways[k]], MathF.Pow(.001f, ways[k] / (Seconds * SoundClip.Rate)));
        float open = 1 - MathF.Exp(-MathF.Tau * Dull / SoundClip.Rate);
        int before = (int)(Away * SoundClip.Rate), warm = loops ? Math.Min(sound.Length, (int)(Seconds * SoundClip.Rate)) : 0;
        for (int i = -warm; i < sound.Length; i++)
        {
            int from = i - before;
            float x = from >= 0 ? sound[from] : loops ? sound[(from + 2 * sound.Length) % sound.Length] : 0, sum = 0;
            for (int k = 0; k < ways.Length; k++)
            {
                float end = lines[k][Turn(i + warm, ways[k])];
                soft[k] += (end - soft[k]) * open;
                ends[k] = soft[k] * gains[k];
                sum += ends[k];
            }
            // Every wall sends a part to every other; nothing is added or lost.
            for (int k = 0; k < ways.Length; k++)
                lines[k][Turn(i + warm, ways[k])] = ends[k] - sum * 2 / ways.Length + (k % 2 == 0 ? x : -x);
            if (i < 0) continue;
            left[i] += (ends[0] + ends[2] - ends[4] + ends[6]) * Loud;
            right[i] += (ends[1] - ends[3] + ends[5] + ends[7]) * Loud;
        }
    }

    static int Turn(int i, int length) => i % length;
}
