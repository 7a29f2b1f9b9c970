using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Drawing;
using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>Particles, tracers and marks as quads that face the eye, all in one draw.</summary>
public sealed unsafe class EffectsPass
{
    [StructLayout(LayoutKind.Sequential)]
    record struct Corner(Vector3 Position, Vector3 Within, Vector4 Colour);

    const int MostQuads = 3000;
    readonly GL gl;
    readonly ShaderProgram program;
    readonly uint array, buffer;
    readonly Corner[] corners = new Corner[MostQuads * 6];
    int count;

    public EffectsPass(GL gl)
    {
        this.gl = gl;
        program = new ShaderProgram(gl, "effect.vert", "effect.frag");
        array = gl.GenVertexArray();
        gl.BindVertexArray(array);
        buffer = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        for (uint i = 0; i < 3; i++)
        {
            gl.EnableVertexAttribArray(i);
            gl.VertexAttribPointer(i, i < 2 ? 3 : 4, VertexAttribPointerType.Float, false, (uint)sizeof(Corner), (void*)(i * 12));
        }
    }

    /// <summary>Blended into the colour alone; a colour without opacity is added as light.</summary>
    public bool Draw(Effects effects, SceneObject eye)
    {
        count = 0;
        Vector3 right = eye.Right, up = eye.Up;
        foreach (ref readonly var mark in effects.Marks)
        {
            var r = Vector3.Normalize(Vector3.Cross(mark.Normal, MathF.Abs(mark.Normal.Y) > .9f ? Vector3.UnitX : Vector3.UnitY));
            var u = Vector3.Cross(r, mark.Normal);
            Quad(mark.Position + mark.Normal * .025f, r * mark.Size, u * mark.Size, mark.Colour, Spark.Mark);
        }
        for (int pass = 0; pass < 2; pass++)                       // smoke first, so that light shines through it
            foreach (ref readonly var p in effects.Particles)
            {
                if (p.Shape == Spark.Smoke != (pass == 0)) continue;
                float left = 1 - p.Age;
                var colour = p.Shape == Spark.Smoke ? p.Colour with { W = p.Colour.W * left } : new Vector4(p.Colour.AsVector3() * left, p.Colour.W);
                Quad(p.Position, right * p.SizeNow, up * p.SizeNow, colour, p.Shape);
            }
        foreach (ref readonly var t in effects.Tracers) Line(t, eye.Position);
        if (count == 0) return false;

        program.Use();
        gl.BindVertexArray(array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        fixed (Corner* p = corners) gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(count * sizeof(Corner)), p, BufferUsageARB.StreamDraw);
        gl.Enable(EnableCap.Blend);
        gl.BlendFuncSeparate(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.Zero, BlendingFactor.One);
        gl.ColorMask(1, false, false, false, false);
        gl.DepthMask(false);
        gl.Disable(EnableCap.CullFace);
        gl.DrawArrays(PrimitiveType.Triangles, 0, (uint)count);
        gl.Enable(EnableCap.CullFace);
        gl.DepthMask(true);
        gl.ColorMask(1, true, true, true, true);
        gl.Disable(EnableCap.Blend);
        return true;
    }

    void Line(in Tracer t, Vector3 eye)
    {
        var way = t.To - t.From;
        float length = way.Length(), head = t.Head, tail = t.Tail;
        if (length < .1f || tail >= head) return;
        way /= length;
        var middle = t.From + way * ((head + tail) / 2);
        var side = Vector3.Cross(way, eye - middle);
        if (side.LengthSquared() < 1e-6f) return;
        float width = .056f + .0016f * Vector3.Distance(middle, eye);
        Quad(middle, Vector3.Normalize(side) * width, way * ((head - tail) / 2), new(t.Colour * 1.5f, 1), Spark.Streak);
    }

    void Quad(Vector3 centre, Vector3 right, Vector3 up, Vector4 colour, Spark shape)
    {
        if (count + 6 > corners.Length) return;
        float kind = (float)shape;
        var a = new Corner(centre - right - up, new(-1, -1, kind), colour);
        var b = new Corner(centre + right - up, new(1, -1, kind), colour);
        var c = new Corner(centre + right + up, new(1, 1, kind), colour);
        var d = new Corner(centre - right + up, new(-1, 1, kind), colour);
        (corners[count], corners[count + 1], corners[count + 2]) = (a, b, c);
        (corners[count + 3], corners[count + 4], corners[count + 5]) = (a, c, d);
        count += 6;
    }
}
