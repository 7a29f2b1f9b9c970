using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>Creates and binds textures and framebuffers.</summary>
public static unsafe class Textures
{
    public static uint Make(GL gl, int width, int height, InternalFormat format, PixelFormat pixels, PixelType type, bool smooth,
        void* data = null)
    {
        uint texture = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2D, texture);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.TexImage2D(TextureTarget.Texture2D, 0, format, (uint)Math.Max(1, width), (uint)Math.Max(1, height), 0, pixels, type, data);
        SetFilter(gl, TextureTarget.Texture2D, smooth);
        return texture;
    }

    public static void SetFilter(GL gl, TextureTarget kind, bool smooth)
    {
        int filter = (int)(smooth ? GLEnum.Linear : GLEnum.Nearest);
        gl.TexParameter(kind, TextureParameterName.TextureMinFilter, filter);
        gl.TexParameter(kind, TextureParameterName.TextureMagFilter, filter);
        gl.TexParameter(kind, TextureParameterName.TextureWrapS, (int)GLEnum.ClampToEdge);
        gl.TexParameter(kind, TextureParameterName.TextureWrapT, (int)GLEnum.ClampToEdge);
    }

    public static void Bind(GL gl, int unit, uint texture, TextureTarget kind = TextureTarget.Texture2D)
    {
        gl.ActiveTexture(TextureUnit.Texture0 + unit);
        gl.BindTexture(kind, texture);
    }

    public static uint Framebuffer(GL gl, params ReadOnlySpan<(FramebufferAttachment Place, uint Texture)> parts)
    {
        uint frame = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        foreach (var (place, texture) in parts)
            gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, place, TextureTarget.Texture2D, texture, 0);
        Check(gl);
        return frame;
    }

    public static void Check(GL gl)
    {
        var status = gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer);
        if (status != GLEnum.FramebufferComplete)
            throw new InvalidOperationException($"The graphics driver rejected a framebuffer: {status}");
    }
}
