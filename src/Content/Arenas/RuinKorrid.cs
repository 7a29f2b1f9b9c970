using System.Numerics;
using Content.Arenas.Pieces;
using Engine;
using Engine.Drawing;
using Game.Match;

namespace Content.Arenas;

/// <summary>
/// A ruined temple square in the sun. A raised core in the middle parts three lanes; each corner has a terrace and a look of
/// its own: market, container yard, garden and colonnade.
/// </summary>
static class RuinKorrid
{
    const float Doorway = 11;
    static readonly Vector2 half = new(56, 42);

    public static ArenaPlan Plan()
    {
        var a = new ArenaBuilder(3);
        Floor(a);
        Bounds(a);
        Core(a);
        foreach (int x in (ReadOnlySpan<int>)[-1, 1])
            foreach (int z in (ReadOnlySpan<int>)[-1, 1]) Corner(a, x, z);
        Lanes(a);
        Market(a);
        Yard(a);
        Garden(a);
        Colonnade(a);
        a.Town(half);
        return new ArenaPlan
        {
            Name = "RuinKorrid",
            HalfSize = half,
            Air = new Atmosphere { HalfGround = half + new Vector2(4, 4), Lamps = [] },
            FreeSpawns = [.. Points((-46, 0), (46, 0), (-20, 35), (20, 35), (-20, -35), (20, -35), (-30, 20), (30, 20), (-30, -20), (30, -20),
                (0, 20), (0, -20), (0, 37), (0, -37))],
            TeamOneSpawns = [.. Points((-50, 0), (-50, 8), (-50, -8), (-43, 4), (-43, -4), (-43, 12), (-43, -12), (-32, 0))],
            TeamTwoSpawns = [.. Points((50, 0), (50, 8), (50, -8), (43, 4), (43, -4), (43, 12), (43, -12), (32, 0))],
            Gate = new Pose(new(0, 0, half.Y - .6f), Quaternion.Identity),
            GateWidth = Doorway,
            GateLeaf = GateLeaf(),
            Scenery = a.Finish("RuinKorrid scenery"),
        };
    }

    static IEnumerable<Vector3> Points(params (float X, float Z)[] places) => places.Select(p => new Vector3(p.X, 0, p.Z));

    static void Floor(ArenaBuilder a)
    {
        var m = a.Mesh;
        m.Of(Surface.Slabs, .25f);
        for (float x = -half.X + 7; x < half.X; x += 14)           // in parts, since light is worked out along them
            for (float z = -half.Y + 7; z < half.Y; z += 14) m.Box(new(x, -.5f, z), new(14, 1, 14), Palette.Sand, 0, jitter: 0);
        a.Solid(new(0, -2, 0), new(half.X * 2 + 8, 4, half.Y * 2 + 8));
        m.Of(Surface.Plaster, .3f).Lathe(default, [(17.2f, 0), (17.1f, .06f), (16.4f, .06f), (16.3f, 0)], 48, Palette.Teal);
        m.Of(Surface.Slabs, .3f).Lathe(default, [(16.3f, .03f), (0, .03f)], 48, Palette.Clay);
        m.Of(Surface.Plaster, .3f);
        for (int i = 0; i < 16; i++)
        {
            using var _ = m.Place(default, i * 22.5f + 11.25f);
            m.Box(new(0, .04f, 14.4f), new(.32f, .1f, 2.4f), i % 2 == 0 ? Palette.Cream : Palette.DeepTeal, .02f);
        }
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])           // bands that lead along the lanes
            for (float x = -40; x <= 40; x += 8) m.Box(new(x, .02f, side * 27.5f), new(5.6f, .06f, .3f), Palette.Teal, .02f);
    }

    static void Bounds(ArenaBuilder a)
    {
        float part = (half.X * 2 - Doorway) / 2;
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            using (a.At(side * (Doorway / 2 + part / 2), half.Y, 180)) a.OuterWall(part, side + 1);
        using (a.At(0, -half.Y)) a.OuterWall(half.X * 2, 1);
        using (a.At(-half.X, 0, 90)) a.OuterWall(half.Y * 2, 2);
        using (a.At(half.X, 0, -90)) a.OuterWall(half.Y * 2, 0);
        GateHouse(a, Doorway);
        uint[] domes = [Palette.Teal, Palette.Amber, Palette.Coral, Palette.DeepTeal];
        int corner = 0;
        foreach (int x in (ReadOnlySpan<int>)[-1, 1])
            foreach (int z in (ReadOnlySpan<int>)[-1, 1])
                using (a.At(x * (half.X - 1.4f), z * (half.Y - 1.4f))) a.Tower(4.4f, 11.5f, domes[corner++]);
    }

    /// <summary>Two piers and an arch; the doors between them belong to the match.</summary>
    static void GateHouse(ArenaBuilder a, float width)
    {
        using var _ = a.At(0, half.Y);
        var m = a.Mesh;
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            m.Of(Surface.Masonry);
            a.Block(new(side * (width / 2 + .6f), 5, -.4f), new(2.6f, 10, 4), Palette.Cream, .16f);
            m.Of(Surface.Plaster, .1f, .85f).Box(new(side * (width / 2 + .6f), 4.6f, -2.46f), new(.4f, 2.4f, .12f), Palette.Cyan, .04f);
        }
        m.Of(Surface.Masonry).Box(new(0, 8.6f, -.4f), new(width + 1, 1.8f, 3.4f), Palette.Plaster, .12f);
        m.Of(Surface.Plaster, .3f).Box(new(0, 9.8f, -.4f), new(width + 5, .8f, 4.6f), Palette.Teal, .14f);
        m.Of(Surface.Plaster, .1f, .8f).Box(new(0, 8.6f, -2.16f), new(5, .3f, .1f), Palette.LampLight, .04f);
        a.Solid(new(0, 20, 4), new(width + 4, 40, 2));             // what lies behind the open gate ends here
        m.Of(Surface.Slabs, .2f).Box(new(0, -.45f, 2), new(width, 1, 6), Palette.Paving, .02f);
    }

    /// <summary>Iron bars and boards, with the same light as the piers.</summary>
    static Mesh GateLeaf()
    {
        const float width = Doorway / 2, height = 7.7f;
        var m = new MeshBuilder(11);
        m.Of(Surface.Planks, .2f).Box(new(0, height / 2, 0), new(width - .1f, height, .3f), Palette.DeepTeal, .05f);
        m.Of(Surface.Metal, .5f);
        foreach (float y in (ReadOnlySpan<float>)[.5f, height / 2, height - .5f]) m.Box(new(0, y, 0), new(width - .06f, .5f, .46f), Palette.Iron, .08f);
        for (int i = -1; i <= 1; i++) m.Box(new(i * width * .36f, height / 2, 0), new(.3f, height - .2f, .42f), Palette.Iron, .06f);
        m.Of(Surface.Plaster, .1f, .85f).Box(new(0, height / 2, -.26f), new(width * .6f, .14f, .06f), Palette.Cyan, .02f);
        return m.Build();
    }

    /// <summary>The raised octagon with its crystal: the fight for the middle.</summary>
    static void Core(ArenaBuilder a)
    {
        const float height = 2.4f, turned = 22.5f;
        var m = a.Mesh;
        m.Of(Surface.Masonry).Lathe(default, [(9.6f, 0), (9.3f, 2.1f)], 8, Palette.Plaster, turned, true);
        m.Of(Surface.Plaster, .3f).Lathe(default, [(9.5f, 1.95f), (9.8f, 2.05f), (9.8f, 2.32f), (9.66f, height), (8.7f, height)], 8, Palette.Teal, turned, true);
        m.Of(Surface.Plaster, .2f).Lathe(default, [(10, 0), (9.9f, .34f), (9.5f, .42f)], 8, Palette.Stone, turned, true);
        m.Of(Surface.Slabs, .3f).Lathe(default, [(8.75f, height - .02f), (0, height - .02f)], 8, Palette.Paving, turned, true);
        float across = 2 * 9.7f * MathF.Cos(turned * Turn.Degrees), side = 2 * 9.7f * MathF.Sin(turned * Turn.Degrees);
        for (int k = 0; k < 4; k++) a.Solid(new(0, height / 2, 0), new(side, height, across), k * 45);
        for (int k = 0; k < 4; k++)
        {
            using (a.At(0, 0, k * 90)) a.PavedSlope(new(0, 0, -15.4f), 4.8f, height, 6.5f);
            using (a.At(0, 0, k * 90 + 45)) a.Column(new(0, height, 7.2f), 4.4f, .44f, k == 2);
        }
        m.Of(Surface.Plaster, .5f).Lathe(new(0, height, 0),
            [(2.3f, 0), (2.3f, .28f), (1.8f, .4f), (1.3f, 1), (1.2f, 1.24f), (.7f, 1.4f), (0, 1.4f)], 8, Palette.Navy, turned, true);
        m.Of(Surface.Plaster, .1f, .55f).Lathe(new(0, height + 1.7f, 0), [(0, 0), (.86f, 1.4f), (.62f, 2.3f), (0, 3.5f)], 6, Colour.Hex(0x59e0f2), 0, true);
        m.Of(Surface.Plaster, .5f).Lathe(new(0, height + 2.9f, 0), [(1.8f, -.1f), (2.04f, -.1f), (2.04f, .1f), (1.8f, .1f), (1.8f, -.1f)], 24, Palette.Amber);
        a.Solid(new(0, height + 2, 0), new(2.6f, 4, 2.6f));
    }

    /// <summary>A terrace with two ways up, so that nobody is trapped there.</summary>
    static void Corner(ArenaBuilder a, int x, int z)
    {
        const float height = 3.4f;
        var middle = new Vector3(x * 41, 0, z * 29.5f);
        a.Terrace(middle, 17, 12, height, x * z > 0 ? Palette.Teal : Palette.Amber);
        using (a.At(middle + new Vector3(-x * 8.6f, 0, z * 2), -x * 90))               // towards the middle of the lane
            using (a.At(0, 0, 180)) a.Stairs(new(0, 0, -8.5f), 6, height, 8.5f);
        using (a.At(middle + new Vector3(x * 4, 0, -z * 6.1f), z > 0 ? 0 : 180)) a.PavedSlope(new(0, 0, -9), 5, height, 9);
        a.Parapet(middle + new Vector3(-x * 3.2f, height, -z * 5.6f), 8);
        a.Parapet(middle + new Vector3(-x * 8, height, -z * 3.4f), 4, 90);
        a.LampPost(middle + new Vector3(-x * 11, 0, -z * 8.4f));
    }

    /// <summary>What breaks the long views of the three lanes.</summary>
    static void Lanes(ArenaBuilder a)
    {
        foreach (int x in (ReadOnlySpan<int>)[-1, 1])
        {
            foreach (int z in (ReadOnlySpan<int>)[-1, 1])
            {
                using (a.At(x * 24, z * 13.5f, x > 0 ? 180 : 0)) a.RuinedWall(11, 6.2f, x + 2 * z + 5);
                using (a.At(x * 18.6f, z * 18.5f, 90)) a.RuinedWall(8, 5, x + 3 * z + 9, false);
                using (a.At(x * 9.5f, z * 26)) a.Cover(6.4f);
                using (a.At(x * 17.4f, z * 31, 90)) a.Cover(4.4f);
                using (a.At(x * 28.5f, z * 5, 90)) a.Cover(4.4f, Palette.Amber);
            }
            using (a.At(x * 36.5f, 0, 90)) a.Planter(8, 2.4f, 9 + x, true);
            a.Crate(new(x * 20.5f, 0, 1.4f), 2.2f, 12 * x);
            a.Crate(new(x * 21.6f, 0, -1.2f), 1.8f, -20);
            a.Crate(new(x * 20.8f, 2.2f, 1), 1.5f, 40 * x);
        }
        foreach (int z in (ReadOnlySpan<int>)[-1, 1])
        {
            using (a.At(0, z * 31)) a.Planter(7, 2.6f, 4 + z, true);
            a.LampPost(new(0, 0, z * 22.5f));
        }
    }

    static void Market(ArenaBuilder a)                             // north-west
    {
        using (a.At(-27, 36.5f)) a.Awning(10, 5, 5, Palette.Coral);
        using (a.At(-10.5f, 37.2f)) a.Awning(7, 4.4f, 4.6f, Palette.Amber);
        a.Crate(new(-30.4f, 0, 38), 2, 8);
        a.Crate(new(-28.2f, 0, 38.4f), 1.7f, -14);
        a.Crate(new(-30, 2, 38.2f), 1.5f, 30);
        a.Barrel(new(-12.6f, 0, 38.4f), Palette.Amber);
        a.Barrel(new(-11.1f, 0, 38.8f), Palette.Coral);
        using (a.At(-41, 29.5f, 0, 3.4f)) a.Awning(7, 5, 4.6f, Palette.Coral);
    }

    static void Yard(ArenaBuilder a)                               // north-east
    {
        a.Case(new(27, 0, 36.6f), new(10.4f, 4.8f, 4.4f), Palette.Teal, 0);
        a.Case(new(12, 0, 37.2f), new(4, 2.4f, 2.6f), Palette.Amber, 14);
        a.Case(new(12.2f, 2.4f, 37.2f), new(2.4f, 1.5f, 1.8f), Palette.Iron, 40);
        a.Case(new(46, 3.4f, 31.6f), new(3.4f, 2.2f, 2.4f), Palette.Amber, 8);
        a.Barrel(new(34.4f, 0, 38.4f), Palette.Teal);
        a.Barrel(new(35.8f, 0, 37.6f), Palette.Coral);
    }

    static void Garden(ArenaBuilder a)                             // south-west
    {
        using (a.At(-27, -36.4f)) a.Planter(10, 3, 21, true);
        using (a.At(-12, -37)) a.Planter(6, 2.6f, 23);
        a.Tree(new(-49, 0, -17.5f), 1.2f, 5);
        a.Tree(new(-44, 3.4f, -31.5f), 1, 8);
        a.Cypress(new(-33, 0, -39), 1.2f, 3);
        a.Cypress(new(-20, 0, -39), 1.3f, 4);
    }

    static void Colonnade(ArenaBuilder a)                          // south-east
    {
        for (int i = 0; i < 5; i++) a.Column(new(10 + i * 5.6f, 0, -36.6f), i is 1 or 3 ? 3.4f : 6.4f, .62f, i is 1 or 3);
        a.Mesh.Of(Surface.Masonry).Box(new(29.6f, 6.7f, -36.6f), new(7.4f, .8f, 1.7f), Palette.Cream, .12f);
        a.Mesh.Of(Surface.Plaster, .2f).Lathe(new(44, 3.4f, -30), [(1.4f, 0), (1.4f, .5f), (.9f, .8f), (.8f, 2), (1.6f, 2.6f), (1.7f, 2.9f), (0, 2.7f)], 12, Palette.Stone);
        a.Solid(new(44, 4.6f, -30), new(2.4f, 2.6f, 2.4f));
    }
}
