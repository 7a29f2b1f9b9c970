using System.Numerics;

namespace Engine.Sound
{
    public enum SoundCategory : byte { SFX, Music }

    /// <summary>Handle of a playing sound. Safe to use after it has ended.</summary>
    public readonly record struct SoundHandle(int Voice, uint Number);

    /// <summary>
    /// Plays sound effects and music by id. Unknown ids are silent. Playback state follows the game clock, so it is the same with
    /// and without an audio device. The device reads the output with <see cref="Mix(Span{float})"/> on its own thread.
    /// </summary>
    public sealed partial class SoundSystem(World world)
    {
        readonly float[] volumes = [1, 1];
        SoundHandle music;

        /// <summary>The object whose position and direction the listener has.</summary>
        public SceneObject? Listener { get; set; }

        /// <summary>Pauses and resumes all sounds.</summary>
        public bool Paused { get; set; }

        /// <summary>Mutes music. Other sounds, such as that of an invitation, are still heard.</summary>
        public bool MusicMuted { get; set; }

        public void SetVolume(SoundCategory category, float volume) => volumes[(int)category] = Math.Clamp(volume, 0, 1);
        public float Volume(SoundCategory category) => volumes[(int)category];

        /// <summary>
        /// Plays a sound once or in a loop. It follows its emitter. A blend of 0 plays at equal volume everywhere; higher values fade
        /// faster with distance. Repeated sounds keep an exact rhythm if they have a delay in seconds, which can be 0. Others start as
        /// early as possible.
        /// </summary>
        public SoundHandle Play(string id, SceneObject? emitter = null, float blend = .7f, float volume = 1, float pitch = 1,
            bool loops = false, SoundCategory category = SoundCategory.SFX, double? delay = null)
        {
            if (emitter is null) blend = 0;
            var voice = new Voice { Emitter = emitter, Blend = blend, Pitch = pitch, Loops = loops, Category = category };
            return Begin(id, volume, voice, delay);
        }

        /// <summary>Plays a sound once at a fixed position. Skipped if it is too far away to be heard.</summary>
        public SoundHandle PlayAt(string id, Vector3 position, float blend = .7f, float volume = 1, float pitch = 1) =>
            Begin(id, volume, new Voice { Position = position, Blend = blend, Pitch = pitch });

        // ---- control by handle ----

        public bool IsPlaying(SoundHandle handle)
        {
            Of(handle, out bool isPlaying);
            return isPlaying;
        }

        public void Stop(SoundHandle handle)
        {
            lock (voiceLock)
            {
                ref var v = ref Of(handle, out bool isPlaying);
                if (isPlaying) v.Stop();
            }
        }

        public void SetPitch(SoundHandle handle, float pitch)
        {
            ref var v = ref Of(handle, out bool isPlaying);
            if (isPlaying) v.Pitch = pitch;
        }

        public void SetMuted(SoundHandle handle, bool muted)
        {
            ref var v = ref Of(handle, out bool isPlaying);
            if (isPlaying) v.Muted = muted;
        }

        // ---- control by id: on one emitter, or on all if none is given ----

        public bool IsPlaying(string id, SceneObject? emitter = null)
        {
            foreach (ref readonly var v in voices.AsSpan()) if (v.Is(id, emitter)) return true;
            return false;
        }

        public void Stop(string id, SceneObject? emitter = null)
        {
            lock (voiceLock) foreach (ref var v in voices.AsSpan()) if (v.Is(id, emitter)) v.Stop();
        }

        // ---- music ----

        /// <summary>Plays a music track and stops the previous one. Does nothing if the track is already playing.</summary>
        public void PlayMusic(string id, float volume = 1)
        {
            if (IsPlaying(id)) return;
            StopMusic();
            music = Play(id, volume: volume, loops: true, category: SoundCategory.Music);
        }

        public void StopMusic() => Stop(music);
    }
}

namespace Engine
{
    public sealed partial class World
    {
        Sound.SoundSystem? sound;

        public Sound.SoundSystem Sound => sound ??= new(this);

        partial void StepSound() => sound?.Step();
    }
}
