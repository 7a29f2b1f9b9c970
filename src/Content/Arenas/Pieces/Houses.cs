using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>Style of a house at the edge of an arena.</summary>
readonly record struct HouseStyle(uint Walls, uint Wood, Roof Roof, Door Door, int Storeys = 2);

enum Roof { Tiles, Terrace, Dome }

enum Door { Arched, Shop, Niche }

/// <summary>
/// Houses along the edge, seen from +z with their fronts at z = 0. They can't be entered: the arena's boundary is right behind their
/// fronts.
/// </summary>
static class Houses
{
    const float Ground = 4.8f, Storey = 4, Depth = 7;

    public static void House(this ArenaBuilder a, float x, float width, HouseStyle style, int variant)
    {
        using var _ = a.At(x, 0);
        var m = a.Mesh;
        float height = Ground + Storey * (style.Storeys - 1);
        m.Of(Surface.Masonry, .05f).Box(new(0, height / 2, -Depth / 2), new(width, height, Depth), style.Walls, .1f);
        m.Of(Surface.Plaster, .15f).Box(new(0, .5f, .06f), new(width + .1f, 1, .34f), Palette.Stone, .08f);
        foreach (int side in Sides)
            m.Box(new(side * (width / 2 - .4f), height / 2, .1f), new(.8f, height, .4f), Palette.Cream, .1f);
        for (int storey = 1; storey < style.Storeys; storey++)
        {
            float floor = Ground + Storey * (storey - 1);
            m.Of(Surface.Plaster, .15f).Box(new(0, floor, .1f), new(width + .1f, .34f, .5f), Palette.Cream, .08f);
            int windows = Math.Max(1, (int)((width - 2) / 3.1f));
            bool balcony = (variant + storey) % 3 == 0;
            if (balcony) a.Balcony(floor, width - 2.2f, variant);
            for (int i = 0; i < windows; i++)
                a.Window(new(CentreOf(i, windows, width - 1.6f), floor + (balcony ? .5f : 1), 0), style.Wood, balcony, a.Chance() > .55f);
        }
        a.Entrance(width, style, variant);
        a.RoofOf(width, height, style, variant);
    }

    static void Entrance(this ArenaBuilder a, float width, HouseStyle style, int variant)
    {
        var m = a.Mesh;
        float off = width > 9 ? width * .22f * (variant % 2 * 2 - 1) : 0;
        if (style.Door == Door.Shop)
        {
            m.Of(Surface.Plaster, .3f).Box(new(off, 2.1f, .04f), new(4.4f, 3.2f, .12f), Palette.Pane, .02f);
            using (a.AsDrawn()) m.Of(Surface.Planks, .15f).Box(new(off, .85f, .3f), new(4.8f, 1.7f, .5f), style.Wood, .06f);
            a.Cloth(new(off, 4.65f, .1f), 5.2f, 1.9f, variant % 2 == 0 ? Palette.Coral : Palette.Teal);
        }
        else
        {
            a.Niche(new(off, 0, .1f), 2.5f, 3.8f, style.Door == Door.Arched ? style.Wood : null);
            m.Of(Surface.Slabs, .1f).Box(new(off, .12f, .5f), new(3.4f, .24f, 1), Palette.Paving, .05f);
        }
        if (width <= 9) return;
        a.Window(new(-off * 1.15f, 1.5f, 0), style.Wood, false, true);
        a.WallLamp(new(off + 2.6f * -MathF.Sign(off), 3.7f, .2f));
    }

    /// <summary>A round arch in a wall that faces z, framed by wedge stones: a door, or without a colour for it, bricked up.</summary>
    public static void Niche(this ArenaBuilder a, Vector3 foot, float width, float height, uint? door = null)
    {
        float half = width / 2, springing = height - half;
        Span<Vector3> outline = stackalloc Vector3[9];
        (outline[0], outline[1]) = (new(-half, 0, 0), new(half, 0, 0));
        for (int i = 0; i < 7; i++)
            outline[2 + i] = new(MathF.Cos(i * MathF.PI / 6) * half, springing + MathF.Sin(i * MathF.PI / 6) * half, 0);
        using var _ = a.Mesh.Place(foot);
        a.Mesh.Of(door is null ? Surface.Masonry : Surface.Planks, .1f).Sheet(door ?? Colour.Shade(a.Stone.Wall, .62f), outline);
        a.Voussoirs(new(0, springing, .02f), half + .16f, .36f, .3f, a.Stone.Trim, width > 2 ? 7 : 5);
        foreach (int side in Sides)
            a.Mesh.Box(new(side * (half + .16f), springing / 2, .02f), new(.36f, springing, .3f), a.Stone.Trim, .05f);
    }

    /// <summary>Wedge stones in a semicircle around a point.</summary>
    public static void Voussoirs(this ArenaBuilder a, Vector3 middle, float radius, float thick, float depth, uint colour, int stones = 7)
    {
        a.Mesh.Of(Surface.Plaster, .15f);
        float long_ = MathF.PI * radius / stones + .06f;
        for (int i = 0; i < stones; i++)
        {
            float angle = MathF.PI * (i + .5f) / stones;
            a.Mesh.Box(middle + new Vector3(MathF.Cos(angle) * radius, MathF.Sin(angle) * radius, 0),
                new(i == stones / 2 ? thick * 1.3f : thick, long_, depth), colour, .05f, roll: angle / Engine.Rotations.Degree,
                jitter: .08f);
        }
    }

    static void Window(this ArenaBuilder a, Vector3 sill, uint wood, bool door, bool flowers)
    {
        var m = a.Mesh;
        float height = door ? 2.8f : 2.1f;
        var middle = sill + new Vector3(0, height / 2, 0);
        m.Of(Surface.Plaster, .6f, a.WindowGlow)
            .Box(middle + new Vector3(0, 0, .03f), new(1.24f, height, .1f), a.WindowGlow > 0 ? Palette.LampLight : Palette.Pane, 0);
        m.Of(Surface.Plaster, .15f).Box(middle + new Vector3(0, height / 2 + .12f, .1f), new(1.7f, .26f, .34f), Palette.Cream, .05f);
        if (!door) m.Box(sill + new Vector3(0, -.08f, .16f), new(1.7f, .2f, .46f), Palette.Cream, .05f);
        m.Of(Surface.Planks, .1f);
        foreach (int side in Sides)
            m.Box(middle + new Vector3(side * .98f, 0, .14f), new(.66f, height, .12f), wood, .03f, yaw: side * -8);
        if (door || !flowers) return;
        m.Box(sill + new Vector3(0, -.06f, .5f), new(1.5f, .36f, .4f), Palette.DarkWood, .04f);
        m.Of(Surface.Plaster, .05f).Soft();
        for (int i = -1; i <= 1; i++)
            m.Blob(sill + new Vector3(i * .46f, .24f, .54f), new(.34f, .28f, .28f), i == 0 ? Palette.Coral : Palette.Leaf,
                (int)(sill.X * 5) + i);
    }

    static void Balcony(this ArenaBuilder a, float floor, float width, int variant)
    {
        var m = a.Mesh.Of(Surface.Plaster, .2f);
        m.Box(new(0, floor + .1f, .8f), new(width, .3f, 1.7f), Palette.Cream, .08f);
        for (int i = 0; i < 3; i++) m.Box(new((i - 1) * (width / 2 - .6f), floor - .4f, .55f), new(.36f, .8f, 1), Palette.Stone, .08f);
        m.Of(Surface.Planks, .1f).Box(new(0, floor + 1.5f, 1.5f), new(width, .16f, .2f), Palette.DarkWood, .04f);
        int bars = (int)(width / .8f);
        for (int i = 0; i <= bars; i++)
            m.Box(new(EdgeOf(i, bars, width - .2f), floor + .85f, 1.5f), new(.12f, 1.3f, .12f), Palette.DarkWood, 0);
        a.Hanging(new(-width / 2 + .4f, floor + 1.3f, 1.6f), width * .6f, variant, .6f);
    }

    static void RoofOf(this ArenaBuilder a, float width, float height, HouseStyle style, int variant)
    {
        var m = a.Mesh;
        if (style.Roof == Roof.Tiles)
        {
            a.TiledRoof(new(0, height, -Depth / 2), width + 1.2f, Depth + 1.6f, 2.6f);
            return;
        }
        m.Of(Surface.Plaster, .15f).Box(new(0, height + .2f, .1f), new(width + .5f, .5f, 1.1f), Palette.Cream, .12f);
        m.Of(Surface.Masonry, .05f).Box(new(0, height + .7f, -.1f), new(width, 1, .6f), style.Walls, .08f);
        m.Of(Surface.Plaster, .15f).Box(new(0, height + 1.25f, -.1f), new(width + .2f, .24f, .9f), Palette.Cream, .08f);
        if (style.Roof == Roof.Dome)
        {
            float r = Math.Min(width, Depth) * .42f;
            m.Of(Surface.Plaster, .1f)
                .Lathe(new(0, height, -Depth / 2), [(r, 0), (r, 1.6f), (r * 1.08f, 1.7f), (r * 1.08f, 2)], 8, Palette.Cream, 22.5f, true);
            m.Of(Surface.Plaster, .45f).Lathe(new(0, height + 2, -Depth / 2),
                [(r, 0), (r * .94f, r * .36f), (r * .7f, r * .72f), (r * .34f, r * .96f), (.2f, r * 1.02f), (.14f, r + 1.2f),
                    (0, r + 1.7f)],
                8, variant % 2 == 0 ? Palette.Teal : Palette.Amber, 22.5f, true);
            return;
        }
        a.Hanging(new(-width * .4f, height + 1.2f, .3f), width * .5f, variant, .9f);
        a.Pot(new(width * .3f, height + 1.3f, 0), .8f, Palette.Tile, true);
    }

    /// <summary>A gable roof along x with rows of tiles.</summary>
    public static void TiledRoof(this ArenaBuilder a, Vector3 eaves, float width, float depth, float rise)
    {
        var m = a.Mesh;
        float slope = MathF.Atan2(rise, depth / 2) / Engine.Rotations.Degree, along = MathF.Sqrt(rise * rise + depth * depth / 4);
        foreach (int side in (ReadOnlySpan<int>)[0, 180])
        {
            using var _ = m.Place(eaves, side);
            m.Of(Surface.Plaster, .1f).Ramp(new(0, rise / 2, -depth / 4), new(width - .8f, rise, depth / 2), Palette.Plaster);
            m.Of(Surface.Planks, .12f)
                .Box(new(0, rise / 2 + .12f, depth / 4), new(width, .22f, along + .3f), Palette.Tile, .05f, pitch: slope);
            int rows = (int)(width / 1.1f);
            for (int i = 0; i <= rows; i++)
                m.Box(new(EdgeOf(i, rows, width - .3f), rise / 2 + .28f, depth / 4), new(.34f, .2f, along + .34f), Palette.Tile,
                    .06f, pitch: slope, jitter: .12f);
        }
        m.Of(Surface.Plaster, .12f).Box(eaves + new Vector3(0, rise + .25f, 0), new(width + .1f, .4f, .6f), Palette.Tile, .12f);
    }
}
