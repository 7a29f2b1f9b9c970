using System.Numerics;

namespace Engine.Drawing;

public sealed partial class MeshBuilder
{
    /// <summary>Adds a thin two-sided polygon with coplanar corners, for flags, leaves and grass.</summary>
    public void Sheet(uint colour, params ReadOnlySpan<Vector3> corners)
    {
        var normal = Vector3.Normalize(Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]));
        WriteTo(near);
        Flat(normal, colour, corners);
        Flat(-normal, colour, corners);
        var (min, max) = (corners[0], corners[0]);
        foreach (var c in corners) (min, max) = (Vector3.Min(min, c), Vector3.Max(max, c));
        if (IsTooSmall(Vector3.Distance(min, max) / 6)) return;
        WriteTo(far);
        Flat(normal, colour, corners);
        Flat(-normal, colour, corners);
    }

    /// <summary>
    /// Paints a rectangle right in front of a surface that faces z, turned by an angle in degrees. It is only visible from the front.
    /// </summary>
    public void Paint(Vector3 middle, Vector2 size, uint colour, float roll = 0)
    {
        var (sine, cosine) = MathF.SinCos(roll * Rotations.Degree);
        Vector3 across = new Vector3(cosine, sine, 0) * (size.X / 2), up = new Vector3(-sine, cosine, 0) * (size.Y / 2);
        foreach (var version in versions)
        {
            WriteTo(version);                                     // without its short strokes, a letter would look like another
            Flat(Vector3.UnitZ, colour, middle - across - up, middle + across - up, middle + across + up, middle - across + up);
        }
    }

    /// <summary>Adds a flat ring segment on the ground between two angles in degrees. An inner radius of 0 makes a pie slice.</summary>
    public void Sector(Vector3 middle, float inner, float outer, float from, float to, uint colour)
    {
        foreach (var version in versions)
        {
            WriteTo(version);
            int parts = Math.Max(1, (int)MathF.Ceiling((to - from) / (version == near ? 7.5f : 15)));
            for (int i = 0; i < parts; i++)
            {
                Vector3 a = Along(from + (to - from) * i / parts), b = Along(from + (to - from) * (i + 1) / parts);
                if (inner > 0) Flat(Vector3.UnitY, colour, middle + a * inner, middle + a * outer, middle + b * outer, middle + b * inner);
                else Flat(Vector3.UnitY, colour, middle, middle + a * outer, middle + b * outer);
            }
        }
        static Vector3 Along(float angle) => new(MathF.Sin(angle * Rotations.Degree), 0, MathF.Cos(angle * Rotations.Degree));
    }

    /// <summary>Adds an uneven flat patch, such as grass or bare earth.</summary>
    public void Patch(Vector3 middle, Vector2 radius, uint colour, int seed, float roughness = .22f)
    {
        const int corners = 11;
        var own = new Random(seed);
        Span<Vector3> edge = stackalloc Vector3[corners];
        for (int i = 0; i < corners; i++)
        {
            float angle = MathF.Tau * i / corners, distance = 1 + (own.NextSingle() - .5f) * 2 * roughness;
            edge[i] = middle + new Vector3(MathF.Cos(angle) * radius.X, 0, MathF.Sin(angle) * radius.Y) * distance;
        }
        foreach (var version in versions)
        {
            WriteTo(version);
            for (int i = 0; i < corners; i++) Flat(Vector3.UnitY, colour, middle, edge[i], edge[(i + 1) % corners]);
        }
    }

    /// <summary>
    /// Adds a block with an arched opening below, for doors, windows and bridges. It is centred in x on the opening's springing
    /// line. Crown is the rise of the opening, top the height of the block.
    /// </summary>
    public void Arch(Vector3 springing, float halfWidth, float crown, float top, float depth, uint colour)
    {
        using var _ = Place(springing);
        colour = Colour.Shade(colour, 1 + (random.NextSingle() - .5f) * .1f);
        foreach (var version in versions)
        {
            WriteTo(version);
            int parts = version == near ? 10 : 4;
            float z = depth / 2;
            for (int i = 0; i < parts; i++)
            {
                Vector3 a = On(i), b = On(i + 1), deep = new(0, 0, z);
                foreach (float side in (ReadOnlySpan<float>)[-1, 1])
                    Flat(Vector3.UnitZ * side, colour, a + deep * side, b + deep * side, new(b.X, top, z * side), new(a.X, top, z * side));
                Quad(Add(a - deep, Inward(i), colour), Add(b - deep, Inward(i + 1), colour), Add(b + deep, Inward(i + 1), colour),
                    Add(a + deep, Inward(i), colour));
            }
            Flat(Vector3.UnitY, colour, new(-halfWidth, top, -z), new(halfWidth, top, -z), new(halfWidth, top, z), new(-halfWidth, top, z));
            foreach (float x in (ReadOnlySpan<float>)[-halfWidth, halfWidth]) // mostly hidden, but they stop bullets from the side
                Flat(Vector3.UnitX * x, colour, new(x, 0, -z), new(x, 0, z), new(x, top, z), new(x, top, -z));
            Vector3 On(int i) => new(-MathF.Cos(MathF.PI * i / parts) * halfWidth, MathF.Sin(MathF.PI * i / parts) * crown, 0);
            Vector3 Inward(int i) => new(MathF.Cos(MathF.PI * i / parts) / halfWidth, -MathF.Sin(MathF.PI * i / parts) / crown, 0);
        }
    }
}
