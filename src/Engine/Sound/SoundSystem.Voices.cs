namespace Engine.Sound;

/// <summary>
/// Voice management. The game thread starts, positions and stops voices; the audio thread mixes them. A lock separates the two.
/// </summary>
public sealed partial class SoundSystem
{
    const int AtOnce = 3;                                         // maximum voices per sound and emitter
    const float Quick = .012f, Gentle = .09f, MusicFade = .8f;    // fade-out times in seconds
    const float Faint = .2f;                                      // quieter sounds without an emitter aren't played
    const float Lag = 1;                                          // maximum delay of the audio device, in seconds

    readonly Lock turn = new();
    readonly Voice[] voices = new Voice[64];
    readonly OutputLimiter loudness = new();
    uint numbers;

    SoundHandle Begin(string id, float volume, Voice voice)
    {
        if (id.Length == 0 || Resources.Load<SoundClip>(id) is not { } clip) return default;
        (voice.Clip, voice.Id, voice.Volume, voice.Number) = (clip, id, volume, ++numbers);
        voice.Take = (int)(numbers % (uint)clip.Takes);
        Place(ref voice);
        if (voice.Emitter is null && voice.Heard.Left + voice.Heard.Right < Faint * voice.Blend) return default;
        lock (turn)
        {
            int at = Room(id, voice.Emitter);
            voices[at] = voice;
            return new(at, voice.Number);
        }
    }

    /// <summary>Finds a free voice, or replaces the one that has played longest.</summary>
    int Room(string id, SceneObject? emitter)
    {
        int free = -1, oldest = 0, same = 0, firstSame = 0;
        for (int i = 0; i < voices.Length; i++)
        {
            ref var v = ref voices[i];
            if (v.Clip is null) free = i;
            else if (!v.Loops && (voices[oldest].Loops || v.Number < voices[oldest].Number)) oldest = i;
            if (v.Clip is null || v.Id != id || v.Emitter != emitter || v.Leaves > 0) continue;
            if (same++ == 0 || v.Number < voices[firstSame].Number) firstSame = i;
        }
        if (same >= AtOnce) voices[firstSame].Stop(Gentle);
        return free >= 0 ? free : oldest;
    }

    ref Voice Of(SoundHandle handle, out bool there)
    {
        ref var v = ref voices[handle.Voice];
        there = handle.Number != 0 && v.Number == handle.Number && v.Plays;
        return ref v;
    }

    void Stop(SoundHandle handle, float fade)
    {
        lock (turn)
        {
            ref var v = ref Of(handle, out bool there);
            if (there) v.Stop(fade);
        }
    }

    /// <summary>Updates all voices. Called once per frame.</summary>
    internal void Step()
    {
        if (Paused) return;
        lock (turn) foreach (ref var v in voices.AsSpan()) if (v.Clip is not null) Step(ref v);
    }

    void Step(ref Voice v)
    {
        if (v.Emitter is not null && !(v.Emitter.Exists() && v.Emitter.ActiveInHierarchy))
        {
            if (v.Loops && !v.Over) v.Stop(Quick);
            v.Emitter = null;                                     // continues at its last position, even if the emitter is reused elsewhere
        }
        if (!v.Paused || v.Over) v.Elapsed += world.RealFrameTime * v.Pitch;
        float length = v.Clip!.Seconds;
        v.Over |= !v.Loops && v.Elapsed >= length;
        bool unheard = v.Elapsed >= (v.Leaves > 0 ? 0 : length) + Lag;
        if (v.Over && (v.RungOut || unheard)) v = default; else Place(ref v);
    }

    void Place(ref Voice v)
    {
        float loud = v.Volume * volumes[(int)v.Category];
        if (v.Emitter is not null) v.Place = v.Emitter.Position;
        v.Heard = v.Blend > 0 && Listener.Exists() ? SpatialAudio.Hear(v.Place, Listener, loud, v.Blend) : Heard.Everywhere(loud);
    }

    /// <summary>Selects the buffer for a sound. The number is unique for each playback.</summary>
    public delegate Span<float> Bus(string id, SceneObject? emitter, uint number);

    /// <summary>Mixes the next samples of each sound into a separate buffer, without compression. For measurements.</summary>
    public void Mix(Bus bus)
    {
        lock (turn) foreach (ref var v in voices.AsSpan())
            if (v.Clip is not null && !v.RungOut) v.Mix(bus(v.Id, v.Emitter, v.Number), Paused);
    }

    /// <summary>Mixes the next samples as interleaved stereo. Can be called from another thread.</summary>
    public void Mix(Span<float> stereo)
    {
        stereo.Clear();
        lock (turn) foreach (ref var v in voices.AsSpan()) if (v.Clip is not null && !v.RungOut) v.Mix(stereo, Paused);
        loudness.Apply(stereo);
    }
}
