using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>A gap in a wall: distance of its middle from the wall's left end, width, and sill height, which is 0 for a door.</summary>
readonly record struct Gap(float At, float Width, float Sill = 0)
{
    public float Left => At - Width / 2;
    public float Right => At + Width / 2;
}

/// <summary>Walls inside an arena, with openings to walk, shoot and jump through.</summary>
static class Walls
{
    const float Thick = 1.2f, Lintel = 4.1f;

    /// <summary>
    /// A ruined wall along x with doors and windows and an uneven top. Low is the share of its height that is left at the right end.
    /// </summary>
    public static void RuinedWall(this ArenaBuilder a, float length, float height, int variant, float low = 1,
        params ReadOnlySpan<Gap> gaps)
    {
        float at = 0;
        foreach (var gap in gaps)
        {
            a.Stretch(at, gap.Left, length, height, low, variant);
            a.Over(gap, length, height, variant);
            at = gap.Right;
        }
        a.Stretch(at, length, length, height, low, variant);
        a.Rubble(new(length / 2 + .6f, 0, 0), 1.1f, variant);
    }

    /// <summary>A wall section between two gaps, in parts of different heights.</summary>
    static void Stretch(this ArenaBuilder a, float from, float to, float length, float height, float low, int variant)
    {
        if (to - from < .2f) return;
        int parts = Math.Max(1, (int)MathF.Round((to - from) / 2.2f));
        float each = (to - from) / parts;
        for (int i = 0; i < parts; i++)
        {
            float along = from + (i + .5f) * each, x = along - length / 2;
            float top = height * (1 - (1 - low) * (along / length) * (along / length)) + ((int)(along * 3) * 7 + variant) % 4 * .3f - .5f;
            var m = a.Mesh.Of(Surface.Masonry);
            a.Block(new(x, top / 2, 0), new(each + .02f, top, Thick), a.Stone.Wall, .06f);
            m.Of(Surface.Plaster, .1f).Box(new(x, .3f, 0), new(each + .04f, .6f, Thick + .3f), a.Stone.Foot, .08f);
            m.Of(Surface.Masonry);
            for (int stone = 0; stone < 2; stone++)
                m.Box(new(x + (stone - .5f) * each * .5f, top + .12f, a.Between(-.15f, .15f)),
                    new(each * .42f, a.Between(.3f, .7f), Thick * .8f), a.Stone.Foot, .08f,
                    yaw: a.Between(-9, 9), roll: a.Between(-5, 5));
            // Above head height loose stones stop bullets and the camera. On a low wall they would only be an obstacle.
            if (top > 3) a.Solid(new(x, top + .16f, 0), new(each, .34f, Thick * .8f));
            if ((i + variant) % 3 == 0) a.Ivy(new(x, 0, Thick / 2 + .05f), each * .8f, top, variant * 9 + i, 3);
        }
    }

    static void Over(this ArenaBuilder a, Gap gap, float length, float height, int variant)
    {
        float x = gap.At - length / 2;
        var m = a.Mesh;
        if (gap.Sill > 0)
        {
            m.Of(Surface.Masonry);
            a.Block(new(x, gap.Sill / 2, 0), new(gap.Width, gap.Sill, Thick), a.Stone.Wall, .06f);
            m.Of(Surface.Plaster, .2f).Box(new(x, gap.Sill + .04f, 0), new(gap.Width + .3f, .2f, Thick + .4f), a.Stone.Trim, .06f);
        }
        if (height < Lintel + 1) return;                          // the lintel is gone
        float half = gap.Width / 2, crown = Math.Min(half, 1), springing = Lintel - crown + .15f, top = height - (variant % 3) * .25f;
        m.Of(Surface.Masonry).Arch(new(x, springing, 0), half, crown, top - springing, Thick, a.Stone.Wall);
        a.Solid(new(x, (Lintel + top) / 2, 0), new(gap.Width, top - Lintel, Thick));
        a.FillArch(new(x, springing, 0), half, crown, Lintel - springing, Thick);
        m.Of(Surface.Plaster, .15f).Box(new(x, Lintel + .5f, 0), new(.5f, .9f, Thick + .24f), a.Stone.Trim, .06f, taper: 1.2f);
        foreach (int side in Sides)
            m.Box(new(x + side * (half + .12f), springing, 0), new(.5f, .3f, Thick + .26f), a.Stone.Trim, .06f);
    }

    /// <summary>
    /// Adds colliders to both sides of an arch, up to a height above its springing. Without them, the camera of players who run through
    /// would be inside the wall.
    /// </summary>
    public static void FillArch(this ArenaBuilder a, Vector3 springing, float half, float crown, float height, float depth)
    {
        const int parts = 3;
        using var _ = a.At(springing);
        float end = MathF.Asin(Math.Min(1, height / crown)), z = depth / 2;
        foreach (int side in Sides)
            for (int i = 0; i < parts; i++)
            {
                Vector2 low = On(i) * new Vector2(side, 1), high = On(i + 1) * new Vector2(side, 1);
                a.Solid(new(low, -z), new(low, z), new(high, -z), new(high, z),
                    new(low.X, height, -z), new(low.X, height, z), new(high.X, height + .1f, -z), new(high.X, height + .1f, z));
            }
        Vector2 On(int i) => new(MathF.Cos(end * i / parts) * half, MathF.Sin(end * i / parts) * crown);
    }

    /// <summary>A chest-high wall along x with a coloured cap and two posts.</summary>
    public static void Cover(this ArenaBuilder a, float length, uint? cap = null)
    {
        var m = a.Mesh;
        m.Of(Surface.Masonry).Box(new(0, 1, 0), new(length, 2, 1), a.Stone.Wall, .1f);
        m.Of(Surface.Plaster, .25f).Box(new(0, 2.08f, 0), new(length + .28f, .28f, 1.32f), cap ?? Palette.Teal, .08f);
        m.Box(new(0, .18f, 0), new(length + .2f, .36f, 1.2f), a.Stone.Foot, .06f);
        foreach (int side in Sides)
            m.Box(new(side * length / 2, 1.24f, 0), new(.84f, 2.48f, 1.44f), a.Stone.Trim, .12f);
        a.Solid(new(0, 1.12f, 0), new(length + .84f, 2.24f, 1.3f));
    }

    /// <summary>A parapet along x: crouching players are hidden, standing ones can shoot over it.</summary>
    public static void Parapet(this ArenaBuilder a, Vector3 middle, float length, float yaw = 0)
    {
        using var _ = a.At(middle, yaw);
        a.Mesh.Of(Surface.Masonry).Box(new(0, .9f, 0), new(length, 1.8f, .6f), a.Stone.Wall, .06f);
        a.Mesh.Of(Surface.Plaster, .25f).Box(new(0, 1.86f, 0), new(length + .2f, .22f, .84f), a.Stone.Trim, .07f);
        a.Solid(new(0, .98f, 0), new(length + .2f, 1.96f, .8f));
    }

    /// <summary>Rubble.</summary>
    public static void Rubble(this ArenaBuilder a, Vector3 middle, float size, int variant)
    {
        var m = a.Mesh.Of(Surface.Masonry);
        for (int i = 0; i < 4; i++)
        {
            float s = size * a.Between(.3f, .6f);
            var at = middle + new Vector3(a.Between(-1, 1) * size, s * .3f, a.Between(-1, 1) * size);
            if (i % 2 == 0) m.Box(at, new(s * 1.4f, s, s * 1.1f), a.Stone.Wall, .08f, yaw: variant * 40 + i * 70, roll: a.Between(-14, 14));
            else m.Blob(at, new(s * .7f, s * .6f, s * .7f), a.Stone.Foot, variant + i * 3, .3f, 0);
        }
    }
}
