using System.Numerics;
using Engine.Drawing;

namespace Content.Arenas;

/// <summary>Lighting and atmosphere for an arena of a given size. Shadows also cover some space around it.</summary>
static class Airs
{
    static readonly Vector2 around = new(4, 4);

    public static Atmosphere Day(Vector2 half) => new() { HalfGround = half + around, Haze = .0062f, HazeStart = 28 };

    /// <summary>A high, white sun over dusty mountains.</summary>
    public static Atmosphere Noon(Vector2 half) => new()
    {
        HalfGround = half + around, SunDirection = Vector3.Normalize(new(.42f, .78f, .46f)), Sun = new(2.9f, 2.34f, 1.62f), Haze = .0062f,
        Exposure = .66f,
    };

    /// <summary>A low, pale sun over snow.</summary>
    public static Atmosphere Frost(Vector2 half, IReadOnlyList<Lamp> lamps) => new()
    {
        HalfGround = half + around, Lamps = lamps, SunDirection = Vector3.Normalize(new(-.5f, .56f, .6f)), Sun = new(2.2f, 1.86f, 1.56f),
        FromAbove = new(.34f, .48f, .76f), FromBelow = new(.36f, .42f, .56f), Haze = .0058f, Exposure = .62f, Day = .9f,
    };

    /// <summary>A low red sun, with the lamps on.</summary>
    public static Atmosphere Evening(Vector2 half, IReadOnlyList<Lamp> lamps) => new()
    {
        HalfGround = half + around, Lamps = lamps, Day = .62f, Exposure = .74f, SunDirection = Vector3.Normalize(new(-.62f, .46f, .5f)),
        Sun = new(3.1f, 1.62f, .74f), FromAbove = new(.34f, .36f, .62f), FromBelow = new(.32f, .22f, .22f),
    };

    public static Atmosphere Night(Vector2 half, IReadOnlyList<Lamp> lamps) => new()
    {
        HalfGround = half + around, Lamps = lamps, Day = 0, Exposure = .86f,
        Sun = new(.42f, .52f, .95f), FromAbove = new(.13f, .15f, .34f), FromBelow = new(.13f, .08f, .12f),
    };
}
