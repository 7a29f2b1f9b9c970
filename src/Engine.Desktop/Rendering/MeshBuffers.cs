using Engine.Drawing;
using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>A mesh on the graphics card, sent there when it is first drawn.</summary>
public sealed unsafe class MeshBuffers
{
    public const int InstanceFloats = 16;                          // three rows of the matrix, then the tint

    MeshBuffers(uint vertexArray, uint indices) => (VertexArray, Indices) = (vertexArray, indices);

    public uint VertexArray { get; }
    public uint Indices { get; }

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
        for (uint i = 4; i < 8 && !mesh.Skinned; i++)
        {
            gl.EnableVertexAttribArray(i);
            gl.VertexAttribDivisor(i, 1);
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

    /// <summary>Draws so many instances whose data begins there in the bound buffer.</summary>
    public void Draw(GL gl, int firstInstance, int count)
    {
        gl.BindVertexArray(VertexArray);
        for (uint i = 0; i < 4; i++)
            gl.VertexAttribPointer(4 + i, 4, VertexAttribPointerType.Float, false, InstanceFloats * 4,
                (void*)((firstInstance * InstanceFloats + i * 4) * 4));
        gl.DrawElementsInstanced(PrimitiveType.Triangles, Indices, DrawElementsType.UnsignedInt, null, (uint)count);
    }

    public void DrawSkinned(GL gl, int count)
    {
        gl.BindVertexArray(VertexArray);
        gl.DrawElementsInstanced(PrimitiveType.Triangles, Indices, DrawElementsType.UnsignedInt, null, (uint)count);
    }
}
