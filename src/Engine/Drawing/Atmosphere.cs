using System.Numerics;

namespace Engine.Drawing;

/// <summary>Lighting, sky, fog and exposure of a scene. Light values are linear. Defaults to a sunny day.</summary>
public sealed class Atmosphere
{
    /// <summary>Direction towards the sun. Low and from the side, never from behind a camera.</summary>
    public Vector3 SunDirection { get; init; } = Vector3.Normalize(new(-0.34f, 0.70f, 0.60f));
    public Vector3 SunColour { get; init; } = new(2.75f, 2.08f, 1.34f);
    public Vector3 SkyColour { get; init; } = new(0.34f, 0.50f, 0.80f);
    public Vector3 GroundColour { get; init; } = new(0.30f, 0.25f, 0.26f);
    public float Exposure { get; init; } = 0.62f;

    /// <summary>1 by day, 0 at night. Affects sky and fog.</summary>
    public float Daylight { get; init; } = 1;

    /// <summary>Fog density per unit of distance.</summary>
    public float FogDensity { get; init; } = 0.0048f;
    public float FogStart { get; init; } = 34;

    /// <summary>Amount of floating dust in the light, 0 to 1.</summary>
    public float Dust { get; init; } = .7f;

    /// <summary>Amount of falling snow, 0 to 1.</summary>
    public float Snow { get; init; }

    /// <summary>Half the size in x and z of the ground area that receives shadows, centred on the origin.</summary>
    public Vector2 HalfGround { get; init; } = new(60, 60);

    /// <summary>Lamps that are always on. Only the nearest ones are drawn.</summary>
    public IReadOnlyList<Lamp> Lamps { get; init; } = [];
}

/// <summary>A point light: position, range and linear colour.</summary>
public record struct Lamp(Vector3 Position, float Range, Vector3 Colour);
