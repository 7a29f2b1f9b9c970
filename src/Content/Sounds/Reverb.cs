using Engine.Sound;

namespace Content.Sounds;

/// <summary>Reverb: a feedback network of eight delay lines, different for each ear.</summary>
/// <param name="Seconds">Decay time to a thousandth (-60 dB).</param>
/// <param name="Level">Level of the reverb relative to the dry sound.</param>
/// <param name="Cutoff">Highest frequency that the walls reflect.</param>
/// <param name="PreDelay">Seconds until the first reflection.</param>
sealed record Reverb(float Seconds, float Level, float Cutoff = 3500, float PreDelay = .02f)
{
    /// <summary>Outdoors, with distant walls.</summary>
    public static readonly Reverb Arena = new(1.3f, .3f, 4200, .03f);

    static readonly int[] delays = [1123, 1361, 1583, 1789, 2039, 2297, 2543, 2837];

    /// <summary>Adds reverb to both channels. In a loop, the reverb of its end continues at the start.</summary>
    public void AddTo(float[] sound, float[] left, float[] right, bool loops = false)
    {
        var lines = new Line[delays.Length];
        for (int k = 0; k < lines.Length; k++) lines[k] = new(delays[k], k, MathF.Pow(.001f, delays[k] / (Seconds * SoundClip.SampleRate)));
        Span<float> ends = stackalloc float[lines.Length];
        float open = 1 - MathF.Exp(-MathF.Tau * Cutoff / SoundClip.SampleRate);
        int before = (int)(PreDelay * SoundClip.SampleRate), warm = loops
            ? Math.Min(sound.Length, (int)(Seconds * SoundClip.SampleRate)) : 0;
        for (int i = -warm; i < sound.Length; i++)
        {
            int from = i - before;
            float x = from >= 0 ? sound[from] : loops ? sound[(from + 2 * sound.Length) % sound.Length] : 0, sum = 0;
            if ((i + warm) % Line.Block == 0)
                foreach (ref var line in lines.AsSpan()) line.Bend(i, loops ? sound.Length : 0);
            for (int k = 0; k < lines.Length; k++) sum += ends[k] = lines[k].Read(open);
            // Each line feeds all others without loss of energy.
            for (int k = 0; k < lines.Length; k++) lines[k].Write(ends[k] - sum * 2 / lines.Length + (k % 2 == 0 ? x : -x));
            if (i < 0) continue;
            left[i] += (ends[0] + ends[2] - ends[4] + ends[6]) * Level;
            right[i] += (ends[1] - ends[3] + ends[5] + ends[7]) * Level;
        }
    }

    /// <summary>A delay line of slowly changing length. A fixed length would ring at its own pitch.</summary>
    struct Line(int delay, int number, float gain)
    {
        public const int Block = 64;
        const float Depth = 28;

        readonly float[] data = new float[delay + 1];
        float length = delay, change, soft;
        int at;

        /// <summary>Moves towards the length for the end of the next block. In a loop, the modulation repeats with it.</summary>
        public void Bend(int i, int loop)
        {
            float cycles = (.25f + .06f * number) / SoundClip.SampleRate;
            if (loop > 0) cycles = MathF.Max(1, MathF.Round(cycles * loop)) / loop;
            float next = delay - Depth * (.5f + .5f * MathF.Sin(MathF.Tau * cycles * (i + Block)));
            change = (next - length) / Block;
        }

        public float Read(float open)
        {
            int whole = (int)length, near = at - whole, far;
            if (near < 0) near += data.Length;
            far = near == 0 ? data.Length - 1 : near - 1;
            float end = data[near] + (data[far] - data[near]) * (length - whole);
            length += change;
            soft += (end - soft) * open;
            return soft * gain;
        }

        public void Write(float x)
        {
            data[at] = x;
            if (++at == data.Length) at = 0;
        }
    }
}
