using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>Floors, stairs, slopes and decks.</summary>
static class Ground
{
    /// <summary>The ground of the arena, extended below the houses around it. Divided into parts for vertex lighting.</summary>
    public static void Floor(this ArenaBuilder a, Vector2 half, uint colour, Surface surface, float gloss)
    {
        const float part = 14, belowHouses = 5;
        a.Mesh.Of(surface, gloss);
        int across = (int)MathF.Ceiling(half.X * 2 / part), deep = (int)MathF.Ceiling(half.Y * 2 / part);
        float width = (half.X + belowHouses) * 2 / across, depth = (half.Y + belowHouses) * 2 / deep;
        for (int x = 0; x < across; x++)
            for (int z = 0; z < deep; z++)
                a.Mesh.Box(new((x + .5f - across / 2f) * width, -.5f, (z + .5f - deep / 2f) * depth), new(width, 1, depth), colour, 0,
                    jitter: 0);
        a.Solid(new(0, -2, 0), new(half.X * 2 + 8, 4, half.Y * 2 + 8));
    }

    /// <summary>Stairs along z up to a height, between two side walls.</summary>
    public static void Stairs(this ArenaBuilder a, Vector3 foot, float width, float height, float length)
    {
        var m = a.Mesh.Of(Surface.Slabs, .2f);
        int steps = (int)MathF.Ceiling(height / .55f);
        float rise = height / steps, tread = length / steps;
        for (int i = 0; i < steps; i++)
        {
            float top = rise * (i + 1) - .01f;                    // the last one would flicker through the edge of the floor above
            m.Box(foot + new Vector3(0, top / 2, (i + .5f) * tread), new(width, top, tread + .02f), a.Stone.Paving, .05f, jitter: .05f);
        }
        a.Wedge(foot - new Vector3(0, 0, tread * .5f), width, length + tread * .5f, height); // the collider is a ramp
        a.Cheeks(foot, width, height, length);
    }

    /// <summary>A paved ramp along z between two side walls.</summary>
    public static void PavedSlope(this ArenaBuilder a, Vector3 foot, float width, float height, float length)
    {
        a.Mesh.Of(Surface.Slabs, .2f);
        a.Ramp(foot, width, length, height, a.Stone.Paving);
        a.Cheeks(foot, width, height, length);
    }

    static void Cheeks(this ArenaBuilder a, Vector3 foot, float width, float height, float length)
    {
        var m = a.Mesh.Of(Surface.Plaster, .2f);
        float pitch = -MathF.Atan2(height, length) / Engine.Rotations.Degree, along = MathF.Sqrt(height * height + length * length);
        foreach (int side in Sides)
        {
            float x = side * (width / 2 + .26f);
            m.Box(foot + new Vector3(x, height / 2 + .05f, length / 2), new(.52f, .5f, along + .3f), a.Stone.Trim, .1f, pitch: pitch);
            a.Solid(foot + new Vector3(x, height / 2 + .05f, length / 2), new(.52f, .5f, along + .3f), 0, pitch);
            m.Box(foot + new Vector3(x, .7f, -.1f), new(.88f, 1.4f, .88f), a.Stone.Trim, .12f);
            a.Solid(foot + new Vector3(x, .7f, -.1f), new(.88f, 1.4f, .88f));
        }
    }

    /// <summary>A raised floor with a coloured edge and blind arches on its sides.</summary>
    public static void Terrace(this ArenaBuilder a, Vector3 middle, float width, float depth, float height, uint edge)
    {
        using var _ = a.At(middle);
        var m = a.Mesh;
        m.Of(Surface.Masonry).Box(new(0, height / 2 - .1f, 0), new(width, height - .2f, depth), a.Stone.Wall, .06f);
        m.Of(Surface.Plaster, .3f).Box(new(0, height - .16f, 0), new(width + .4f, .32f, depth + .4f), edge, .08f);
        m.Of(Surface.Slabs, .3f).Box(new(0, height - .1f, 0), new(width - .8f, .22f, depth - .8f), a.Stone.Paving, .02f);
        m.Of(Surface.Plaster, .2f).Box(new(0, .2f, 0), new(width + .3f, .4f, depth + .3f), a.Stone.Foot, .08f);
        a.Solid(new(0, height / 2, 0), new(width + .3f, height, depth + .3f));
        for (int side = 0; side < 4; side++)
        {
            float length = side % 2 == 0 ? width : depth, distance = side % 2 == 0 ? depth / 2 : width / 2;
            using var turned = a.At(0, 0, side * 90);
            int posts = length < 5 ? 1 : Math.Max(2, (int)MathF.Round(length / 4.2f));
            for (int i = 0; i <= posts; i++)
                m.Of(Surface.Plaster, .15f).Box(new(EdgeOf(i, posts, length - .5f), height / 2, distance + .02f),
                    new(.7f, height - .4f, .34f),
                        a.Stone.Trim, .08f);
            if (height < 4) continue;
            for (int i = 0; i < posts; i++)
            {
                float x = CentreOf(i, posts, length - .5f);
                a.Niche(new(x, .4f, distance + .03f), 1.8f, 3);
            }
        }
    }

    /// <summary>A deck along x on a flat arch. Players can pass below.</summary>
    public static void Bridge(this ArenaBuilder a, float span, float width, float height)
    {
        const float thick = .7f;
        float half = span / 2, springing = height - thick - 1.5f;
        float low = Math.Max(.8f, half * .2f);                    // width of the part that is lower than players
        var m = a.Mesh;
        m.Of(Surface.Masonry).Arch(new(0, springing, 0), half, 1.5f, height - .2f - springing, width - .2f, a.Stone.Wall);
        m.Of(Surface.Slabs, .3f).Box(new(0, height - .07f, 0), new(span + .9f, .2f, width - .6f), a.Stone.Paving, .02f);
        a.Solid(new(0, height - thick / 2, 0), new(span + .2f, thick, width));
        a.FillArch(new(0, springing, 0), half, 1.5f, 1.5f, width - .2f);
        foreach (int side in Sides)
        {
            a.Solid(new(side * (half - low / 2), (springing + height) / 2, 0), new(low, height - springing, width));
            m.Of(Surface.Plaster, .3f).Box(new(0, height - .02f, side * (width / 2 - .1f)), new(span, .4f, .5f), a.Stone.Trim, .08f);
            m.Of(Surface.Plaster, .2f)
                .Box(new(0, height - thick + .16f, side * (width / 2)), new(.7f, .9f, .3f), a.Stone.Trim, .08f, taper: 1.2f);
        }
    }

    /// <summary>A ring of coloured tiles on the ground.</summary>
    public static void Mosaic(this ArenaBuilder a, float y, float inner, float outer, int pieces, params ReadOnlySpan<uint> colours)
    {
        a.Mesh.Of(Surface.Slabs, .3f);
        float each = 360f / pieces;
        for (int i = 0; i < pieces; i++) a.Mesh.Sector(new(0, y, 0), inner, outer, i * each, (i + 1) * each, colours[i % colours.Length]);
    }
}
