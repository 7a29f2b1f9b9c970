using System.Numerics;

namespace Engine.Drawing;

public sealed partial class MeshBuilder
{
    /// <summary>
    /// Adds a plate with any outline, seen from its left side as (forward, up) points. Edges are bevelled like those of a box and
    /// look round where the outline bends only slightly.
    /// </summary>
    public void Slab(float thickness, float bevel, uint colour, params ReadOnlySpan<(float Ahead, float Up)> outline)
    {
        int n = outline.Length;
        Span<Vector2> outer = stackalloc Vector2[n], inner = stackalloc Vector2[n], sides = stackalloc Vector2[n];
        float area = 0;
        for (int i = 0; i < n; i++)
        {
            var (a, b) = (outline[i], outline[(i + 1) % n]);
            area += a.Ahead * b.Up - b.Ahead * a.Up;
        }
        for (int i = 0; i < n; i++) outer[area > 0 ? i : n - 1 - i] = new(outline[i].Ahead, outline[i].Up);
        for (int i = 0; i < n; i++)
        {
            var along = Vector2.Normalize(outer[(i + 1) % n] - outer[i]);
            sides[i] = new(along.Y, -along.X);                    // outwards, because the outline is counterclockwise
        }
        for (int i = 0; i < n; i++)
        {
            Vector2 before = sides[(i + n - 1) % n], after = sides[i];
            inner[i] = outer[i] - (before + after) * (bevel / Math.Max(.35f, 1 + Vector2.Dot(before, after)));
        }
        WriteTo(near);
        Slab(thickness / 2, bevel, colour, outer, inner, sides);
        WriteTo(far);
        Slab(thickness / 2, 0, colour, outer, outer, sides);
    }

    void Slab(float half, float bevel, uint colour, ReadOnlySpan<Vector2> outer, ReadOnlySpan<Vector2> inner, ReadOnlySpan<Vector2> sides)
    {
        const float round = .8f;                                  // adjacent edges whose normals are closer than this are smoothed
        int n = outer.Length;
        Span<uint> left = stackalloc uint[n], right = stackalloc uint[n];
        for (int i = 0; i < n; i++)
        {
            left[i] = Add(new(-half, inner[i].Y, inner[i].X), -Vector3.UnitX, colour);
            right[i] = Add(new(half, inner[i].Y, inner[i].X), Vector3.UnitX, colour);
        }
        Fill(inner, left);
        Fill(inner, right);
        for (int i = 0; i < n; i++)
        {
            int next = (i + 1) % n;
            Vector2 own = sides[i], before = sides[(i + n - 1) % n], after = sides[next];
            var start = Normal(Vector2.Dot(own, before) > round ? own + before : own);
            var end = Normal(Vector2.Dot(own, after) > round ? own + after : own);
            float wall = half - bevel;
            uint a = Add(new(-wall, outer[i].Y, outer[i].X), start, colour), b = Add(new(-wall, outer[next].Y, outer[next].X), end, colour);
            uint c = Add(new(wall, outer[next].Y, outer[next].X), end, colour), d = Add(new(wall, outer[i].Y, outer[i].X), start, colour);
            Quad(a, b, c, d);
            if (bevel <= 0) continue;
            Quad(left[i], left[next], b, a);
            Quad(right[i], right[next], c, d);
        }

        static Vector3 Normal(Vector2 side) => Vector3.Normalize(new(0, side.Y, side.X));
    }

    /// <summary>Triangulates a counterclockwise outline by ear clipping.</summary>
    void Fill(ReadOnlySpan<Vector2> outline, ReadOnlySpan<uint> corners)
    {
        Span<int> left = stackalloc int[outline.Length];
        for (int i = 0; i < left.Length; i++) left[i] = i;
        int count = left.Length, misses = 0;
        for (int i = 0; count > 2 && misses <= count; i = (i + 1) % count)
        {
            int a = left[(i + count - 1) % count], b = left[i], c = left[(i + 1) % count];
            if (!IsEar(outline, left[..count], a, b, c))
            {
                misses++;
                continue;
            }
            Triangle(corners[a], corners[b], corners[c]);
            left[(i + 1)..count].CopyTo(left[i..]);
            count--;
            misses = 0;
            if (i == count) i = count - 1;
        }
    }

    static bool IsEar(ReadOnlySpan<Vector2> outline, ReadOnlySpan<int> left, int a, int b, int c)
    {
        Vector2 p = outline[a], q = outline[b], r = outline[c];
        if (Cross(q - p, r - q) <= 0) return false;
        foreach (int other in left)
        {
            if (other == a || other == b || other == c) continue;
            var at = outline[other];
            if (Cross(q - p, at - p) >= 0 && Cross(r - q, at - q) >= 0 && Cross(p - r, at - r) >= 0) return false;
        }
        return true;

        static float Cross(Vector2 u, Vector2 v) => u.X * v.Y - u.Y * v.X;
    }
}
