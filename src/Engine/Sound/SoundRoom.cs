using System.Numerics;

namespace Engine.Sound
{
    public enum SoundCategory : byte { SFX, Music }

    /// <summary>A sound under way; harmless when it has ended.</summary>
    public readonly record struct SoundHandle(int Voice, uint Number);

    /// <summary>
    /// Plays effects and music by id. An unknown id is silence. What is playing follows the clock of the game, so it is the same
    /// without a device; a device takes the mixed sound by <see cref="Mix"/>, on a thread of its own.
    /// </summary>
    public sealed class SoundRoom(World world)
    {
        const int AtOnce = 3;                                     // of one sound from one emitter: more would only be mud
        const float Quick = .012f, Gentle = .09f, MusicFade = .8f, Lag = 1, Faint = .2f;

        readonly Lock turn = new();
        readonly Voice[] voices = new Voice[64];
        readonly float[] volumes = [1, 1];
        readonly Loudness loudness = new();
        uint numbers;
        SoundHandle music;

        /// <summary>Whose place and direction one hears from.</summary>
        public SceneObject? Listener { get; set; }

        /// <summary>All sounds rest, and go on where they were.</summary>
        public bool Paused { get; set; }

        public void SetVolume(SoundCategory category, float volume) => volumes[(int)category] = Math.Clamp(volume, 0, 1);
        public float Volume(SoundCategory category) => volumes[(int)category];

        /// <summary>Plays once, or for ever. It follows its emitter; a blend of 0 is equally loud everywhere, 1 is wholly in its place.</summary>
        public SoundHandle Play(string id, SceneObject? emitter = null, float blend = .7f, float volume = 1, float pitch = 1, bool loops = false,
            SoundCategory category = SoundCategory.SFX)
        {
            return Begin(id, volume, new Voice { Emitter = emitter, Blend = emitter is null ? 0 : blend, Pitch = pitch, Loops = loops, Category = category });
        }

        /// <summary>Plays once, at a place where nothing stays that one could follow. What is too far to matter is not played.</summary>
        public SoundHandle PlayAt(string id, Vector3 place, float blend = .7f, float volume = 1, float pitch = 1) =>
            Begin(id, volume, new Voice { Place = place, Blend = blend, Pitch = pitch });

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

        /// <summary>A free place, or that of what has played longest.</summary>
        int Room(string id, SceneObject? emitter)
        {
            int free = -1, oldest = 0, same = 0, firstSame = 0;
            for (int i = 0; i < voices.Length; i++)
            {
                ref var v = ref voices[i];
                if (v.Clip is null) { free = i; continue; }
                if (!v.Loops && (voices[oldest].Loops || v.Number < voices[oldest].Number)) oldest = i;
                if (v.Id != id || v.Emitter != emitter || v.Leaves > 0) continue;
                if (same++ == 0 || v.Number < voices[firstSame].Number) firstSame = i;
            }
            if (same >= AtOnce) voices[firstSame].Stop(Gentle);
            return free >= 0 ? free : oldest;
        }

        // ---- by handle ----

        ref Voice Of(SoundHandle handle, out bool there)
        {
            ref var v = ref voices[handle.Voice];
            there = handle.Number != 0 && v.Number == handle.Number && v.Plays;
            return ref v;
        }

        public bool IsPlaying(SoundHandle handle) { Of(handle, out bool there); return there; }
        public void Stop(SoundHandle handle) => Stop(handle, Quick);
        public void SetPitch(SoundHandle handle, float pitch) { ref var v = ref Of(handle, out bool there); if (there) v.Pitch = pitch; }
        public void SetMuted(SoundHandle handle, bool muted) { ref var v = ref Of(handle, out bool there); if (there) v.Muted = muted; }
        public void SetPaused(SoundHandle handle, bool paused) { ref var v = ref Of(handle, out bool there); if (there) v.Paused = paused; }

        void Stop(SoundHandle handle, float fade) { lock (turn) { ref var v = ref Of(handle, out bool there); if (there) v.Stop(fade); } }

        // ---- by id: that sound of that emitter, or of all when none is named ----

        public bool IsPlaying(string id, SceneObject? emitter = null)
        {
            foreach (ref readonly var v in voices.AsSpan()) if (IsThat(v, id, emitter)) return true;
            return false;
        }

        public void Stop(string id, SceneObject? emitter = null)
        {
            lock (turn) foreach (ref var v in voices.AsSpan()) if (IsThat(v, id, emitter)) v.Stop(Quick);
        }

        public void SetPitch(string id, SceneObject? emitter, float pitch)
        {
            foreach (ref var v in voices.AsSpan()) if (IsThat(v, id, emitter)) v.Pitch = pitch;
        }

        static bool IsThat(in Voice v, string id, SceneObject? emitter) => v.Plays && v.Id == id && (emitter is null || v.Emitter == emitter);

        // ---- music ----

        /// <summary>One piece at a time; asking for the one that is playing changes nothing unless told so.</summary>
        public void PlayMusic(string id, bool anew = false)
        {
            if (!anew && IsPlaying(id)) return;
            StopMusic();
            music = Play(id, loops: true, category: SoundCategory.Music);
        }

        public void StopMusic() => Stop(music, MusicFade);

        // ---- a frame ----

        internal void Step()
        {
            if (Paused) return;
            lock (turn)
                foreach (ref var v in voices.AsSpan())
                {
                    if (v.Clip is not { } clip || v.Paused) continue;
                    v.Elapsed += world.RealFrameTime * v.Pitch;
                    bool gone = v.Emitter is not null && !(v.Emitter.Exists() && v.Emitter.ActiveInHierarchy);
                    if (gone && v.Loops && !v.Over) v.Stop(Quick);
                    if (gone) v.Emitter = null;                   // it rings out where it was, even when its emitter comes back elsewhere
                    v.Over |= !v.Loops && v.Elapsed >= clip.Seconds;
                    bool unheard = v.Elapsed >= (v.Leaves > 0 ? 0 : clip.Seconds) + Lag;
                    if (v.Over && (v.RungOut || unheard)) v.Clip = null;
                    Place(ref v);
                }
        }

        void Place(ref Voice v)
        {
            float loud = v.Volume * volumes[(int)v.Category];
            if (v.Emitter is not null) v.Place = v.Emitter.Position;
            v.Heard = v.Blend > 0 && Listener.Exists() ? Ears.Hear(v.Place, Listener, loud, v.Blend) : Heard.Everywhere(loud);
        }

        /// <summary>Writes the next stretch, left and right in turn. May be called from another thread.</summary>
        public void Mix(Span<float> stereo)
        {
            stereo.Clear();
            lock (turn) foreach (ref var v in voices.AsSpan()) if (v.Clip is not null && !v.RungOut) v.Mix(stereo, Paused);
            loudness.Apply(stereo);
        }
    }
}

namespace Engine
{
    public sealed partial class World
    {
        Sound.SoundRoom? sounds;

        public Sound.SoundRoom Sound => sounds ??= new(this);

        partial void StepSound() => sounds?.Step();
    }
}
