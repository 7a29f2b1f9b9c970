using System.Numerics;
using Engine;
using Engine.Drawing;

namespace Game.Weapons.Thrown;

/// <summary>Fire, light, waves and smoke. All of it is only seen; nothing here draws from the match's chance.</summary>
static class BlastLook
{
    static readonly Vector3 fire = new(4.2f, 1.9f, .55f), white = new(5, 5.2f, 5.6f), wave = new(.5f, 1.9f, 3.4f);

    public static void Fire(World world, Vector3 at, float radius)
    {
        var effects = world.Drawing.Effects;
        effects.Flash(at + Vector3.UnitY, fire * 3, radius * 2.6f, .35f);
        effects.Mark(at, Vector3.UnitY, 2.6f, new(.03f, .028f, .025f, .8f));
        effects.Emit(new(at + Vector3.UnitY * .8f, default, .12f, 3, radius * .8f, new(white, 1), Spark.Glow));
        effects.Emit(new(at + Vector3.UnitY * .3f, default, .35f, 1.5f, radius * 1.7f, new(fire * .5f, .8f), Spark.Ring));
        for (int i = 0; i < 16; i++)
        {
            var way = About(i);
            effects.Emit(new(at + way * .8f, way * (6 + i % 4 * 2), .32f + i % 3 * .09f, 1.5f, 3.2f, new(fire * (1 - i % 4 * .17f), 1), Spark.Glow, -5));
            effects.Emit(new(at + way * 1.2f, way * (4 + i % 5), 1.6f + i % 4 * .35f, 1.2f, 4.6f, new(.16f, .14f, .13f, .55f), Spark.Smoke, -1.6f));
        }
        for (int i = 0; i < 26; i++) effects.Emit(new(at, About(i * 3 + 1) * (13 + i % 6 * 3), .55f + i % 5 * .1f, .11f, .03f, new(fire * 1.6f, 1), Spark.Streak, 22));
    }

    public static void Wave(World world, Vector3 at, float radius)
    {
        var effects = world.Drawing.Effects;
        effects.Flash(at + Vector3.UnitY, wave * 3, radius * 2.4f, .5f);
        effects.Emit(new(at + Vector3.UnitY * .6f, default, .25f, 1, radius * .6f, new(wave * 1.6f, 1), Spark.Glow));
        for (int i = 0; i < 4; i++) effects.Emit(new(at + Vector3.UnitY * (.3f + i * .5f), default, .35f + i * .16f, .6f, radius * 2, new(wave * (1 - i * .18f), .9f), Spark.Ring));
        for (int i = 0; i < 24; i++) effects.Emit(new(at, About(i * 2) * (16 + i % 5 * 2), .45f, .13f, .03f, new(wave * 1.4f, 1), Spark.Streak, 6));
    }

    public static void Light(World world, Vector3 at)
    {
        var effects = world.Drawing.Effects;
        effects.Flash(at + Vector3.UnitY, white * 6, 34, .5f);
        effects.Emit(new(at + Vector3.UnitY * .6f, default, .3f, 3, 9, new(white * 2, 1), Spark.Glow));
        effects.Emit(new(at + Vector3.UnitY * .6f, default, .16f, 5, 11, new(white, 1), Spark.Star));
        for (int i = 0; i < 10; i++) effects.Emit(new(at, About(i) * 4, 1.1f, .6f, 2.6f, new(.75f, .75f, .78f, .4f), Spark.Smoke, -1));
    }

    /// <summary>One of the many that make a cloud.</summary>
    public static void Puff(World world, Vector3 middle, float radius)
    {
        int i = (int)(world.FrameNumber * 7 % 997);
        var way = About(i) with { Y = MathF.Abs(About(i).Y) * .55f };
        float grey = .62f + i % 5 * .045f;
        world.Drawing.Effects.Emit(new(middle + way * radius * (.25f + i % 7 * .1f), way * 1.1f, 2.8f, 2.4f, 6.4f, new(grey, grey, grey * 1.02f, .62f), Spark.Smoke, -.12f));
    }

    public static void Trail(World world, Vector3 at) => world.Drawing.Effects.Emit(new(at, default, .35f, .12f, .4f, new(.8f, .8f, .82f, .3f), Spark.Smoke));

    /// <summary>Evenly about a point, more up than down.</summary>
    static Vector3 About(int i)
    {
        float turn = i * 2.399963f, up = (i * .618034f % 1) * 1.25f - .25f, flat = MathF.Sqrt(Math.Max(0, 1 - up * up));
        return new(MathF.Cos(turn) * flat, up, MathF.Sin(turn) * flat);
    }
}
