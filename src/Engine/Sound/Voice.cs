using System.Numerics;

namespace Engine.Sound;

/// <summary>
/// A playing sound. For game rules it ends when its time is up on the game clock or it is stopped. For the audio device, which
/// lags slightly, it ends when it has faded out.
/// </summary>
struct Voice
{
    const float SampleScale = 1 / 32768f;
    const float QuickFade = .012f, LoopFade = .25f, MusicFade = .8f; // fade-out times in seconds

    public SoundClip? Clip;                                       // null if the voice is free
    public string Id;
    public uint Number;
    public int Take;
    public SceneObject? Emitter;
    public Vector3 Position;                                      // last position of the emitter
    public SoundCategory Category;
    public float Blend, Volume, Pitch, Elapsed;
    public bool Loops, Muted;
    public double Cursor;                                         // position in the samples; negative before the start

    /// <summary>Whether the sound has ended for game rules (HasEnded) and for the audio device (IsFinished).</summary>
    public bool HasEnded, IsFinished;

    /// <summary>Target volume.</summary>
    public StereoGain Gain;

    /// <summary>Fade-out speed per second after the sound was stopped; 0 before.</summary>
    public float FadeSpeed;

    float left, right, softLeft, softRight, fade;
    bool started;

    public readonly bool IsPlaying => Clip is not null && !HasEnded;
    public readonly bool Is(string id, SceneObject? emitter) => IsPlaying && Id == id && (emitter is null || Emitter == emitter);

    /// <summary>Stops the sound. Loops fade more slowly, because they have no end of their own and would seem to be cut off.</summary>
    public void Stop() => Stop(Category == SoundCategory.Music ? MusicFade : Loops ? LoopFade : QuickFade);

    public void Stop(float fadeSeconds) => (HasEnded, FadeSpeed, Elapsed) = (true, 1 / fadeSeconds, 0);

    /// <summary>Mixes the next samples. Volumes are interpolated between blocks to avoid clicks.</summary>
    public void Mix(Span<float> stereo, bool silent)
    {
        if (Clip?.TryGetSamples(Take) is not { } samples)
        {
            if (!Loops) Cursor += stereo.Length / 2 * Pitch;
            return;
        }
        if (!started) (left, right, fade, started) = (Gain.Left, Gain.Right, 1, true);
        int frames = stereo.Length / 2;
        fade -= FadeSpeed * frames / SoundClip.SampleRate;
        float volume = Muted || silent ? 0 : Math.Max(0, fade);
        float towardsLeft = Gain.Left * volume, towardsRight = Gain.Right * volume;
        bool rests = silent && left == 0 && right == 0;
        if (!rests && !Add(stereo, samples, (towardsLeft - left) / frames, (towardsRight - right) / frames) || fade <= 0) IsFinished = true;
        (left, right) = (towardsLeft, towardsRight);
    }

    /// <summary>Mixes samples of one block. Returns false at the end of the sound.</summary>
    bool Add(Span<float> stereo, Samples samples, float moreLeft, float moreRight)
    {
        var data = samples.Data;
        int channels = samples.Channels, other = channels - 1, length = samples.Frames;
        float clear = Gain.Brightness * Gain.Brightness;
        for (int i = 0; i < stereo.Length; i += 2, Cursor += Pitch)
        {
            left += moreLeft;
            right += moreRight;
            if (Cursor < 0) continue;
            int at = (int)Cursor;
            if (at >= length)
            {
                if (!Loops) return false;
                Cursor -= length;
                at = (int)Cursor;
            }
            int next = at + 1 < length ? at + 1 : Loops ? 0 : at;
            float part = (float)(Cursor - at), a = data[at * channels], b = data[at * channels + other];
            a += (data[next * channels] - a) * part;
            b += (data[next * channels + other] - b) * part;
            softLeft += (a - softLeft) * clear;
            softRight += (b - softRight) * clear;
            stereo[i] += softLeft * left * SampleScale;
            stereo[i + 1] += softRight * right * SampleScale;
        }
        return true;
    }
}
