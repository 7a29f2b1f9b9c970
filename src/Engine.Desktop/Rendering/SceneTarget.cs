using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>Framebuffers of a camera: colours, normals and depth.</summary>
public sealed unsafe class SceneTarget
{
    static readonly GLEnum[] both = [GLEnum.ColorAttachment0, GLEnum.ColorAttachment1];
    readonly GL gl;
    readonly List<uint> textures = [], frames = [], buffers = [];

    public SceneTarget(GL gl, int width, int height, Quality quality)
    {
        (this.gl, Width, Height, Quality) = (gl, width, height, quality);
        Depth = Texture(width, height, InternalFormat.DepthComponent32f, PixelFormat.DepthComponent, PixelType.Float, false);
        if (quality.SimpleShaders)
        {
            Colour = Texture(width, height, InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte, true);
            Albedo = Texture(width, height, InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte, false);
            Normals = Texture(width, height, InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte, false);
            LitOnly = Frame((FramebufferAttachment.ColorAttachment0, Colour));
            Lit = Frame((FramebufferAttachment.ColorAttachment0, Colour), (FramebufferAttachment.DepthAttachment, Depth));
            Drawn = resolved = Frame((FramebufferAttachment.ColorAttachment0, Albedo), (FramebufferAttachment.ColorAttachment1, Normals),
                (FramebufferAttachment.DepthAttachment, Depth));
            gl.DrawBuffers(2, both);
            return;
        }
        Colour = Texture(width, height, InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat, true);
        Normals = Texture(width, height, InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte, false);
        resolved = Frame((FramebufferAttachment.ColorAttachment0, Colour), (FramebufferAttachment.ColorAttachment1, Normals),
            (FramebufferAttachment.DepthAttachment, Depth));
        gl.DrawBuffers(2, both);
        Drawn = quality.Samples > 1 ? Multisampled(quality.Samples) : resolved;
    }

    readonly uint resolved;

    public int Width { get; }
    public int Height { get; }
    public Quality Quality { get; }
    public uint Colour { get; }
    public uint Normals { get; }

    /// <summary>Colours of the surfaces before they are lit, only at low quality.</summary>
    public uint Albedo { get; }
    public uint Depth { get; }

    /// <summary>The framebuffer to draw into. With multisampling it is resolved into the textures afterwards.</summary>
    public uint Drawn { get; }

    /// <summary>Framebuffers for the lit scene at low quality, with and without the depth of the surfaces.</summary>
    public uint Lit { get; }
    public uint LitOnly { get; }

    /// <summary>Adds a texture that is deleted together with this target.</summary>
    public (uint Texture, uint Frame) AddTexture(int width, int height, InternalFormat format)
    {
        uint texture = Texture(width, height, format, PixelFormat.Rgb, PixelType.UnsignedByte, true);
        return (texture, Frame((FramebufferAttachment.ColorAttachment0, texture)));
    }

    uint Texture(int w, int h, InternalFormat format, PixelFormat pixels, PixelType type, bool smooth)
    {
        uint t = Textures.Make(gl, w, h, format, pixels, type, smooth);
        textures.Add(t);
        return t;
    }

    uint Frame(params ReadOnlySpan<(FramebufferAttachment, uint)> parts)
    {
        uint f = Textures.Framebuffer(gl, parts);
        frames.Add(f);
        return f;
    }

    uint Multisampled(int samples)
    {
        samples = Math.Min(samples, gl.GetInteger(GLEnum.MaxSamples));
        uint frame = gl.GenFramebuffer();
        frames.Add(frame);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        Buffer(FramebufferAttachment.ColorAttachment0, InternalFormat.Rgba16f);
        Buffer(FramebufferAttachment.ColorAttachment1, InternalFormat.Rgba8);
        Buffer(FramebufferAttachment.DepthAttachment, InternalFormat.DepthComponent32f);
        gl.DrawBuffers(2, both);
        Textures.Check(gl);
        return frame;

        void Buffer(FramebufferAttachment place, InternalFormat format)
        {
            uint b = gl.GenRenderbuffer();
            buffers.Add(b);
            gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, b);
            gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, (uint)samples, format, (uint)Width, (uint)Height);
            gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, place, RenderbufferTarget.Renderbuffer, b);
        }
    }

    public void Resolve()
    {
        if (Drawn == resolved) return;
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, Drawn);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, resolved);
        for (int i = 0; i < 2; i++)
        {
            gl.ReadBuffer(ReadBufferMode.ColorAttachment0 + i);
            gl.DrawBuffer(DrawBufferMode.ColorAttachment0 + i);
            var what = i == 0 ? ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit : ClearBufferMask.ColorBufferBit;
            gl.BlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, what, BlitFramebufferFilter.Nearest);
        }
        gl.DrawBuffers(2, both);
    }

    public void Delete()
    {
        foreach (uint f in frames) gl.DeleteFramebuffer(f);
        foreach (uint t in textures) gl.DeleteTexture(t);
        foreach (uint b in buffers) gl.DeleteRenderbuffer(b);
    }
}
