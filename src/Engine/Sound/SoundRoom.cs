using System.Numerics;

namespace Engine.Sound
{
    public enum SoundCategory : byte { SFX, Music }

    /// <summary>A sound under way; harmless when it has ended.</summary>
    public readonly record struct SoundHandle(int Voice, uint Number);

    /// <summary>
    /// Plays effects and music by id. An unknown id is silence. What is playing follows the game's clock, so it is the same
    /// without a device; a device takes the mixed sound by <see cref="Mix"/>.
    /// </summary>
    public sealed class SoundRoom(World world)
    {
        const float Near = 8, Far = 130;                          // full volume within, silence beyond

        struct Voice
        {
            public SoundClip? Clip;
            public string Id;
            public uint Number;
            public SceneObject? Emitter;
            public SoundCategory Category;
            public float Blend, Volume, Pitch, Elapsed, Left, Right;
            public double Cursor;
            public bool Loops, Paused, Muted;
        }

        readonly Voice[] voices = new Voice[48];
        readonly float[] volumes = [1, 1];
        uint numbers;
        string music = "";

        /// <summary>Whose place one hears from; its right is the right ear.</summary>
        public SceneObject? Listener { get; set; }

        public bool Paused { get; set; }

        public void SetVolume(SoundCategory category, float volume) => volumes[(int)category] = Math.Clamp(volume, 0, 1);
        public float Volume(SoundCategory category) => volumes[(int)category];

        /// <summary>Plays once, or for ever. It follows its emitter; a blend of 0 is equally loud everywhere, 1 is wholly in its place.</summary>
        public SoundHandle Play(string id, SceneObject? emitter = null, float blend = .7f, float volume = 1, float pitch = 1, bool loops = false,
            SoundCategory category = SoundCategory.SFX)
        {
            if (id.Length == 0 || Resources.Load<SoundClip>(id) is not { } clip) return default;
            int at = FreeVoice();
            ref var v = ref voices[at];
            v = new Voice
            {
                Clip = clip, Id = id, Number = ++numbers, Emitter = emitter, Category = category, Blend = emitter is null ? 0 : blend,
                Volume = volume, Pitch = pitch, Loops = loops,
            };
            (v.Left, v.Right) = Ears(v);
            return new(at, v.Number);
        }

        /// <summary>A free one, or the one that has played longest.</summary>
        int FreeVoice()
        {
            int oldest = 0;
            for (int i = 0; i < voices.Length; i++)
            {
                if (voices[i].Clip is null) return i;
                if (!voices[i].Loops && (voices[oldest].Loops || voices[i].Number < voices[oldest].Number)) oldest = i;
            }
            return oldest;
        }

        ref Voice Of(SoundHandle handle, out bool there)
        {
            ref var v = ref voices[handle.Voice];
            there = handle.Number != 0 && v.Number == handle.Number && v.Clip is not null;
            return ref v;
        }

        public bool IsPlaying(SoundHandle handle) { Of(handle, out bool there); return there; }
        public void Stop(SoundHandle handle) { ref var v = ref Of(handle, out bool there); if (there) v = default; }
        public void SetPitch(SoundHandle handle, float pitch) { ref var v = ref Of(handle, out bool there); if (there) v.Pitch = pitch; }
        public void SetMuted(SoundHandle handle, bool muted) { ref var v = ref Of(handle, out bool there); if (there) v.Muted = muted; }
        public void SetPaused(SoundHandle handle, bool paused) { ref var v = ref Of(handle, out bool there); if (there) v.Paused = paused; }

        public bool IsPlaying(string id, SceneObject? emitter = null)
        {
            foreach (ref readonly var v in voices.AsSpan()) if (v.Clip is not null && v.Id == id && (emitter is null || v.Emitter == emitter)) return true;
            return false;
        }

        /// <summary>Stops that sound of that emitter, or of all when none is named.</summary>
        public void Stop(string id, SceneObject? emitter = null)
        {
            foreach (ref var v in voices.AsSpan()) if (v.Clip is not null && v.Id == id && (emitter is null || v.Emitter == emitter)) v = default;
        }

        /// <summary>One piece at a time; asking for the one that is playing changes nothing unless told so.</summary>
        public void PlayMusic(string id, bool anew = false)
        {
            if (id == music && !anew && IsPlaying(id)) return;
            if (music != "") Stop(music);
            music = id;
            Play(id, loops: true, category: SoundCategory.Music);
        }

        public void StopMusic() { if (music != "") Stop(music); music = ""; }

        internal void Step()
        {
            if (Paused) return;
            float time = world.RealFrameTime;
            foreach (ref var v in voices.AsSpan())
            {
                if (v.Clip is not { } clip || v.Paused) continue;
                v.Elapsed += time * v.Pitch;
                bool gone = v.Emitter is not null && !v.Emitter.Exists();
                if (!v.Loops && v.Elapsed >= clip.Seconds || v.Loops && (gone || v.Emitter is { ActiveInHierarchy: false })) v = default;
                else if (gone) v.Emitter = null;
            }
        }

        // ---- mixing ----

        (float Left, float Right) Ears(in Voice v)
        {
            float loud = v.Muted ? 0 : v.Volume * volumes[(int)v.Category];
            if (v.Blend <= 0 || !v.Emitter.Exists() || !Listener.Exists()) return (loud, loud);
            var way = v.Emitter.Position - Listener.Position;
            float distance = way.Length(), near = Math.Clamp(1 - (distance - Near) / (Far - Near), 0, 1);
            float there = near * near * near;
            float side = distance > .5f ? Vector3.Dot(way / distance, Listener.Right) * .7f * Math.Min(1, distance / 6) : 0;
            float level = loud * (1 - v.Blend + v.Blend * there) * there;
            return (level * MathF.Sqrt((1 - side) / 1), level * MathF.Sqrt((1 + side) / 1));
        }

        /// <summary>Writes the next stretch, left and right in turn. Levels glide from the last stretch's, so nothing clicks.</summary>
        public void Mix(Span<float> stereo)
        {
            stereo.Clear();
            if (Paused) return;
            int frames = stereo.Length / 2;
            foreach (ref var v in voices.AsSpan())
            {
                if (v.Clip is not { } clip || v.Paused) continue;
                var (left, right) = Ears(v);
                float stepLeft = (left - v.Left) / frames, stepRight = (right - v.Right) / frames;
                float[] samples = clip.Samples;
                for (int i = 0; i < frames; i++)
                {
                    int at = (int)v.Cursor;
                    if (at + 1 >= samples.Length)
                    {
                        if (!v.Loops) break;
                        v.Cursor -= samples.Length - 1;
                        at = Math.Max(0, (int)v.Cursor);
                    }
                    float part = (float)(v.Cursor - at), sample = samples[at] + (samples[at + 1] - samples[at]) * part;
                    v.Left += stepLeft;
                    v.Right += stepRight;
                    stereo[i * 2] += sample * v.Left;
                    stereo[i * 2 + 1] += sample * v.Right;
                    v.Cursor += v.Pitch;
                }
                (v.Left, v.Right) = (left, right);
            }
            foreach (ref float sample in stereo) sample = Soft(sample * .8f);
        }

        /// <summary>Bends loud peaks instead of cutting them.</summary>
        static float Soft(float x) => MathF.Abs(x) < .6f ? x : MathF.Sign(x) * (.6f + .4f * MathF.Tanh((MathF.Abs(x) - .6f) / .4f));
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
