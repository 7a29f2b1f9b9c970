using System.Text;

namespace Engine.Sound;

/// <summary>Records sound to a WAV file.</summary>
public sealed class WavFile : IDisposable
{
    readonly BinaryWriter file;
    readonly float[] buffer = new float[SoundClip.SampleRate / 2];
    double samplesDue;

    public WavFile(string path)
    {
        file = new BinaryWriter(File.Create(path));
        WriteHeader(0);
    }

    /// <summary>Appends the sound of one frame. Call it once per frame.</summary>
    public void Record(World world)
    {
        samplesDue += world.RealFrameTime * SoundClip.SampleRate;
        int frames = (int)samplesDue;
        samplesDue -= frames;
        var next = buffer.AsSpan(0, frames * 2);
        world.Sound.Mix(next);
        foreach (float sample in next) file.Write((short)(sample * short.MaxValue));
    }

    public static void Write(string path, Samples samples)
    {
        using var sound = new WavFile(path);
        for (int i = 0; i < samples.Frames; i++) for (int c = 0; c < 2; c++)
            sound.file.Write(samples.Data[i * samples.Channels + c * (samples.Channels - 1)]);
    }

    /// <summary>Writes the header: 16-bit stereo.</summary>
    void WriteHeader(int bytes)
    {
        file.Seek(0, SeekOrigin.Begin);
        file.Write(Encoding.ASCII.GetBytes("RIFF"));
        file.Write(bytes + 36);
        file.Write(Encoding.ASCII.GetBytes("WAVEfmt "));
        file.Write(16);
        file.Write((short)1);
        file.Write((short)2);
        file.Write(SoundClip.SampleRate);
        file.Write(SoundClip.SampleRate * 4);
        file.Write((short)4);
        file.Write((short)16);
        file.Write(Encoding.ASCII.GetBytes("data"));
        file.Write(bytes);
    }

    public void Dispose()
    {
        WriteHeader((int)file.BaseStream.Length - 44);
        file.Dispose();
    }
}
