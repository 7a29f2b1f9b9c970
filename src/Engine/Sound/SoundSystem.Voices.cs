using System.Diagnostics;
using System.Numerics;

namespace Engine.Sound;

/// <summary>
/// Voice management. The game thread starts, positions and stops voices; the audio thread mixes them. A lock separates the two.
/// </summary>
public sealed partial class SoundSystem
{
    const int MaxVoicesPerEmitter = 3;                            // for each sound
    const float ReplacedFade = .09f;                              // seconds until a sound has made room for the same one
    const float MinVolume = .2f;                                  // quieter sounds without an emitter aren't played
    const float MaxLatency = 1;                                   // maximum delay of the audio device, in seconds
    const double RequestInterval = .05;                           // longest time between two requests of the device, in seconds

    readonly Lock voiceLock = new();
    readonly Voice[] voices = new Voice[64];
    readonly OutputLimiter limiter = new();
    uint lastNumber;

    /// <summary>
    /// Timestamp of the audio device's latest request for samples, or 0 without a device. A sound with a delay starts as long after the
    /// next request as it was played after the latest one. Otherwise, the device's buffer would disturb its rhythm.
    /// </summary>
    public long LatestRequest { get; set; }

    double SinceLatestRequest =>
        LatestRequest > 0 ? Math.Min(Stopwatch.GetElapsedTime(LatestRequest).TotalSeconds, RequestInterval) : 0;

    /// <summary>
    /// Raised for each sound with a place in the scene, even if it is too far away to be heard: its id, its emitter if it has one, and its
    /// position.
    /// </summary>
    public event Action<string, SceneObject?, Vector3>? Started;

    SoundHandle Begin(string id, float volume, Voice voice, double? delay = null)
    {
        if (id.Length == 0 || Resources.Load<SoundClip>(id) is not { } clip) return default;
        if (voice is { Blend: 0, Emitter: null, Loops: false } && StartedNow(id) is { } started) return started;
        (voice.Clip, voice.Id, voice.Volume, voice.Number) = (clip, id, volume, ++lastNumber);
        UpdateGain(ref voice);
        if (voice.Blend > 0) Started?.Invoke(id, voice.Emitter, voice.Position);
        if (voice.Emitter is null && voice.Gain.Left + voice.Gain.Right < MinVolume * voice.Blend) return default;
        voice.Take = clip.NextTake();
        lock (voiceLock)
        {
            if (delay is { } seconds) voice.Cursor = -(seconds + SinceLatestRequest) * SoundClip.SampleRate * voice.Pitch;
            int at = FindVoice(id, voice.Emitter);
            voices[at] = voice;
            return new(at, voice.Number);
        }
    }

    /// <summary>
    /// The same sound without an emitter, if it has started in this frame. Playing it twice, as for a payment and for the window with the
    /// purchase, would only make it louder.
    /// </summary>
    SoundHandle? StartedNow(string id)
    {
        for (int i = 0; i < voices.Length; i++)
            if (voices[i] is { Elapsed: 0, Blend: 0, Emitter: null, Loops: false } voice && voice.Is(id, null)) return new(i, voice.Number);
        return null;
    }

    /// <summary>Finds a free voice, or replaces the one that has played longest.</summary>
    int FindVoice(string id, SceneObject? emitter)
    {
        int free = -1, oldest = 0, same = 0, firstSame = 0;
        for (int i = 0; i < voices.Length; i++)
        {
            ref var v = ref voices[i];
            if (v.Clip is null) free = i;
            else if (!v.Loops && (voices[oldest].Loops || v.Number < voices[oldest].Number)) oldest = i;
            if (v.Clip is null || v.Id != id || v.Emitter != emitter || v.FadeSpeed > 0) continue;
            if (same++ == 0 || v.Number < voices[firstSame].Number) firstSame = i;
        }
        if (same >= MaxVoicesPerEmitter) voices[firstSame].Stop(ReplacedFade);
        return free >= 0 ? free : oldest;
    }

    ref Voice Of(SoundHandle handle, out bool isPlaying)
    {
        ref var v = ref voices[handle.Voice];
        isPlaying = handle.Number != 0 && v.Number == handle.Number && v.IsPlaying;
        return ref v;
    }

    /// <summary>Updates all voices. Called once per frame.</summary>
    internal void Step()
    {
        if (Paused) return;
        lock (voiceLock) foreach (ref var v in voices.AsSpan()) if (v.Clip is not null) Step(ref v);
    }

    void Step(ref Voice v)
    {
        if (v.Emitter is not null && !(v.Emitter.Exists() && v.Emitter.ActiveInHierarchy))
        {
            if (v.Loops && !v.HasEnded) v.Stop();
            v.Emitter = null;                                     // continues at its last position, even if the emitter is reused elsewhere
        }
        v.Elapsed += world.RealFrameTime * v.Pitch;
        float length = v.Clip!.Seconds;
        v.HasEnded |= !v.Loops && v.Elapsed >= length;
        bool unheard = v.Elapsed >= (v.FadeSpeed > 0 ? 0 : length) + MaxLatency;
        if (v.HasEnded && (v.IsFinished || unheard)) v = default; else UpdateGain(ref v);
    }

    void UpdateGain(ref Voice v)
    {
        bool isPaused = v.Blend > 0 && world.TimeScale == 0;      // only menus are heard while the game is paused
        float volume = isPaused || MusicMuted && v.Category == SoundCategory.Music ? 0 : v.Volume * volumes[(int)v.Category];
        if (v.Emitter is not null) v.Position = v.Emitter.Position;
        v.Gain = v.Blend > 0 && Listener.Exists()
            ? SpatialAudio.Attenuate(v.Position, Listener, volume, v.Blend) : StereoGain.Uniform(volume);
    }

    /// <summary>Selects the buffer for a sound. The number is unique for each playback.</summary>
    public delegate Span<float> Bus(string id, SceneObject? emitter, uint number);

    /// <summary>Mixes the next samples of each sound into a separate buffer, without compression. For measurements.</summary>
    public void Mix(Bus bus)
    {
        lock (voiceLock) foreach (ref var v in voices.AsSpan())
            if (v.Clip is not null && !v.IsFinished) v.Mix(bus(v.Id, v.Emitter, v.Number), Paused);
    }

    /// <summary>Mixes the next samples as interleaved stereo. Can be called from another thread.</summary>
    public void Mix(Span<float> stereo)
    {
        stereo.Clear();
        lock (voiceLock) foreach (ref var v in voices.AsSpan()) if (v.Clip is not null && !v.IsFinished) v.Mix(stereo, Paused);
        limiter.Apply(stereo);
    }
}
