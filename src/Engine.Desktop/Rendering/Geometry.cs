using System.Numerics;
using Engine.Drawing;
using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>
/// What one eye sees, gathered so that equal meshes are drawn together: plain ones as instances, skinned ones with their
/// bones in a buffer texture. All arrays are kept from frame to frame.
/// </summary>
public sealed unsafe class Geometry
{
    sealed class Batch(Mesh mesh)
    {
        public readonly Mesh Mesh = mesh;
        public readonly List<View> Views = [];
    }

    readonly GL gl;
    readonly Dictionary<Mesh, Batch> known = [];
    readonly List<Batch> plain = [], skinned = [];
    readonly uint instanceBuffer, boneBuffer, boneTexture;
    float[] instances = new float[256 * MeshBuffers.InstanceFloats];
    Vector4[] bones = new Vector4[16 * 64];
    readonly Vector4[] planes = new Vector4[6];

    public Geometry(GL gl)
    {
        this.gl = gl;
        instanceBuffer = gl.GenBuffer();
        boneBuffer = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.TextureBuffer, boneBuffer);
        gl.BufferData(BufferTargetARB.TextureBuffer, 16, null, BufferUsageARB.StreamDraw);
        boneTexture = gl.GenTexture();
        gl.BindTexture(TextureTarget.TextureBuffer, boneTexture);
        gl.TexBuffer(TextureTarget.TextureBuffer, SizedInternalFormat.Rgba32f, boneBuffer);
    }

    public int Draws { get; set; }

    public enum Casters { None, Static, Moving }

    /// <summary>What a camera sees; or, for a shadow map, what casts shadows.</summary>
    public void Gather(List<View> views, uint mask, in Matrix4x4 viewProjection, Casters casters = Casters.None)
    {
        foreach (var b in plain) b.Views.Clear();
        foreach (var b in skinned) b.Views.Clear();
        plain.Clear();
        skinned.Clear();
        if (casters == Casters.None) SetPlanes(viewProjection);
        foreach (var view in views)
        {
            if ((mask >> view.Object.Layer & 1) == 0) continue;
            if (casters != Casters.None && (!view.CastsShadow || casters == Casters.Static != view is MeshView { Static: true })) continue;
            if (view is MeshView { Mesh: { } mesh } plainView)
            {
                if (casters == Casters.None && !Sees(plainView, mesh)) continue;
                Put(mesh, view, plain);
            }
            else if (view is SkinView skin && (casters != Casters.None || Sees(skin.Bones[0].Translation, 5))) Put(skin.Mesh, view, skinned);
        }
        FillInstances();
        FillBones();
    }

    void Put(Mesh mesh, View view, List<Batch> list)
    {
        if (!known.TryGetValue(mesh, out var batch)) known[mesh] = batch = new Batch(mesh);
        if (batch.Views.Count == 0) list.Add(batch);
        batch.Views.Add(view);
    }

    void FillInstances()
    {
        int count = 0;
        foreach (var batch in plain) count += batch.Views.Count;
        if (count == 0) return;
        if (instances.Length < count * MeshBuffers.InstanceFloats) instances = new float[count * 2 * MeshBuffers.InstanceFloats];
        int at = 0;
        foreach (var batch in plain)
            foreach (var view in batch.Views)
            {
                var m = view.Object.Matrix;
                var tint = ((MeshView)view).Tint;
                ReadOnlySpan<float> row = [m.M11, m.M21, m.M31, m.M41, m.M12, m.M22, m.M32, m.M42, m.M13, m.M23, m.M33, m.M43, tint.X, tint.Y, tint.Z, 1];
                row.CopyTo(instances.AsSpan(at));
                at += MeshBuffers.InstanceFloats;
            }
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, instanceBuffer);
        fixed (float* p = instances) gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(at * 4), p, BufferUsageARB.StreamDraw);
    }

    static int Stride(SkinView body) => body.Bones.Length * 3 + 1;

    void FillBones()
    {
        int at = 0;
        foreach (var batch in skinned)
            foreach (var view in batch.Views)
            {
                var body = (SkinView)view;
                int stride = Stride(body);
                if (bones.Length < at + stride) Array.Resize(ref bones, Math.Max(bones.Length * 2, at + stride));
                foreach (ref readonly var m in body.Bones.AsSpan())
                {
                    bones[at++] = new(m.M11, m.M21, m.M31, m.M41);
                    bones[at++] = new(m.M12, m.M22, m.M32, m.M42);
                    bones[at++] = new(m.M13, m.M23, m.M33, m.M43);
                }
                bones[at++] = new(body.Tint, body.Flash);
            }
        if (at == 0) return;
        gl.BindBuffer(BufferTargetARB.TextureBuffer, boneBuffer);
        fixed (Vector4* p = bones) gl.BufferData(BufferTargetARB.TextureBuffer, (nuint)(at * 16), p, BufferUsageARB.StreamDraw);
    }

    /// <summary>Draws what was gathered. The skin program needs to know where each kind of body begins.</summary>
    public void Draw(ShaderProgram meshes, ShaderProgram skins, int firstPlace, int stridePlace, int boneUnit)
    {
        if (plain.Count > 0)
        {
            meshes.Use();
            int first = 0;
            foreach (var batch in plain)
            {
                var buffers = MeshBuffers.Of(gl, batch.Mesh);
                gl.BindBuffer(BufferTargetARB.ArrayBuffer, instanceBuffer);
                buffers.Draw(gl, first, batch.Views.Count);
                first += batch.Views.Count;
                Draws++;
            }
        }
        if (skinned.Count == 0) return;
        skins.Use();
        Textures.Bind(gl, boneUnit, boneTexture, TextureTarget.TextureBuffer);
        int body = 0;
        foreach (var batch in skinned)
        {
            int stride = Stride((SkinView)batch.Views[0]);
            gl.Uniform1(firstPlace, body);
            gl.Uniform1(stridePlace, stride);
            MeshBuffers.Of(gl, batch.Mesh).DrawSkinned(gl, batch.Views.Count);
            body += stride * batch.Views.Count;
            Draws++;
        }
    }

    // ---- what lies outside the picture is left out ----

    void SetPlanes(in Matrix4x4 m)
    {
        var x = new Vector4(m.M11, m.M21, m.M31, m.M41);
        var y = new Vector4(m.M12, m.M22, m.M32, m.M42);
        var z = new Vector4(m.M13, m.M23, m.M33, m.M43);
        var w = new Vector4(m.M14, m.M24, m.M34, m.M44);
        (planes[0], planes[1], planes[2], planes[3], planes[4], planes[5]) = (w + x, w - x, w + y, w - y, w + z, w - z);
        for (int i = 0; i < 6; i++) planes[i] /= new Vector3(planes[i].X, planes[i].Y, planes[i].Z).Length();
    }

    bool Sees(MeshView view, Mesh mesh)
    {
        var scale = view.Object.Scale;
        float size = Math.Max(scale.X, Math.Max(scale.Y, scale.Z));
        return Sees(view.Object.ToWorld((mesh.Min + mesh.Max) / 2), Vector3.Distance(mesh.Min, mesh.Max) / 2 * size);
    }

    bool Sees(Vector3 centre, float radius)
    {
        foreach (ref readonly var p in planes.AsSpan()) if (p.X * centre.X + p.Y * centre.Y + p.Z * centre.Z + p.W < -radius) return false;
        return true;
    }
}
