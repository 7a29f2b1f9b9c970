namespace Content.Arenas.Pieces;

/// <summary>Builds one of those that stand side by side along an edge: seen from +z, with its front at z = 0, about a middle.</summary>
delegate void FrontBuilder(ArenaBuilder a, float x, float width, int shape);

readonly record struct Front(float Width, FrontBuilder Build)
{
    public static Front House(float width, HouseStyle style) => new(width, (a, x, wide, shape) => a.House(x, wide, style, shape));
    public static Front HighRise(float width, int storeys) => new(width, (a, x, wide, shape) => a.HighRise(x, wide, storeys, shape));
    public static Front Arcade(float width) => new(width, Edges.Arcade);
    public static Front Garden(float width) => new(width, Edges.GardenWall);
}

static class Rows
{
    /// <summary>
    /// An edge of the arena: fronts one after the other along x, stretched to fill it, and a wall that nobody passes.
    /// </summary>
    public static void Row(this ArenaBuilder a, float length, int shape, params ReadOnlySpan<Front> fronts)
    {
        float sum = 0, x = -length / 2;
        foreach (var front in fronts) sum += front.Width;
        foreach (var front in fronts)
        {
            float width = front.Width * length / sum;
            front.Build(a, x + width / 2, width, shape++);
            x += width;
        }
        a.Border(length);
    }
}
