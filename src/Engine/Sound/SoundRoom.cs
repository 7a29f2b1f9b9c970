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
    public sealed partial class SoundRoom(World world)
    {
        readonly float[] volumes = [1, 1];
        SoundHandle music;

        /// <summary>Whose place and direction one hears from.</summary>
        public SceneObject? Listener { get; set; }

        /// <summary>All sounds rest, and go on where they were.</summary>
        public bool Paused { get; set; }

        public void SetVolume(SoundCategory category, float volume) => volumes[(int)category] = Math.Clamp(volume, 0, 1);
        public float Volume(SoundCategory category) => volumes[(int)category];

        /// <summary>
        /// Plays once, or for ever. It follows its emitter; a blend of 0 is equally loud everywhere, 1 is wholly in its place.
        /// </summary>
        public SoundHandle Play(string id, SceneObject? emitter = null, float blend = .7f, float volume = 1, float pitch = 1,
            bool loops = false, SoundCategory category = SoundCategory.SFX)
        {
            if (emitter is null) blend = 0;
            return Begin(id, volume, new Voice { Emitter = emitter, Blend = blend, Pitch = pitch, Loops = loops, Category = category });
        }

        /// <summary>Plays once, at a place where nothing stays that one could follow. What is too far to matter is not played.</summary>
        public SoundHandle PlayAt(string id, Vector3 place, float blend = .7f, float volume = 1, float pitch = 1) =>
            Begin(id, volume, new Voice { Place = place, Blend = blend, Pitch = pitch });

        // ---- by handle ----

        public bool IsPlaying(SoundHandle handle)
        {
            Of(handle, out bool there);
            return there;
        }

        public void Stop(SoundHandle handle) => Stop(handle, Quick);

        public void SetPitch(SoundHandle handle, float pitch)
        {
            ref var v = ref Of(handle, out bool there);
            if (there) v.Pitch = pitch;
        }

        public void SetMuted(SoundHandle handle, bool muted)
        {
            ref var v = ref Of(handle, out bool there);
            if (there) v.Muted = muted;
        }

        public void SetPaused(SoundHandle handle, bool paused)
        {
            ref var v = ref Of(handle, out bool there);
            if (there) v.Paused = paused;
        }

        // ---- by id: that sound of that emitter, or of all when none is named ----

        public bool IsPlaying(string id, SceneObject? emitter = null)
        {
            foreach (ref readonly var v in voices.AsSpan()) if (v.Is(id, emitter)) return true;
            return false;
        }

        public void Stop(string id, SceneObject? emitter = null)
        {
            lock (turn) foreach (ref var v in voices.AsSpan()) if (v.Is(id, emitter)) v.Stop(Quick);
        }

        // ---- music ----

        /// <summary>One piece at a time; asking for the one that is playing changes nothing unless told so.</summary>
        public void PlayMusic(string id, bool anew = false, float volume = 1)
        {
            if (!anew && IsPlaying(id)) return;
            StopMusic();
            music = Play(id, volume: volume, loops: true, category: SoundCategory.Music);
        }

        public void StopMusic() => Stop(music, MusicFade);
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
