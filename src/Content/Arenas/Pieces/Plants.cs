using System.Numerics;
using Engine.Drawing;
using static Content.Segments;

namespace Content.Arenas.Pieces;

/// <summary>Trees, flower beds and climbing plants. Trunks stop players and bullets, leaves don't.</summary>
static class Plants
{
    static uint Green(this ArenaBuilder a) => a.Chance() > .5f ? Palette.Leaf : Palette.LightLeaf;

    /// <summary>A tree whose crown starts above head height.</summary>
    public static void Tree(this ArenaBuilder a, Vector3 foot, float size, int variant)
    {
        var m = a.Mesh;
        m.Of(Surface.Planks).Thin()
            .Lathe(foot, [(.46f * size, 0), (.28f * size, .6f * size), (.22f * size, 4.4f * size)], 7, Palette.DarkWood);
        for (int i = 0; i < 3; i++)
        {
            float angle = i * 120 + variant * 40;
            using var _ = m.Place(foot + new Vector3(0, 3.2f * size, 0), angle);
            m.Box(new(0, .9f * size, .6f * size), new(.2f, 2.2f * size, .2f), Palette.DarkWood, .04f, pitch: 34);
        }
        m.Of(Surface.Plaster, .05f).Thin().Soft();
        for (int i = 0; i < 8; i++)
        {
            float angle = i * 2.4f + variant, out_ = i == 0 ? 0 : 1.5f - i * .06f;
            var crown = foot + new Vector3(MathF.Cos(angle) * out_, 4.5f + (i == 0 ? 1.3f : i % 3 * .5f), MathF.Sin(angle) * out_) * size;
            m.Blob(crown, new Vector3(1.35f, 1.05f, 1.35f) * size * a.Between(.8f, 1.08f), i % 3 == 0 ? Palette.LightLeaf : Palette.Leaf,
                variant * 7 + i, .2f);
        }
        a.Solid(foot + new Vector3(0, 2 * size, 0), new(.6f * size, 4 * size, .6f * size));
    }

    public static void Cypress(this ArenaBuilder a, Vector3 foot, float size, int variant)
    {
        a.Mesh.Of(Surface.Planks).Thin().Lathe(foot, [(.3f * size, 0), (.24f * size, size)], 6, Palette.DarkWood);
        a.Mesh.Of(Surface.Plaster, .05f).Thin().Soft();
        for (int i = 0; i < 4; i++)
            a.Mesh.Blob(foot + new Vector3(0, 1.8f + i * 1.7f, 0) * size, new Vector3(1.24f - i * .24f, 1.7f, 1.24f - i * .24f) * size,
                Palette.Pine, variant + i, .1f);
    }

    /// <summary>A palm with a leaning trunk.</summary>
    public static void Palm(this ArenaBuilder a, Vector3 foot, float size, int variant)
    {
        var m = a.Mesh.Of(Surface.Planks).Thin();
        float lean = variant * 2.1f;
        var bend = new Vector3(MathF.Cos(lean), 0, MathF.Sin(lean)) * .16f;
        var top = foot;
        for (int i = 0; i < 6; i++)
        {
            uint bark = i % 2 == 0 ? Palette.Earth : Palette.Wood;
            m.Lathe(top, [(.34f * size, 0), (.44f * size, 1.15f * size), (.3f * size, 1.25f * size)], 7, bark);
            top += (new Vector3(0, 1.2f, 0) + bend * i * .5f) * size;
        }
        m.Of(Surface.Plaster, .1f).Thin().Soft();
        for (int i = 0; i < 11; i++)
        {
            using var _ = m.Place(top, i * 360f / 11 + variant * 17 + a.Between(-8, 8), size);
            float up = i % 2 * .5f;
            Span<Vector3> spine = [new(0, 0, .1f), new(0, .7f + up, 1.3f), new(0, .6f + up, 2.6f), new(0, -.5f + up, 3.8f)];
            Span<float> wide = [.16f, .5f, .46f, .04f];
            for (int k = 0; k < 3; k++)
                foreach (int side in Sides)
                {
                    var hang = new Vector3(side, -.45f, 0);
                    m.Sheet(k == 2 ? Palette.LightLeaf : Palette.Leaf, spine[k], spine[k] + hang * wide[k],
                        spine[k + 1] + hang * wide[k + 1], spine[k + 1]);
                }
        }
        m.Blob(top, new Vector3(.5f) * size, Palette.Wood, variant);
        a.Solid(foot + new Vector3(0, 3 * size, 0), new(.8f * size, 6 * size, .8f * size));
    }

    /// <summary>A raised bed with bushes and flowers; chest-high cover including its leaves.</summary>
    public static void Planter(this ArenaBuilder a, float length, float depth, int variant, bool tree = false)
    {
        var m = a.Mesh;
        m.Of(Surface.Plaster).Box(new(0, .7f, 0), new(length, 1.4f, depth), Palette.Cream, .12f);
        m.Of(Surface.Plaster, .2f).Box(new(0, 1.36f, 0), new(length + .2f, .2f, depth + .2f), Palette.Teal, .06f);
        m.Box(new(0, .14f, 0), new(length + .16f, .28f, depth + .16f), Palette.Stone, .06f);
        m.Of(Surface.Plaster, 0).Box(new(0, 1.4f, 0), new(length - .4f, .22f, depth - .4f), Palette.Soil, .02f);
        a.Solid(new(0, .73f, 0), new(length + .2f, 1.46f, depth + .2f));
        m.Thin().Soft();
        int bushes = (int)(length / 1.1f);
        for (int i = 0; i < bushes; i++)
        {
            float x = CentreOf(i, bushes, length - .8f);
            m.Blob(new(x, 1.84f, a.Between(-.2f, .2f)), new(.68f + a.Chance() * .2f, .6f + a.Chance() * .24f, depth * .34f), a.Green(),
                variant * 31 + i);
            if (a.Chance() > .55f) a.Flowers(new(x, 2.36f, 0), new(.5f, .4f), 4, variant % 2 == 0 ? Palette.Coral : Palette.Lemon);
        }
        if (tree) a.Tree(new(0, 1.2f, 0), .92f, variant);
    }

    public static void Flowers(this ArenaBuilder a, Vector3 middle, Vector2 spread, int count, uint colour)
    {
        a.Mesh.Of(Surface.Plaster, .05f).Thin().Soft();
        for (int i = 0; i < count; i++)
            a.Mesh.Blob(middle + new Vector3(a.Between(-1, 1) * spread.X, a.Chance() * .12f, a.Between(-1, 1) * spread.Y), new(.12f),
                i % 4 == 3 ? Palette.Cream : colour, i, .05f);
    }

    /// <summary>Leaves hanging over an edge along x.</summary>
    public static void Hanging(this ArenaBuilder a, Vector3 from, float length, int variant, float size = 1)
    {
        a.Mesh.Of(Surface.Plaster, .05f).Thin().Soft();
        for (float x = 0; x < length; x += 1.5f * size)
        {
            if (a.Chance() < .3f) continue;
            float fall = a.Chance();
            var at = from + new Vector3(x, 0, 0);
            a.Mesh.Blob(at, new Vector3(1 + a.Chance() * .4f, .5f + a.Chance() * .2f, .7f) * size, a.Green(), variant * 50 + (int)(x * 3));
            for (int i = 1; i < 1 + fall * 4; i++)
                a.Mesh.Blob(at + new Vector3(a.Between(-.3f, .3f), -i * .62f, .3f) * size, new Vector3(.54f - i * .08f, .46f, .3f) * size,
                    a.Green(), variant + i);
        }
    }

    /// <summary>Climbing plants on a wall that faces z. They don't hang into doorways, where they would block the view.</summary>
    public static void Ivy(this ArenaBuilder a, Vector3 foot, float width, float height, int variant, int count)
    {
        a.Mesh.Of(Surface.Plaster, .05f).Soft();
        for (int strand = 0; strand < count; strand++)
        {
            float x = a.Between(-.5f, .5f) * width, range = a.Between(.35f, 1) * height, lean = a.Between(-.3f, .3f);
            for (float y = .15f; y < range; y += .42f)
            {
                float size = .42f * (1 - .45f * y / height) * a.Between(.8f, 1.15f);
                float across = Math.Clamp(x + lean * y + MathF.Sin(y * 2 + strand) * .16f, -width / 2, width / 2);
                a.Mesh.Blob(foot + new Vector3(across, y, 0), new(size, size * .74f, .2f),
                    a.Green(), variant * 13 + strand, .28f);
            }
        }
    }

    /// <summary>Grass and a few flowers in gaps of the paving.</summary>
    public static void Meadow(this ArenaBuilder a, Vector3 middle, Vector2 radius, int variant)
    {
        var m = a.Mesh.Of(Surface.Plaster, 0);
        m.Patch(middle + new Vector3(0, .035f, 0), radius * 1.12f, Palette.Earth, variant + 1);
        m.Patch(middle + new Vector3(0, .06f, 0), radius, Palette.Grass, variant);
        int tufts = (int)(radius.X * radius.Y * .9f) + 3;
        for (int i = 0; i < tufts; i++)
        {
            float angle = a.Chance() * MathF.Tau, distance = MathF.Sqrt(a.Chance()) * .85f;
            var at = middle + new Vector3(MathF.Cos(angle) * radius.X * distance, .05f, MathF.Sin(angle) * radius.Y * distance);
            a.Tuft(at, a.Between(.5f, .9f));
            if (i % 4 == 0) a.Flowers(at + new Vector3(0, .4f, 0), new(.4f), 3, variant % 2 == 0 ? Palette.Lemon : Palette.Coral);
        }
    }

    public static void Tuft(this ArenaBuilder a, Vector3 foot, float height)
    {
        a.Mesh.Soft();
        for (int i = 0; i < 5; i++)
        {
            using var _ = a.Mesh.Place(foot, i * 72 + foot.X * 50);
            a.Mesh.Sheet(i % 2 == 0 ? Palette.Leaf : Palette.LightLeaf, new(-.09f, 0, .05f), new(.09f, 0, .05f),
                new(0, height, .1f + height * .5f));
        }
    }

    public static void Pot(this ArenaBuilder a, Vector3 foot, float size, uint colour, bool planted = false)
    {
        float s = size * .5f;
        using (a.AsDrawn())
            a.Mesh.Of(Surface.Plaster, .25f).Lathe(foot,
                [(s * .5f, 0), (s * .95f, s * .8f), (s, s * 1.3f), (s * .7f, s * 1.9f), (s * .86f, s * 2.1f), (s * .7f, s * 2.1f),
                    (0, s * 1.9f)], 9, colour);
        if (planted)
            a.Mesh.Of(Surface.Plaster, .05f).Soft()
                .Blob(foot + new Vector3(0, s * 2.7f, 0), new(s * 1.1f, s, s * 1.1f), a.Green(), (int)(foot.X * 9 + foot.Z));
    }
}
