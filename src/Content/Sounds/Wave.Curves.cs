namespace Content.Sounds;

/// <summary>Curves of volume and pitch.</summary>
sealed partial class Wave
{
    /// <summary>A curve that starts at full level and falls to a third within these seconds.</summary>
    public static Curve Decay(float volume, float seconds, float from = 0) =>
        t => t < from ? 0 : volume * Math.Min(1, (t - from) * 1500) * MathF.Exp((from - t) / seconds);

    /// <summary>A curve that rises and falls once within a period.</summary>
    public static Curve Swell(float volume, float from, float to) =>
        t => t < from || t > to ? 0 : volume * MathF.Sin((t - from) / (to - from) * MathF.PI);

    public static Curve Steady(float volume) => _ => volume;

    public static Curve Glide(float from, float to, float seconds) => t => to + (from - to) * MathF.Exp(-t / seconds);
}
