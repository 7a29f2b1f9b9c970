using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>The intermediate pictures of one eye: bright colours, normals and depth, then occlusion and bloom made from them.</summary>
public sealed unsafe class SceneTarget
{
    static readonly GLEnum[] both = [GLEnum.ColorAttachment0, GLEnum.ColorAttachment1];
    readonly GL gl;
    readonly List<uint> textures = [], frames = [], buffers = [];

    public SceneTarget(GL gl, int width, int height, Quality quality)
    {
        (this.gl, Width, Height, Quality) = (gl, width, height, quality);
        Colour = Texture(width, height, InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat, true);
        Normals = Texture(width, height, InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte, false);
        Depth = Texture(width, height, InternalFormat.DepthComponent32f, PixelFormat.DepthComponent, PixelType.Float, false);
        Resolved = Frame((FramebufferAttachment.ColorAttachment0, Colour), (FramebufferAttachment.ColorAttachment1, Normals),
            (FramebufferAttachment.DepthAttachment, Depth));
        gl.DrawBuffers(2, both);
        Drawn = quality.Samples > 1 ? Multisampled(quality.Samples) : Resolved;
        if (quality.Occlusion)
        {
            Occlusion = Texture(width / 2, height / 2, InternalFormat.R8, PixelFormat.Red, PixelType.UnsignedByte, true);
            OcclusionFrame = Frame((FramebufferAttachment.ColorAttachment0, Occlusion));
        }
        for (int i = 0; i < 4 && quality.Bloom; i++)
        {
            int part = BloomPart(i);
            Bloom[i] = Texture(width / part, height / part, InternalFormat.R11fG11fB10f, PixelFormat.Rgb, PixelType.HalfFloat, true);
            BloomFrames[i] = Frame((FramebufferAttachment.ColorAttachment0, Bloom[i]));
        }
    }

    public int Width { get; }
    public int Height { get; }
    public Quality Quality { get; }
    public uint Colour { get; }
    public uint Normals { get; }
    public uint Depth { get; }

    /// <summary>Where the scene is drawn; with several samples a pixel it is resolved into the textures afterwards.</summary>
    public uint Drawn { get; }
    public uint Resolved { get; }
    public uint Occlusion { get; }
    public uint OcclusionFrame { get; }
    public uint[] Bloom { get; } = new uint[4];
    public uint[] BloomFrames { get; } = new uint[4];

    public static int BloomPart(int i) => i < 2 ? 4 : 12;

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
        if (Drawn == Resolved) return;
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, Drawn);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, Resolved);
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
