using System.Numerics;

namespace Engine.Drawing;

/// <summary>One ring of a limb: its height, half width and half depth, how far forward, and the first bone's share.</summary>
public readonly record struct Ring(float Y, float Width, float Depth, float Forward = 0, float Share = 1);

public sealed partial class MeshBuilder
{
    const int Sides = 12;

    /// <summary>
    /// A tapered tube along y for bodies and gear, closed at both ends. Squareness 2 is an ellipse, 4 a rounded square. Each
    /// ring says how much of it the first bone carries.
    /// </summary>
    public void Limb(Vector3 origin, int first, int second, uint colour, TintKind tint, float squareness, params ReadOnlySpan<Ring> rings)
    {
        int start = vertices.Count, count = rings.Length;
        Span<Vector3> places = stackalloc Vector3[count * Sides], normals = stackalloc Vector3[count * Sides];
        normals.Clear();
        for (int r = 0; r < count; r++)
            for (int i = 0; i < Sides; i++)
            {
                float angle = MathF.Tau * i / Sides, x = MathF.Cos(angle), z = MathF.Sin(angle);
                float k = 1 / MathF.Pow(MathF.Pow(MathF.Abs(x), squareness) + MathF.Pow(MathF.Abs(z), squareness), 1 / squareness);
                places[r * Sides + i] = new(x * k * rings[r].Width, rings[r].Y, z * k * rings[r].Depth + rings[r].Forward);
            }
        AddSideNormals(places, normals, rings);
        for (int r = 0; r < count; r++)
            for (int i = 0; i < Sides; i++)
            {
                On(first, second, rings[r].Share, tint);
                var n = normals[r * Sides + i];
                Add(origin + places[r * Sides + i], n.LengthSquared() < 1e-12f ? Vector3.UnitY : n, colour);
            }
        for (int r = 0; r + 1 < count; r++)
            for (int i = 0; i < Sides; i++)
            {
                uint a = (uint)(start + r * Sides + i), b = (uint)(start + r * Sides + (i + 1) % Sides);
                Quad(a, b, b + Sides, a + Sides);
            }
        Close(origin, 0, places, normals, rings, colour, first, second, tint);
        Close(origin, count - 1, places, normals, rings, colour, first, second, tint);
    }

    static void AddSideNormals(Span<Vector3> places, Span<Vector3> normals, ReadOnlySpan<Ring> rings)
    {
        for (int r = 0; r + 1 < rings.Length; r++)
            for (int i = 0; i < Sides; i++)
            {
                int a = r * Sides + i, b = r * Sides + (i + 1) % Sides, c = b + Sides, d = a + Sides;
                var normal = Vector3.Cross(places[c] - places[a], places[d] - places[b]);
                var middle = (places[a] + places[b] + places[c] + places[d]) / 4;
                var axis = new Vector3(0, (rings[r].Y + rings[r + 1].Y) / 2, (rings[r].Forward + rings[r + 1].Forward) / 2);
                if (Vector3.Dot(normal, middle - axis) < 0) normal = -normal;
                normals[a] += normal;
                normals[b] += normal;
                normals[c] += normal;
                normals[d] += normal;
            }
    }

    void Close(Vector3 origin, int ring, Span<Vector3> places, Span<Vector3> normals, ReadOnlySpan<Ring> rings, uint colour, int first, int second, TintKind tint)
    {
        On(first, second, rings[ring].Share, tint);
        bool top = rings[ring].Y > rings[rings.Length - 1 - ring].Y;
        var outward = top ? Vector3.UnitY : -Vector3.UnitY;
        uint middle = Add(origin + new Vector3(0, rings[ring].Y, rings[ring].Forward), outward, colour), before = 0;
        for (int i = 0; i <= Sides; i++)
        {
            int at = ring * Sides + i % Sides;
            var side = normals[at].LengthSquared() > 1e-12f ? Vector3.Normalize(normals[at]) : outward;
            uint next = Add(origin + places[at], Vector3.Normalize(outward + side), colour);
            if (i > 0) Triangle(middle, before, next);
            before = next;
        }
    }
}
