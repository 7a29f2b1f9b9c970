using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>Market stalls, awnings, carpets and flags.</summary>
static class Market
{
    static readonly uint[] fruits = [Palette.Amber, Palette.Lemon, Palette.LightLeaf, Palette.Coral];

    /// <summary>A striped awning that slopes away from a wall; the position is the middle of its upper edge.</summary>
    public static void Cloth(this ArenaBuilder a, Vector3 edge, float width, float depth, uint stripe)
    {
        var m = a.Mesh.Of(Surface.Plaster, .05f).Thin().Soft();
        const float pitch = 22;
        float fall = MathF.Sin(pitch * Engine.Rotations.Degree) * depth;
        int stripes = Math.Max(3, (int)(width / .9f) | 1);
        float each = width / stripes;
        for (int i = 0; i < stripes; i++)
        {
            uint colour = i % 2 == 0 ? stripe : Palette.Cream;
            float x = (i - (stripes - 1) / 2f) * each;
            m.Box(edge + new Vector3(x, -fall / 2, depth / 2), new(each + .01f, .1f, depth + .1f), colour, 0, pitch: pitch);
            m.Box(edge + new Vector3(x, -fall - .26f, depth * .98f), new(each + .01f, .5f, .07f), colour, .03f);
        }
        a.Solid(edge + new Vector3(0, -fall / 2, depth / 2), new(width, .1f, depth + .1f), pitch: pitch);
        foreach (int side in Sides)
            m.Of(Surface.Planks, .1f).Thin()
                .Box(edge + new Vector3(side * width * .48f, -fall * .5f - .2f, depth / 2), new(.12f, .12f, depth), Palette.DarkWood, 0,
                    pitch: pitch);
    }

    /// <summary>A market stall with an awning on poles, seen from +z.</summary>
    public static void Stall(this ArenaBuilder a, float width, uint stripe, int variant)
    {
        const float depth = 3.4f, height = 4.9f;
        var m = a.Mesh;
        foreach (int x in Sides)
            foreach (int z in Sides)
            {
                float high = z < 0 ? height : height - 1.35f;    // ends inside the awning
                m.Of(Surface.Planks, .1f).Thin()
                    .Box(new(x * (width / 2 - .15f), high / 2, z * depth / 2), new(.24f, high, .24f), Palette.DarkWood, .05f);
                a.Solid(new(x * (width / 2 - .15f), high / 2, z * depth / 2), new(.3f, high, .3f));
            }
        a.Cloth(new(0, height + .1f, -depth / 2 - .2f), width + .4f, depth + .9f, stripe);
        m.Of(Surface.Planks, .15f).Box(new(0, 1, .7f), new(width - .6f, 2, 1.5f), Palette.Wood, .08f);
        m.Box(new(0, 2.06f, .7f), new(width - .4f, .16f, 1.8f), Palette.DarkWood, .05f);
        a.Solid(new(0, 1.06f, .7f), new(width - .4f, 2.12f, 1.7f));
        int boxes = (int)((width - 1) / 1.3f);
        for (int i = 0; i < boxes; i++)
        {
            float x = CentreOf(i, boxes, width - 1);
            m.Of(Surface.Planks, .1f).Box(new(x, 2.28f, .75f), new(1.1f, .34f, 1.2f), Palette.Wood, .04f, pitch: 12);
            m.Of(Surface.Plaster, .3f);
            for (int f = 0; f < 9; f++)
                m.Blob(new(x + (f % 3 - 1) * .32f, 2.52f - (f / 3 - 1) * .07f, .75f + (f / 3 - 1) * .34f), new(.19f),
                    fruits[(i + variant) % fruits.Length], f, .06f);
        }
        a.Pot(new(width / 2 + .9f, 0, .4f), 1.5f, Palette.Tile);
        a.Pot(new(width / 2 + 1, 0, -.9f), 1.1f, Palette.Ochre);
    }

    /// <summary>A woven carpet on the ground.</summary>
    public static void Rug(this ArenaBuilder a, Vector3 middle, Vector2 size, float yaw, uint colour)
    {
        using var _ = a.Mesh.Place(middle, yaw);
        var m = a.Mesh.Of(Surface.Plaster, 0);
        m.Box(new(0, .03f, 0), new(size.X, .06f, size.Y), colour, .01f);
        m.Box(new(0, .05f, 0), new(size.X * .8f, .06f, size.Y * .74f), Palette.Cream, .01f);
        m.Box(new(0, .07f, 0), new(size.X * .7f, .06f, size.Y * .6f), colour, .01f);
        for (int i = -1; i <= 1; i++)
            m.Box(new(i * size.X * .2f, .09f, 0), new(size.Y * .2f, .06f, size.Y * .2f), i == 0 ? Palette.Lemon : Palette.Cream, .01f,
                yaw: 45);
    }

    /// <summary>A sagging line of small flags between two points.</summary>
    public static void Bunting(this ArenaBuilder a, Vector3 from, Vector3 to, int variant = 0)
    {
        ReadOnlySpan<uint> colours = [Palette.Teal, Palette.Lemon, Palette.Cream, Palette.Amber];
        var m = a.Mesh.Of(Surface.Plaster, .05f).Thin().Soft();
        float length = Vector3.Distance(from, to);
        int flags = Math.Max(4, (int)(length / 1.1f));
        Vector3 At(float t) => Vector3.Lerp(from, to, t) - new Vector3(0, MathF.Sin(t * MathF.PI) * length * .07f, 0);
        for (int i = 0; i < flags; i++)
        {
            Vector3 p = At(i / (float)flags), q = At((i + 1f) / flags), middle = (p + q) / 2;
            m.Sheet(Palette.DarkWood, p, q, q + new Vector3(0, .05f, 0), p + new Vector3(0, .05f, 0));
            m.Sheet(colours[(i + variant) % colours.Length], Vector3.Lerp(p, q, .12f), Vector3.Lerp(p, q, .88f),
                middle - new Vector3(a.Between(-.1f, .1f), .95f, a.Between(-.2f, .2f)));
        }
    }

    /// <summary>A banner on a wall that faces z.</summary>
    public static void Banner(this ArenaBuilder a, Vector3 middle, uint colour)
    {
        var m = a.Mesh.Of(Surface.Plaster, .05f).Soft();
        m.Box(middle, new(2.2f, 4.2f, .1f), colour, .03f);
        m.Box(middle + new Vector3(0, 0, .06f), new(1, 1, .06f), Palette.Cream, .02f, roll: 45);
        m.Box(middle + new Vector3(0, 0, .09f), new(.52f, .52f, .06f), colour, .02f, roll: 45);
        m.Box(middle + new Vector3(0, -1.9f, .06f), new(2.2f, .2f, .06f), Palette.Lemon, .02f);
        m.Of(Surface.Plaster, .4f).Box(middle + new Vector3(0, 2.16f, 0), new(2.7f, .16f, .2f), Palette.Navy, .04f);
    }
}
