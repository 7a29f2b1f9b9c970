using Engine.Sound;

namespace Content.Sounds;

/// <summary>
/// A looping piece of music. Notes are placed by beat and stereo position; notes that ring past the end continue at the start.
/// </summary>
sealed class Score(float beat, int beats)
{
    // B minor, the same scale as the sounds of the interface.
    static readonly int[] steps = [0, 2, 3, 5, 7, 8, 10];

    readonly float[] left = new float[Length(beat, beats)], right = new float[Length(beat, beats)],
        reverbInput = new float[Length(beat, beats)];

    static int Length(float beat, int beats) => (int)(beat * beats * SoundClip.SampleRate);

    public Instruments Play { get; } = new();

    /// <summary>Frequency of a step of the scale. 0 is the lowest B, 7 the next one.</summary>
    public static float Pitch(int step) => 61.735f * MathF.Pow(2, steps[step % 7] / 12f + step / 7);

    /// <param name="pan">Stereo position from -1 (left) to 1 (right).</param>
    /// <param name="reverb">Share of reverb.</param>
    public void Put(Wave note, float at, float volume, float pan = 0, float reverb = .25f)
    {
        float l = volume * MathF.Sqrt((1 - pan) / 2), r = volume * MathF.Sqrt((1 + pan) / 2);
        int index = (int)(at * beat * SoundClip.SampleRate);
        foreach (float sample in note.Data)
        {
            if (index >= left.Length) index -= left.Length;
            left[index] += sample * l;
            right[index] += sample * r;
            reverbInput[index++] += sample * volume * reverb;
        }
    }

    /// <summary>Places a note with two echoes, each softer and on the other side.</summary>
    public void PutWithEcho(Wave note, float at, float volume, float pan, float reverb = .3f)
    {
        Put(note, at, volume, pan, reverb);
        Put(note, at + .75f, volume * .4f, -pan, reverb);
        Put(note, at + 1.5f, volume * .18f, pan, reverb);
    }

    /// <summary>Doubles the level above 2200 Hz. The filter starts at the end of the loop, so that the seam is inaudible.</summary>
    static void Brighten(float[] side)
    {
        var shelf = new Filter(2200);
        for (int i = -SoundClip.SampleRate / 10; i < side.Length; i++)
        {
            shelf.Step(side[i < 0 ? i + side.Length : i]);
            if (i >= 0) side[i] += shelf.High;
        }
    }

    public Samples Finish(float decibels)
    {
        new Reverb(2.4f, .45f, 3800, .03f).AddTo(reverbInput, left, right, loops: true);
        Brighten(left);
        Brighten(right);
        return Mastering.Finish(decibels, true, left, right);
    }
}
