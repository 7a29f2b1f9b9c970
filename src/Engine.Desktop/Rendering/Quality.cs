namespace Engine.Desktop.Rendering;

public enum QualityLevel { Low, Medium, High, Ultra }

/// <summary>What the picture may cost.</summary>
public sealed record Quality(QualityLevel Level)
{
    /// <summary>For machines that draw without a graphics card: straight to the screen's colours, smoothed, then enlarged.</summary>
    public bool Quick { get; private init; }

    /// <summary>Size of the scene's picture against the window's.</summary>
    public float Scale { get; private init; } = 1;

    /// <summary>Samples a pixel.</summary>
    public int Samples { get; private init; } = 1;
    public int ShadowSize { get; private init; } = 2048;
    public bool Occlusion { get; private init; }
    public int Lamps { get; private init; } = 8;

    /// <summary>Layers of noise in the clouds.</summary>
    public int Clouds { get; private init; } = 5;

    /// <summary>Details smaller than so many pixels are left out.</summary>
    public float Coarseness { get; private init; } = 1;

    public static Quality Of(QualityLevel level) => level switch
    {
        QualityLevel.Low => new(level) { Quick = true, Scale = .75f, ShadowSize = 1024, Lamps = 4, Clouds = 3, Coarseness = 3 },
        QualityLevel.Medium => new(level) { Scale = .85f, Samples = 2, Lamps = 6, Clouds = 4 },
        QualityLevel.High => new(level) { Samples = 4, Occlusion = true },
        _ => new(level) { Samples = 8, Occlusion = true, ShadowSize = 4096, Coarseness = .5f },
    };

    /// <summary>What the shaders need to know.</summary>
    public string Defines =>
        $"#define CLOUDS {Clouds}\n#define HIGHEST {GroundHeights.Highest:f1}\n" + (Quick ? "#define QUICK\n" : "")
        + (Occlusion ? "#define OCCLUSION\n" : "");
}
