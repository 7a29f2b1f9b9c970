using Engine.Sound;
using SDL;
using static SDL.SDL3;

namespace Engine.Desktop.Sound;

/// <summary>Sends a world's mixed sound to the loudspeakers. Without any, the game runs on in silence.</summary>
public sealed unsafe class SoundDevice : IDisposable
{
    const int Ahead = SoundClip.Rate / 14;                        // about 70 ms: a slow frame must not tear the sound

    readonly SDL_AudioStream* stream;
    readonly float[] stretch = new float[Ahead * 2];

    public SoundDevice()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return;
        var format = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 2, freq = SoundClip.Rate };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, null, 0);
        if (stream is not null) SDL_ResumeAudioStreamDevice(stream);
    }

    public bool Works => stream is not null;

    /// <summary>Once a frame: fills up what has been played.</summary>
    public void Feed(World world)
    {
        if (stream is null) return;
        using var visit = world.Enter();
        int frames = Ahead - SDL_GetAudioStreamQueued(stream) / (2 * sizeof(float));
        if (frames <= 0) return;
        var next = stretch.AsSpan(0, frames * 2);
        world.Sound.Mix(next);
        fixed (float* p = next) SDL_PutAudioStreamData(stream, (nint)p, next.Length * sizeof(float));
    }

    public void Dispose() { if (stream is not null) SDL_DestroyAudioStream(stream); }
}
