using System.Numerics;
using Engine;
using Engine.Drawing;

namespace Game.Guns;

/// <summary>The light, smoke and splinters of a shot. All of it is only seen and heard; nothing here changes a match.</summary>
public static class ShotEffects
{
    static readonly Vector3 fire = new(3.4f, 1.9f, .7f), hot = new(5, 3.2f, 1.4f);

    public static void Tracer(World world, Vector3 from, Vector3 to) => world.Drawing.Effects.Tracer(from, to, hot * 1.4f);

    /// <summary>The flash of a moment, sparks and a little smoke.</summary>
    public static void Muzzle(World world, Vector3 at, Vector3 ahead, float size = 1)
    {
        var effects = world.Drawing.Effects;
        effects.Flash(at + ahead * .5f, fire * 1.6f, 9 * size, .06f);
        effects.Emit(new(at + ahead * .16f, ahead * 3, .05f, .62f * size, .9f * size, new(hot * 1.5f, 1), Spark.Star));
        effects.Emit(new(at + ahead * .4f, ahead * 6, .045f, .34f * size, .2f * size, new(hot, 1), Spark.Glow));
        effects.Emit(new(at + ahead * .3f, ahead * 2.4f + new Vector3(0, .7f, 0), .5f, .22f * size, 1.1f * size, new(.5f, .48f, .46f, .22f), Spark.Smoke, -.6f));
    }

    public static void Impact(World world, Vector3 at, Vector3 normal, bool full)
    {
        var effects = world.Drawing.Effects;
        world.Sound.PlayAt("impact/stone", at, blend: 1);
        effects.Mark(at + normal * .012f, normal, .13f, new(.05f, .045f, .04f, .85f));
        effects.Emit(new(at + normal * .1f, normal * 1.6f, .55f, .25f, 1.3f, new(.72f, .62f, .5f, .4f), Spark.Smoke, -.4f));
        if (!full) return;
        effects.Emit(new(at + normal * .05f, default, .05f, .5f, .3f, new(hot, 1), Spark.Glow));
        for (int i = 0; i < 6; i++)
            effects.Emit(new(at, Scatter(normal, i, 6), .28f, .045f, .02f, new(hot * .9f, 1), Spark.Streak, 14));
    }

    public static void Blood(World world, Vector3 at, Vector3 way)
    {
        var effects = world.Drawing.Effects;
        effects.Emit(new(at - way * .1f, way * .8f, .3f, .3f, 1, new(.55f, .03f, .02f, .65f), Spark.Smoke));
        for (int i = 0; i < 7; i++)
            effects.Emit(new(at, Scatter(-way, i + 3, 4.4f), .45f, .09f, .05f, new(.5f, .015f, .01f, 1), Spark.Streak, 16));
    }

    /// <summary>Spread about a direction, always the same, so that looks draw nothing from the match's chance.</summary>
    static Vector3 Scatter(Vector3 about, int i, float speed)
    {
        float turn = i * 2.4f + about.X * 9, away = .45f + i % 3 * .3f;
        return (about + new Vector3(MathF.Cos(turn), MathF.Sin(turn * 1.7f) * .6f + .5f, MathF.Sin(turn)) * away) * speed;
    }
}
