using System.Numerics;

namespace Engine.Drawing;

/// <summary>
/// Builds meshes from rounded boxes, ramps, turned shapes, blobs and limbs. Triangles follow their normals, so that callers
/// need not care for the order of corners. Everything is placed through <see cref="Place"/>.
/// </summary>
public sealed partial class MeshBuilder(int seed = 7)
{
    readonly List<Vertex> vertices = [];
    readonly List<uint> indices = [];
    readonly Random random = new(seed);
    Matrix4x4 place = Matrix4x4.Identity;
    uint material;

    public int Triangles => indices.Count / 3;

    public Mesh Build(bool skinned = false) => new([.. vertices], [.. indices], skinned);

    /// <summary>The same in pieces that each cover one square of the ground, so that what lies outside a picture is not drawn.</summary>
    public Mesh[] BuildChunks(float side)
    {
        var chunks = new Dictionary<(int, int), (List<Vertex> Vertices, List<uint> Indices, Dictionary<uint, uint> Moved)>();
        for (int i = 0; i < indices.Count; i += 3)
        {
            var at = vertices[(int)indices[i]].Position / side;
            var key = ((int)MathF.Floor(at.X), (int)MathF.Floor(at.Z));
            if (!chunks.TryGetValue(key, out var chunk)) chunks[key] = chunk = ([], [], []);
            for (int k = i; k < i + 3; k++)
            {
                if (!chunk.Moved.TryGetValue(indices[k], out uint there))
                {
                    chunk.Moved[indices[k]] = there = (uint)chunk.Vertices.Count;
                    chunk.Vertices.Add(vertices[(int)indices[k]]);
                }
                chunk.Indices.Add(there);
            }
        }
        return [.. chunks.Values.Select(c => new Mesh([.. c.Vertices], [.. c.Indices]))];
    }

    /// <summary>What follows is put there until the result is disposed. Places may be nested.</summary>
    public Placed Place(Vector3 position, float yaw = 0, float scale = 1) =>
        Place(Matrix4x4.CreateScale(scale) * Matrix4x4.CreateRotationY(yaw * Turn.Degrees) * Matrix4x4.CreateTranslation(position));

    public Placed Place(Matrix4x4 matrix)
    {
        var before = place;
        place = matrix * place;
        return new Placed(this, before);
    }

    public readonly ref struct Placed(MeshBuilder builder, Matrix4x4 before)
    {
        public void Dispose() => builder.place = before;
    }

    /// <summary>What the following shapes are made of; gloss and glow from 0 to 1.</summary>
    public MeshBuilder Of(Surface surface, float gloss = .1f, float glow = 0)
    {
        material = (uint)surface | (uint)(gloss * 255) << 8 | (uint)(glow * 255) << 16;
        return this;
    }

    /// <summary>Which bones carry the following shapes, and whose colour they take.</summary>
    public MeshBuilder On(int bone, TintKind tint = TintKind.None) => On(bone, bone, 1, tint);

    MeshBuilder On(int first, int second, float share, TintKind tint)
    {
        material = (uint)first | (uint)second << 8 | (uint)(Math.Clamp(share, 0, 1) * 255) << 16 | (uint)tint << 24;
        return this;
    }

    uint Add(Vector3 position, Vector3 normal, uint colour)
    {
        vertices.Add(new(Vector3.Transform(position, place), Vector3.Normalize(Vector3.TransformNormal(normal, place)), colour, material));
        return (uint)vertices.Count - 1;
    }

    void Triangle(uint a, uint b, uint c)
    {
        Vertex va = vertices[(int)a], vb = vertices[(int)b], vc = vertices[(int)c];
        var facing = Vector3.Cross(vb.Position - va.Position, vc.Position - va.Position);
        if (Vector3.Dot(facing, va.Normal + vb.Normal + vc.Normal) < 0) (b, c) = (c, b);
        indices.Add(a);
        indices.Add(b);
        indices.Add(c);
    }

    void Quad(uint a, uint b, uint c, uint d) { Triangle(a, b, c); Triangle(a, c, d); }

    /// <summary>Adds a finished mesh once more at the present place.</summary>
    public void Copy(Mesh mesh)
    {
        uint first = (uint)vertices.Count;
        foreach (ref readonly var v in mesh.Vertices.AsSpan())
            vertices.Add(v with
            {
                Position = Vector3.Transform(v.Position, place),
                Normal = Vector3.Normalize(Vector3.TransformNormal(v.Normal, place)),
            });
        foreach (uint i in mesh.Indices) indices.Add(first + i);
    }
}
