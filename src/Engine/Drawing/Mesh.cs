using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine.Drawing;

/// <summary>
/// 32 bytes for everything that is drawn in 3D. Material bytes of a plain mesh: texture layer, gloss, glow, 255 for what is slight;
/// of a skinned one: first bone, second bone, weight of the first, kind of tint (see <see cref="TintKind"/>).
/// </summary>
[StructLayout(LayoutKind.Sequential)]
public record struct Vertex(Vector3 Position, Vector3 Normal, uint Colour, uint Material);

/// <summary>What a skinned vertex does with the colours of the one who wears it.</summary>
public enum TintKind : byte { None = 0, Glow = 150, Main = 255 }

/// <summary>The layers of the detail texture, which only changes brightness a little.</summary>
public enum Surface : byte { Plaster, Slabs, Metal, Planks, Masonry }

/// <summary>Triangles that never change after they were built; shared by all who show them.</summary>
public sealed class Mesh
{
    public Mesh(Vertex[] vertices, uint[] indices, bool skinned = false)
    {
        (Vertices, Indices, Skinned) = (vertices, indices, skinned);
        if (vertices.Length == 0) return;
        Min = Max = vertices[0].Position;
        foreach (ref readonly var v in vertices.AsSpan())
        {
            Min = Vector3.Min(Min, v.Position);
            Max = Vector3.Max(Max, v.Position);
        }
    }

    public Vertex[] Vertices { get; }
    public uint[] Indices { get; }
    public bool Skinned { get; }
    public Vector3 Min { get; }
    public Vector3 Max { get; }

    /// <summary>The same with fewer triangles, shown where the <see cref="Detail"/> that it lacks would be smaller than a pixel.</summary>
    public Mesh? Far { get; init; }
    public float Detail { get; init; }

    /// <summary>What the renderer keeps for it on the graphics card.</summary>
    public object? Uploaded;
}
