using System.Numerics;
using Engine.Drawing;

namespace Content.Arenas.Pieces;

/// <summary>What one stands on above the floor, and the ways up.</summary>
static class Ground
{
    /// <summary>Steps along z up to a height, between two cheeks.</summary>
    public static void Stairs(this ArenaBuilder a, Vector3 foot, float width, float height, float length)
    {
        var m = a.Mesh.Of(Surface.Slabs, .2f);
        int steps = (int)MathF.Ceiling(height / .55f);
        float rise = height / steps, tread = length / steps;
        for (int i = 0; i < steps; i++)
        {
            float top = rise * (i + 1);
            m.Box(foot + new Vector3(0, top / 2, (i + .5f) * tread), new(width, top, tread + .02f), Palette.Paving, .05f, jitter: .02f);
        }
        a.SlopeSolid(foot - new Vector3(0, 0, tread * .5f), width, length + tread * .5f, height);    // feet glide over the steps
        a.Cheeks(foot, width, height, length);
    }

    /// <summary>A paved slope along z between two cheeks.</summary>
    public static void PavedSlope(this ArenaBuilder a, Vector3 foot, float width, float height, float length)
    {
        a.Mesh.Of(Surface.Slabs, .2f);
        a.Slope(foot, width, length, height, Palette.Paving);
        a.Cheeks(foot, width, height, length);
    }

    static void Cheeks(this ArenaBuilder a, Vector3 foot, float width, float height, float length)
    {
        var m = a.Mesh.Of(Surface.Plaster, .2f);
        float pitch = -MathF.Atan2(height, length) / Engine.Turn.Degrees, along = MathF.Sqrt(height * height + length * length);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            float x = side * (width / 2 + .26f);
            m.Box(foot + new Vector3(x, height / 2 + .05f, length / 2), new(.52f, .5f, along + .3f), Palette.Cream, .1f, pitch: pitch);
            a.Solid(foot + new Vector3(x, height / 2 + .05f, length / 2), new(.52f, .5f, along + .3f), 0, pitch);
            m.Box(foot + new Vector3(x, .7f, -.1f), new(.88f, 1.4f, .88f), Palette.Cream, .12f);
            a.Solid(foot + new Vector3(x, .7f, -.1f), new(.88f, 1.4f, .88f));
        }
    }

    /// <summary>A raised floor with a coloured edge; its sides are walls.</summary>
    public static void Terrace(this ArenaBuilder a, Vector3 middle, float width, float depth, float height, uint edge)
    {
        var m = a.Mesh;
        m.Of(Surface.Masonry).Box(middle + new Vector3(0, height / 2 - .1f, 0), new(width, height - .2f, depth), Palette.Plaster, .06f);
        m.Of(Surface.Plaster, .3f).Box(middle + new Vector3(0, height - .16f, 0), new(width + .4f, .32f, depth + .4f), edge, .08f);
        m.Of(Surface.Slabs, .3f).Box(middle + new Vector3(0, height - .1f, 0), new(width - .8f, .22f, depth - .8f), Palette.Paving, .02f);
        m.Of(Surface.Plaster, .2f).Box(middle + new Vector3(0, .2f, 0), new(width + .3f, .4f, depth + .3f), Palette.Stone, .08f);
        a.Solid(middle + new Vector3(0, height / 2, 0), new(width + .3f, height, depth + .3f));
    }

    /// <summary>A low wall on an edge, half as high as a fighter, along x.</summary>
    public static void Parapet(this ArenaBuilder a, Vector3 middle, float length, float yaw = 0)
    {
        using var _ = a.At(middle, yaw);
        a.Mesh.Of(Surface.Masonry).Box(new(0, .7f, 0), new(length, 1.4f, .6f), Palette.Plaster, .06f);
        a.Mesh.Of(Surface.Plaster, .25f).Box(new(0, 1.46f, 0), new(length + .2f, .22f, .84f), Palette.Cream, .07f);
        a.Solid(new(0, .78f, 0), new(length + .2f, 1.56f, .8f));
    }
}
