using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>Boxes and barrels that give cover.</summary>
static class Props
{
    public static void Crate(this ArenaBuilder a, Vector3 foot, float size, float yaw)
    {
        using var _ = a.At(foot, yaw);
        var m = a.Mesh.Of(Surface.Planks);
        var middle = new Vector3(0, size / 2, 0);
        m.Box(middle, new(size * .94f), Palette.Wood, .04f);
        for (int side = 0; side < 4; side++)
        {
            using var turned = m.Place(Vector3.Zero, side * 90);
            foreach (int y in Sides)
                m.Box(middle + new Vector3(0, y * size * .44f, size * .46f), new(size, size * .13f, size * .08f), Palette.DarkWood, .04f);
            m.Box(middle + new Vector3(size * .46f, 0, size * .46f), new(size * .12f, size, size * .12f), Palette.DarkWood, .04f);
            m.Box(middle + new Vector3(0, 0, size * .465f), new(size * .11f, size * 1.05f, size * .05f), Palette.DarkWood, 0,
                roll: side % 2 == 0 ? 45 : -45);
        }
        a.Solid(middle, new(size));
    }

    /// <summary>A metal container with corner posts, lettering and a light strip.</summary>
    public static void Case(this ArenaBuilder a, Vector3 foot, Vector3 size, uint colour, float yaw)
    {
        using var _ = a.At(foot, yaw);
        var middle = new Vector3(0, size.Y / 2, 0);
        var m = a.Mesh.Of(Surface.Metal, .5f);
        m.Box(middle, size * .96f, colour, .12f);
        m.Box(middle, size with { Y = size.Y * .14f }, Colour.Shade(colour, .62f), .06f);
        a.Solid(middle, size);
        for (int side = 0; side < 4; side++)
        {
            var (length, distance) = side % 2 == 0 ? (size.X, size.Z) : (size.Z, size.X);
            using var turned = a.At(0, 0, side * 90);
            using var front = a.At(0, distance * .48f + .02f);
            a.ContainerPrint(length, size.Y, Colour.Shade(colour, .62f));
        }
        m.Of(Surface.Metal, .3f);
        foreach (int x in Sides)
            foreach (int z in Sides)
                m.Box(middle + new Vector3(x * size.X * .44f, 0, z * size.Z * .44f), new(size.X * .14f, size.Y * 1.02f, size.Z * .14f),
                    Palette.Iron, .06f);
        m.Of(Surface.Plaster, .2f, .8f);
        foreach (int z in Sides)
            m.Box(middle + new Vector3(0, size.Y * .2f, z * size.Z * .49f), new(size.X * .3f, .1f, .08f), Palette.Cyan, .02f);
    }

    /// <summary>The longest name that fits on the lower half of a container's side, and small print above.</summary>
    static void ContainerPrint(this ArenaBuilder a, float length, float height, uint colour)
    {
        float size = height * .2f;
        foreach (string name in (ReadOnlySpan<string>)["FREIGHT", "CARGO", "24", "4"])
            if (Signs.LetteringWidth(name, size) < length * .66f)
            {
                a.Lettering(new(0, height * .23f, 0), name, size, colour);
                break;
            }
        a.Mesh.Paint(new(length * .29f, height * .87f, 0), new(length * .11f, height * .035f), colour);
        a.Mesh.Paint(new(length * .31f, height * .82f, 0), new(length * .07f, height * .015f), colour);
    }

    public static void Barrel(this ArenaBuilder a, Vector3 foot, uint colour)
    {
        a.Mesh.Of(Surface.Plaster, .45f).Lathe(foot,
            [(0, 0), (.58f, 0), (.64f, .08f), (.64f, .6f), (.69f, .64f), (.69f, .72f), (.64f, .76f), (.64f, 1.28f), (.69f, 1.32f),
                (.69f, 1.4f),
             (.64f, 1.44f), (.64f, 1.92f), (.56f, 2), (0, 2)], 14, colour);
        a.Solid(foot + new Vector3(0, 1, 0), new(1.2f, 2, 1.2f));
    }

    /// <summary>A chest-high pile of sacks.</summary>
    public static void Sacks(this ArenaBuilder a, float length, int variant)
    {
        var m = a.Mesh.Of(Surface.Plaster, 0);
        int across = (int)(length / 1.25f);
        for (int row = 0; row < 3; row++)
            for (int i = 0; i < across - row % 2; i++)
                m.Box(new((i + (row % 2 + 1) * .5f - across / 2f) * 1.25f, .36f + row * .64f, a.Between(-.08f, .08f)),
                    new(1.42f, .78f, 1.25f),
                    (i + row + variant) % 3 == 0 ? Palette.Stone : Palette.Ochre, .2f, yaw: a.Between(-6, 6), jitter: .1f);
        a.Solid(new(0, 1, 0), new(length, 2, 1.2f));
    }
}
