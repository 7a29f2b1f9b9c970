using System.Numerics;
using Engine.Drawing;

namespace Content.Arenas;

/// <summary>Lighting and atmosphere for an arena of a given size. Shadows also cover some space around it.</summary>
static class Atmospheres
{
    static readonly Vector2 around = new(4, 4);

    public static Atmosphere Day(Vector2 half) => new() { HalfGround = half + around, FogDensity = .0062f, FogStart = 28 };

    /// <summary>A high, white sun over dusty mountains.</summary>
    public static Atmosphere Noon(Vector2 half) => new()
    {
        HalfGround = half + around, SunDirection = Vector3.Normalize(new(.42f, .78f, .46f)), SunColour = new(2.9f, 2.34f, 1.62f),
        FogDensity = .0062f,
        Exposure = .66f,
    };

    /// <summary>A low, pale sun over snow.</summary>
    public static Atmosphere Frost(Vector2 half, IReadOnlyList<Lamp> lamps) => new()
    {
        HalfGround = half + around, Lamps = lamps, SunDirection = Vector3.Normalize(new(-.5f, .56f, .6f)),
        SunColour = new(2.2f, 1.86f, 1.56f),
        SkyColour = new(.34f, .48f, .76f), GroundColour = new(.36f, .42f, .56f), FogDensity = .0058f, Exposure = .62f, Daylight = .9f,
        Snow = 1,
    };

    /// <summary>A low red sun, with the lamps on.</summary>
    public static Atmosphere Evening(Vector2 half, IReadOnlyList<Lamp> lamps) => new()
    {
        HalfGround = half + around, Lamps = lamps, Daylight = .62f, Exposure = .74f,
        SunDirection = Vector3.Normalize(new(-.62f, .46f, .5f)),
        SunColour = new(3.1f, 1.62f, .74f), SkyColour = new(.34f, .36f, .62f), GroundColour = new(.32f, .22f, .22f),
    };

    public static Atmosphere Night(Vector2 half, IReadOnlyList<Lamp> lamps) => new()
    {
        HalfGround = half + around, Lamps = lamps, Daylight = 0, Exposure = .86f,
        SunColour = new(.42f, .52f, .95f), SkyColour = new(.18f, .21f, .45f), GroundColour = new(.24f, .17f, .25f),
    };
}
