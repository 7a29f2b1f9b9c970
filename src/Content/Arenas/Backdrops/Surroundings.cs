using System.Numerics;
using Engine;
using Engine.Drawing;

namespace Content.Arenas.Backdrops;

/// <summary>A place outside an arena: which it is in its ring, and the turn by which its front shows the arena.</summary>
readonly record struct Site(int Number, int Ring, Vector3 Foot, float Yaw);

/// <summary>What all backdrops share: land as far as one sees, places around the arena, and the horizon. Nobody gets there.</summary>
static class Surroundings
{
    const float Below = 1.7f;                                      // the land lies a little lower than the arena

    public static void Land(this ArenaBuilder a, uint colour) =>
        a.Mesh.Of(Surface.Plaster, .05f).Box(new(0, -Below - .9f, 0), new(900, 2, 900), colour, .02f, jitter: 0);

    /// <summary>Places in rings, the first so far beyond the arena's edge, each ring further out than the one before.</summary>
    public static IEnumerable<Site> Around(this ArenaBuilder a, Vector2 half, int rings, int count, float away, float step)
    {
        for (int ring = 0; ring < rings; ring++)
            for (int i = 0; i < count; i++)
            {
                float turn = (i + ring * .45f + a.Chance() * .4f) / count * MathF.Tau;
                float x = MathF.Cos(turn), z = MathF.Sin(turn), edge = 1 / MathF.Max(MathF.Abs(x) / half.X, MathF.Abs(z) / half.Y);
                float distance = edge + away + (ring + a.Chance() * .5f) * step;
                yield return new Site(i, ring, new(x * distance, -Below, z * distance), MathF.Round(-turn / Turn.Degrees / 90) * 90 - 90);
            }
    }

    /// <summary>Hills or mountains behind all else: the middle of each, and its height.</summary>
    public static IEnumerable<(int Number, Vector3 Middle, float Height)> Horizon(this ArenaBuilder a, int count, float away, float least,
        float most)
    {
        for (int i = 0; i < count; i++)
        {
            float turn = (i + a.Chance() * .5f) / count * MathF.Tau, distance = away * a.Between(1, 1.2f);
            yield return (i, new(MathF.Cos(turn) * distance, -12, MathF.Sin(turn) * distance), a.Between(least, most));
        }
    }
}
