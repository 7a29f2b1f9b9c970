namespace Engine.Desktop.Rendering;

public enum QualityLevel { Low, Medium, High, Ultra }

/// <summary>What the picture may cost.</summary>
public sealed record Quality(QualityLevel Level, int Samples, int ShadowSize, bool Occlusion, bool Bloom, float Scale, bool Simple, int Lamps, int Clouds)
{
    public static Quality Of(QualityLevel level) => level switch
    {
        QualityLevel.Low => new(level, 1, 1024, false, false, 0.5f, true, 3, 3),
        QualityLevel.Medium => new(level, 1, 2048, false, true, 0.8f, false, 5, 4),
        QualityLevel.High => new(level, 4, 2048, true, true, 1, false, 8, 5),
        _ => new(level, 8, 4096, true, true, 1, false, 8, 5),
    };

    /// <summary>What the shaders need to know.</summary>
    public string Defines =>
        $"#define LAMPS {Lamps}\n#define CLOUDS {Clouds}\n"
        + (Simple ? "#define SIMPLE\n" : "") + (Occlusion ? "#define OCCLUSION\n" : "") + (Bloom ? "#define BLOOM\n" : "");
}

/// <summary>Starts with what the driver promises and steps down while frames take too long.</summary>
public sealed class QualityChooser(bool softwareDriver)
{
    const int Frames = 45;
    const double TooSlow = 1 / 28.0;
    double sum;
    int count;

    public QualityLevel Level { get; private set; } = softwareDriver ? QualityLevel.Low : QualityLevel.High;

    /// <summary>True when the level has changed.</summary>
    public bool Measure(double frameSeconds)
    {
        if (Level == QualityLevel.Low) return false;
        sum += frameSeconds;
        if (++count < Frames) return false;
        bool slow = sum / count > TooSlow;
        (sum, count) = (0, 0);
        if (slow) Level--;
        return slow;
    }
}
