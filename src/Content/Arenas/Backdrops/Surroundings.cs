using System.Numerics;
using Engine;
using Engine.Drawing;

namespace Content.Arenas.Backdrops;

/// <summary>A place outside an arena: its number within its ring, and the rotation that makes its front face the arena.</summary>
readonly record struct Site(int Number, int Ring, Vector3 Foot, float Yaw);

/// <summary>Shared parts of all backdrops: land to the horizon, and rings of places around the arena. Players can't get there.</summary>
static class Surroundings
{
    const float Below = 1.7f;                                     // the land is slightly lower than the arena

    public static void Land(this ArenaBuilder a, uint colour) =>
        a.Mesh.Of(Surface.Plaster, .05f).Box(new(0, -Below - .9f, 0), new(900, 2, 900), colour, .02f, jitter: 0);

    /// <summary>Places in rings around the arena. The first ring has this distance to its edge, the others follow further out.</summary>
    public static IEnumerable<Site> Around(this ArenaBuilder a, Vector2 half, int rings, int count, float away, float step)
    {
        for (int ring = 0; ring < rings; ring++)
            for (int i = 0; i < count; i++)
            {
                float angle = (i + ring * .45f + a.Chance() * .4f) / count * MathF.Tau;
                float x = MathF.Cos(angle), z = MathF.Sin(angle), edge = 1 / MathF.Max(MathF.Abs(x) / half.X, MathF.Abs(z) / half.Y);
                float distance = edge + away + (ring + a.Chance() * .5f) * step;
                yield return new Site(i, ring, new(x * distance, -Below, z * distance),
                    MathF.Round(-angle / Rotations.Degree / 90) * 90 - 90);
            }
    }

    /// <summary>Positions and heights of hills or mountains on the horizon.</summary>
    public static IEnumerable<(int Number, Vector3 Middle, float Height)> Horizon(this ArenaBuilder a, int count, float away,
        float minHeight, float maxHeight)
    {
        for (int i = 0; i < count; i++)
        {
            float angle = (i + a.Chance() * .5f) / count * MathF.Tau, distance = away * a.Between(1, 1.2f);
            yield return (i, new(MathF.Cos(angle) * distance, -12, MathF.Sin(angle) * distance), a.Between(minHeight, maxHeight));
        }
    }
}
