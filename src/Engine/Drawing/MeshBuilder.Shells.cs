using System.Numerics;

namespace Engine.Drawing;

/// <summary>Hard shells with flat faces, such as armour.</summary>
public sealed partial class MeshBuilder
{
    /// <summary>
    /// Adds a hard shell around a body part: like a limb, but with flat faces and sharp edges. With an even number of sides, one
    /// face points forward.
    /// </summary>
    public void Shell(Vector3 origin, int bone, uint colour, TintKind tint, float squareness, int sides, params ReadOnlySpan<Ring> rings)
    {
        WriteTo(near);
        ShellOnce(origin, bone, colour, tint, squareness, sides, rings);
        if (IsTooSmall(SizeOf(rings))) return;
        WriteTo(far);
        ShellOnce(origin, bone, colour, tint, squareness, Math.Max(5, sides * 2 / 3), Simplified(rings, stackalloc Ring[rings.Length]));
    }

    void ShellOnce(Vector3 origin, int bone, uint colour, TintKind tint, float squareness, int sides, ReadOnlySpan<Ring> rings)
    {
        const float soft = .22f;                                  // slightly rounded normals, so that light varies across faces
        Span<Vector3> lower = stackalloc Vector3[sides], upper = stackalloc Vector3[sides];
        On(bone, tint);
        for (int r = 0; r + 1 < rings.Length; r++)
        {
            Around(lower, squareness, rings[r]);
            Around(upper, squareness, rings[r + 1]);
            var middle = new Vector3(0, (rings[r].Y + rings[r + 1].Y) / 2, (rings[r].Forward + rings[r + 1].Forward) / 2);
            for (int i = 0; i < sides; i++)
            {
                int next = (i + 1) % sides;
                Vector3 a = lower[i], b = lower[next], c = upper[next], d = upper[i];
                var face = Vector3.Normalize(Vector3.Cross(c - a, d - b) + new Vector3(0, 1e-7f, 0));
                if (Vector3.Dot(face, (a + b + c + d) / 4 - middle) < 0) face = -face;
                uint Corner(Vector3 at) => Add(origin + at, Vector3.Lerp(face, Vector3.Normalize(at - middle), soft), colour);
                Quad(Corner(a), Corner(b), Corner(c), Corner(d));
            }
        }
        Around(lower, squareness, rings[0]);
        Around(upper, squareness, rings[^1]);
        bool rises = rings[^1].Y > rings[0].Y;
        CapShell(origin, lower, rises ? -Vector3.UnitY : Vector3.UnitY, colour);
        CapShell(origin, upper, rises ? Vector3.UnitY : -Vector3.UnitY, colour);
    }

    /// <summary>
    /// Adds a raised panel over some faces of a shell, such as a visor or an armour plate. Face 0 is in front; positive numbers
    /// go right, negative left.
    /// </summary>
    public void Panel(Vector3 origin, int bone, uint colour, TintKind tint, float squareness, int sides, int from, int to, float height,
        params ReadOnlySpan<Ring> rings)
    {
        Span<Vector3> outer = stackalloc Vector3[sides], inner = stackalloc Vector3[sides], outerNext = stackalloc Vector3[sides],
            innerNext = stackalloc Vector3[sides];
        foreach (var version in versions)
        {
            if (version == far && IsTooSmall(SizeOf(rings))) break;
            WriteTo(version);
            On(bone, tint);
            for (int r = 0; r + 1 < rings.Length; r++)
            {
                Around(outer, squareness, Grown(rings[r], height));
                Around(inner, squareness, Grown(rings[r], -.02f));
                Around(outerNext, squareness, Grown(rings[r + 1], height));
                Around(innerNext, squareness, Grown(rings[r + 1], -.02f));
                for (int i = from; i <= to; i++)
                {
                    int a = (i - 1 + sides) % sides, b = (i + sides) % sides;
                    Vector3 out1 = (outer[a] + outer[b]) / 2, aside = Vector3.Normalize(outer[b] - outer[a]);
                    var facing = Vector3.Cross(outerNext[b] - outer[a], outerNext[a] - outer[b]);
                    Face(origin, Vector3.Dot(facing, out1 with { Y = 0 }) < 0 ? -facing : facing, colour, outer[a], outer[b], outerNext[b],
                        outerNext[a]);
                    if (version == far) continue;                 // its edges are too thin to be visible
                    if (i == from) Face(origin, -aside, colour, outer[a], inner[a], innerNext[a], outerNext[a]);
                    if (i == to) Face(origin, aside, colour, outer[b], inner[b], innerNext[b], outerNext[b]);
                    if (r == 0) Face(origin, -Vector3.UnitY, colour, outer[a], outer[b], inner[b], inner[a]);
                    if (r == rings.Length - 2) Face(origin, Vector3.UnitY, colour, outerNext[a], outerNext[b], innerNext[b], innerNext[a]);
                }
            }
        }

        static Ring Grown(Ring ring, float by) => ring with { Width = ring.Width + by, Depth = ring.Depth + by };
    }

    void Face(Vector3 origin, Vector3 facing, uint colour, Vector3 a, Vector3 b, Vector3 c, Vector3 d) =>
        Quad(Add(origin + a, facing, colour), Add(origin + b, facing, colour), Add(origin + c, facing, colour),
            Add(origin + d, facing, colour));

    static void Around(Span<Vector3> positions, float squareness, in Ring ring)
    {
        for (int i = 0; i < positions.Length; i++)
        {
            float angle = MathF.Tau * (i + .5f) / positions.Length, x = MathF.Sin(angle), z = MathF.Cos(angle);
            float k = 1 / MathF.Pow(MathF.Pow(MathF.Abs(x), squareness) + MathF.Pow(MathF.Abs(z), squareness), 1 / squareness);
            positions[i] = new(x * k * ring.Width, ring.Y, z * k * ring.Depth + ring.Forward);
        }
    }

    void CapShell(Vector3 origin, ReadOnlySpan<Vector3> outline, Vector3 facing, uint colour)
    {
        uint first = Add(origin + outline[0], facing, colour), before = Add(origin + outline[1], facing, colour);
        for (int i = 2; i < outline.Length; i++)
        {
            uint next = Add(origin + outline[i], facing, colour);
            Triangle(first, before, next);
            before = next;
        }
    }
}
