using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>Runs a shader for every pixel of a target.</summary>
sealed class FullScreenTriangle(GL gl)
{
    readonly uint nothing = gl.GenVertexArray();

    public int DrawCalls { get; set; }

    /// <summary>Draws to the framebuffer that is bound.</summary>
    public void Draw(ShaderProgram program)
    {
        program.Use();
        gl.BindVertexArray(nothing);
        gl.Disable(EnableCap.CullFace);
        gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
        gl.Enable(EnableCap.CullFace);
        DrawCalls++;
    }

    public void Draw(ShaderProgram program, uint frame, int width, int height)
    {
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        gl.Viewport(0, 0, (uint)Math.Max(1, width), (uint)Math.Max(1, height));
        Draw(program);
    }
}
