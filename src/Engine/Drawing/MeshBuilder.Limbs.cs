using System.Numerics;

namespace Engine.Drawing;

/// <summary>Cross-section of a limb: height, half width, half depth, forward offset, and weight of the first bone.</summary>
public readonly record struct Ring(float Y, float Width, float Depth, float Forward = 0, float Share = 1);

public sealed partial class MeshBuilder
{
    /// <summary>
    /// Adds a tapered tube along y for bodies and gear, closed at both ends. A squareness of 2 is an ellipse, 4 a rounded square.
    /// Each ring sets the weight of the first bone.
    /// </summary>
    public void Limb(Vector3 origin, int first, int second, uint colour, TintKind tint, float squareness, params ReadOnlySpan<Ring> rings)
    {
        WriteTo(near);
        Limb(origin, first, second, colour, tint, squareness, 12, rings);
        if (IsTooSmall(SizeOf(rings))) return;
        WriteTo(far);
        Limb(origin, first, second, colour, tint, squareness, 6, Simplified(rings, stackalloc Ring[rings.Length]));
    }

    /// <summary>The rings without those that only round an edge.</summary>
    static ReadOnlySpan<Ring> Simplified(ReadOnlySpan<Ring> rings, Span<Ring> simplified)
    {
        int count = 0;
        for (int i = 0; i < rings.Length; i++)
            if (count == 0 || i == rings.Length - 1 || MathF.Abs(rings[i].Y - simplified[count - 1].Y) > .03f)
                simplified[count++] = rings[i];
            else if (rings[i].Width > simplified[count - 1].Width) simplified[count - 1] = rings[i];
        return count > 1 ? simplified[..count] : rings;
    }

    /// <summary>Half the size of the shape that the rings define.</summary>
    static float SizeOf(ReadOnlySpan<Ring> rings)
    {
        float size = MathF.Abs(rings[^1].Y - rings[0].Y) / 2;
        foreach (var ring in rings) size = Math.Max(size, Math.Max(ring.Width, ring.Depth));
        return size;
    }

    void Limb(Vector3 origin, int first, int second, uint colour, TintKind tint, float squareness, int sides, ReadOnlySpan<Ring> rings)
    {
        int start = target.Vertices.Count, count = rings.Length;
        Span<Vector3> positions = stackalloc Vector3[count * sides], normals = stackalloc Vector3[count * sides];
        normals.Clear();
        for (int r = 0; r < count; r++)
            for (int i = 0; i < sides; i++)
            {
                float angle = MathF.Tau * i / sides, x = MathF.Cos(angle), z = MathF.Sin(angle);
                float k = 1 / MathF.Pow(MathF.Pow(MathF.Abs(x), squareness) + MathF.Pow(MathF.Abs(z), squareness), 1 / squareness);
                positions[r * sides + i] = new(x * k * rings[r].Width, rings[r].Y, z * k * rings[r].Depth + rings[r].Forward);
            }
        AddSideNormals(sides, positions, normals, rings);
        for (int r = 0; r < count; r++)
            for (int i = 0; i < sides; i++)
            {
                On(first, second, rings[r].Share, tint);
                var n = normals[r * sides + i];
                Add(origin + positions[r * sides + i], n.LengthSquared() < 1e-12f ? Vector3.UnitY : n, colour);
            }
        for (int r = 0; r + 1 < count; r++)
            for (int i = 0; i < sides; i++)
            {
                uint a = (uint)(start + r * sides + i), b = (uint)(start + r * sides + (i + 1) % sides);
                Quad(a, b, b + (uint)sides, a + (uint)sides);
            }
        Cap(origin, 0, sides, positions, normals, rings, colour, first, second, tint);
        Cap(origin, count - 1, sides, positions, normals, rings, colour, first, second, tint);
    }

    static void AddSideNormals(int sides, Span<Vector3> positions, Span<Vector3> normals, ReadOnlySpan<Ring> rings)
    {
        for (int r = 0; r + 1 < rings.Length; r++)
            for (int i = 0; i < sides; i++)
            {
                int a = r * sides + i, b = r * sides + (i + 1) % sides, c = b + sides, d = a + sides;
                var normal = Vector3.Cross(positions[c] - positions[a], positions[d] - positions[b]);
                var middle = (positions[a] + positions[b] + positions[c] + positions[d]) / 4;
                var axis = new Vector3(0, (rings[r].Y + rings[r + 1].Y) / 2, (rings[r].Forward + rings[r + 1].Forward) / 2);
                if (Vector3.Dot(normal, middle - axis) < 0) normal = -normal;
                normals[a] += normal;
                normals[b] += normal;
                normals[c] += normal;
                normals[d] += normal;
            }
    }

    void Cap(Vector3 origin, int ring, int sides, Span<Vector3> positions, Span<Vector3> normals, ReadOnlySpan<Ring> rings, uint colour,
        int first, int second, TintKind tint)
    {
        On(first, second, rings[ring].Share, tint);
        bool top = rings[ring].Y > rings[rings.Length - 1 - ring].Y;
        var outward = top ? Vector3.UnitY : -Vector3.UnitY;
        uint middle = Add(origin + new Vector3(0, rings[ring].Y, rings[ring].Forward), outward, colour), before = 0;
        for (int i = 0; i <= sides; i++)
        {
            int at = ring * sides + i % sides;
            var side = normals[at].LengthSquared() > 1e-12f ? Vector3.Normalize(normals[at]) : outward;
            uint next = Add(origin + positions[at], Vector3.Normalize(outward + side), colour);
            if (i > 0) Triangle(middle, before, next);
            before = next;
        }
    }
}
