namespace Engine.Desktop.Rendering;

public enum QualityLevel { Low, Medium, High, Ultra }

/// <summary>Rendering settings of a quality level.</summary>
public sealed record Quality(QualityLevel Level)
{
    /// <summary>Uses the simpler shaders for machines without a graphics card.</summary>
    public bool SimpleShaders { get; private init; }

    /// <summary>Resolution of the scene relative to the window.</summary>
    public float Scale { get; private init; } = 1;

    /// <summary>Multisampling: samples per pixel.</summary>
    public int Samples { get; private init; } = 1;
    public int ShadowSize { get; private init; } = 2048;
    public bool AmbientOcclusion { get; private init; }
    public int MaxLamps { get; private init; } = 8;

    /// <summary>Number of noise layers in the clouds.</summary>
    public int CloudLayers { get; private init; } = 5;

    /// <summary>Size in pixels below which meshes use their low level of detail.</summary>
    public float MinDetailPixels { get; private init; } = 1;

    public static Quality Of(QualityLevel level) => level switch
    {
        QualityLevel.Low =>
            new(level) { SimpleShaders = true, Scale = .7f, ShadowSize = 1024, MaxLamps = 4, CloudLayers = 3, MinDetailPixels = 3 },
        QualityLevel.Medium => new(level) { Scale = .85f, Samples = 2, MaxLamps = 6, CloudLayers = 4 },
        QualityLevel.High => new(level) { Samples = 4, AmbientOcclusion = true },
        _ => new(level) { Samples = 8, AmbientOcclusion = true, ShadowSize = 4096, MinDetailPixels = .5f },
    };

    /// <summary>Preprocessor definitions for all shaders.</summary>
    public string Defines =>
        $"#define CLOUDS {CloudLayers}\n#define HIGHEST {GroundHeights.Highest:f1}\n#define CLOSE_UPS {SurfacePatterns.Surfaces}.\n"
        + (SimpleShaders ? "#define SIMPLE_SHADERS\n" : "") + (AmbientOcclusion ? "#define OCCLUSION\n" : "");
}
