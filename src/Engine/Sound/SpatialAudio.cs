using System.Numerics;

namespace Engine.Sound;

/// <summary>How a sound arrives at the listener: volume per ear, and brightness from 0 to 1.</summary>
readonly record struct StereoGain(float Left, float Right, float Brightness)
{
    /// <summary>A sound without a position.</summary>
    public static StereoGain Uniform(float volume) => new(volume, volume, 1);
}

/// <summary>Sound attenuation, panning and filtering by distance and direction.</summary>
static class SpatialAudio
{
    const float Near = 6, FadesFrom = 110, Far = 170;             // full volume within Near, silence beyond Far
    const float Placed = 2.5f, Aside = .91f, Distant = .385f;
    const float Duller = .45f, Louder = .25f;                     // from behind

    /// <param name="blend">How fast the sound fades with distance. The direction sounds the same for all.</param>
    public static StereoGain Attenuate(Vector3 source, SceneObject listener, float volume, float blend)
    {
        var delta = source - listener.Position;
        float distance = delta.Length();
        float attenuation = distance <= Near ? 1 : Near / distance * Math.Clamp((Far - distance) / (Far - FadesFrom), 0, 1);
        if (attenuation <= 0) return default;
        // Panning starts a few steps away from the source.
        float panning = Math.Clamp(distance / Placed, 0, 1) / Math.Max(distance, .001f);
        float aside = Vector3.Dot(delta, listener.Right) * panning * Aside;
        // Sounds from behind are duller, but about as loud as those from ahead, so that players notice who comes from there.
        float behind = Math.Max(0, -Vector3.Dot(delta, listener.Forward) * panning);
        volume *= MathF.Pow(attenuation, blend) * (1 + Louder * behind);
        float clear = (1 - Duller * behind) * MathF.Pow(attenuation, Distant);
        return new(volume * MathF.Sqrt(1 - aside), volume * MathF.Sqrt(1 + aside), clear);
    }
}
