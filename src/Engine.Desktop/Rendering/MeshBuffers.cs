using System.Numerics;
using Engine.Drawing;
using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>Instance data: rows of the matrix, then the tint and whether it has an outline.</summary>
record struct Instance(Vector4 X, Vector4 Y, Vector4 Z, Vector4 Tint)
{
    public Instance(in Matrix4x4 m, Vector4 tint)
        : this(new(m.M11, m.M21, m.M31, m.M41), new(m.M12, m.M22, m.M32, m.M42), new(m.M13, m.M23, m.M33, m.M43), tint) { }
}

/// <summary>A mesh in GPU memory, uploaded when it is first drawn.</summary>
sealed unsafe class MeshBuffers
{
    const int FirstInstanceAttribute = 4;
    readonly uint vertexArray, indices;

    MeshBuffers(uint vertexArray, uint indices) => (this.vertexArray, this.indices) = (vertexArray, indices);

    public static MeshBuffers Of(GL gl, Mesh mesh)
    {
        if (mesh.Uploaded is MeshBuffers known) return known;
        uint array = gl.GenVertexArray();
        gl.BindVertexArray(array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, gl.GenBuffer());
        gl.BufferData<Vertex>(BufferTargetARB.ArrayBuffer, mesh.Vertices, BufferUsageARB.StaticDraw);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, gl.GenBuffer());
        gl.BufferData<uint>(BufferTargetARB.ElementArrayBuffer, mesh.Indices, BufferUsageARB.StaticDraw);
        Attribute(gl, 0, 3, VertexAttribPointerType.Float, false, 0);
        Attribute(gl, 1, 3, VertexAttribPointerType.Float, false, 12);
        Attribute(gl, 2, 4, VertexAttribPointerType.UnsignedByte, true, 24);
        Attribute(gl, 3, 4, VertexAttribPointerType.UnsignedByte, false, 28);
        for (uint i = 0; i < 4 && !mesh.Skinned; i++)
        {
            gl.EnableVertexAttribArray(FirstInstanceAttribute + i);
            gl.VertexAttribDivisor(FirstInstanceAttribute + i, 1);
        }
        var made = new MeshBuffers(array, (uint)mesh.Indices.Length);
        mesh.Uploaded = made;
        return made;
    }

    static void Attribute(GL gl, uint index, int size, VertexAttribPointerType type, bool normalised, int offset)
    {
        gl.EnableVertexAttribArray(index);
        gl.VertexAttribPointer(index, size, type, normalised, (uint)sizeof(Vertex), (void*)offset);
    }

    /// <summary>Draws a range of instances from the buffer that is bound.</summary>
    public void Draw(GL gl, int firstInstance, int count)
    {
        gl.BindVertexArray(vertexArray);
        for (uint i = 0; i < 4; i++)
            gl.VertexAttribPointer(FirstInstanceAttribute + i, 4, VertexAttribPointerType.Float, false, (uint)sizeof(Instance),
                (void*)(firstInstance * sizeof(Instance) + i * sizeof(Vector4)));
        gl.DrawElementsInstanced(PrimitiveType.Triangles, indices, DrawElementsType.UnsignedInt, null, (uint)count);
    }

    public void DrawSkinned(GL gl, int count)
    {
        gl.BindVertexArray(vertexArray);
        gl.DrawElementsInstanced(PrimitiveType.Triangles, indices, DrawElementsType.UnsignedInt, null, (uint)count);
    }
}
