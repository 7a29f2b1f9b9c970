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
    const float Placed = 2.5f, Aside = 1.3f, MostAside = .95f, Behind = .45f;

    /// <param name="blend">0 plays at equal volume everywhere, 1 is fully positional, more fades faster.</param>
    public static StereoGain Attenuate(Vector3 source, SceneObject listener, float volume, float blend)
    {
        var delta = source - listener.Position;
        float distance = delta.Length();
        float attenuation = distance <= Near ? 1 : Near / distance * Math.Clamp((Far - distance) / (Far - FadesFrom), 0, 1);
        if (attenuation <= 0) return default;
        volume *= MathF.Pow(attenuation, blend);
        // Panning starts a few steps away from the source. Sounds from behind or far away are duller.
        float panning = blend * Math.Clamp(distance / Placed, 0, 1) / Math.Max(distance, .001f);
        float aside = Math.Clamp(Vector3.Dot(delta, listener.Right) * panning * Aside, -MostAside, MostAside);
        float ahead = Vector3.Dot(delta, listener.Forward) * panning;
        float clear = (ahead < 0 ? 1 + ahead * Behind : 1) * MathF.Pow(attenuation, .55f * blend);
        return new(volume * MathF.Sqrt(1 - aside), volume * MathF.Sqrt(1 + aside), clear);
    }
}
