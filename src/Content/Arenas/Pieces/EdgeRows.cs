using System.Numerics;

namespace Content.Arenas.Pieces;

/// <summary>Builds one of the fronts along an edge, seen from +z with its front at z = 0.</summary>
delegate void FrontBuilder(ArenaBuilder a, float x, float width, int variant);

readonly record struct Front(float Width, FrontBuilder Build)
{
    public static Front House(float width, HouseStyle style) => new(width, (a, x, w, variant) => a.House(x, w, style, variant));
    public static Front HighRise(float width, int storeys) => new(width, (a, x, w, variant) => a.HighRise(x, w, storeys, variant));
    public static Front Arcade(float width) => new(width, Edges.Arcade);
    public static Front Garden(float width) => new(width, Edges.GardenWall);
}

static class EdgeRows
{
    /// <summary>An edge of the arena: fronts side by side along x, stretched to fill it, and an impassable wall.</summary>
    public static void Row(this ArenaBuilder a, float length, int variant, params ReadOnlySpan<Front> fronts)
    {
        float sum = 0, x = -length / 2;
        foreach (var front in fronts) sum += front.Width;
        foreach (var front in fronts)
        {
            float width = front.Width * length / sum;
            front.Build(a, x + width / 2, width, variant++);
            x += width;
        }
        a.Border(length);
    }

    /// <summary>The northern edge, with space for the gate in the middle.</summary>
    public static void NorthRows(this ArenaBuilder a, Vector2 half, Front[] west, Front[] east)
    {
        float part = half.X - Gates.Width / 2 - Gates.Pier;
        using (a.At(-half.X + part / 2, half.Y, 180)) a.Row(part, 1, west);
        using (a.At(half.X - part / 2, half.Y, 180)) a.Row(part, 4, east);
    }

    /// <summary>The other three edges.</summary>
    public static void OtherRows(this ArenaBuilder a, Vector2 half, Front[] south, Front[] west, Front[] east)
    {
        using (a.At(0, -half.Y)) a.Row(half.X * 2, 2, south);
        using (a.At(-half.X, 0, 90)) a.Row(half.Y * 2, 6, west);
        using (a.At(half.X, 0, -90)) a.Row(half.Y * 2, 3, east);
    }
}
