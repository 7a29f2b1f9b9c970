namespace Content.Arenas.Pieces;

/// <summary>One of those that stand side by side along an edge: a house, an arcade, a high house of so many floors, or else a garden wall.</summary>
readonly record struct Front(float Width, HouseStyle? House = null, bool Arcade = false, int Storeys = 0);

static class Rows
{
    /// <summary>An edge of the arena along x, seen from +z: fronts from left to right, stretched to fill it, and a wall that nobody passes.</summary>
    public static void Row(this ArenaBuilder a, float length, int shape, params ReadOnlySpan<Front> fronts)
    {
        float sum = 0, x = -length / 2;
        foreach (var front in fronts) sum += front.Width;
        foreach (var front in fronts)
        {
            float width = front.Width * length / sum;
            if (front.House is { } house) a.House(x + width / 2, width, house, shape);
            else if (front.Storeys > 0) a.HighRise(x + width / 2, width, front.Storeys, shape);
            else if (front.Arcade) a.Arcade(x + width / 2, width, shape);
            else a.GardenWall(x + width / 2, width, shape);
            x += width;
            shape++;
        }
        a.Border(length);
    }
}
