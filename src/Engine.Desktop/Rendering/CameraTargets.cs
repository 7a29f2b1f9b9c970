using Engine.Drawing;
using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>What a render target keeps on the graphics card.</summary>
public sealed record TargetPicture(SceneTarget Scene, uint Texture, uint Frame);

/// <summary>Where cameras draw to: parts of the window, or pictures of their own. What nobody needs any more is deleted.</summary>
sealed unsafe class CameraTargets(GL gl, DesktopWindow window)
{
    readonly List<SceneTarget> forWindow = [], usedNow = [];
    readonly List<(WeakReference<RenderTarget> Owner, TargetPicture Picture)> pictures = [];

    /// <summary>The scene's own target, and where its finished picture goes. The window's scenes are drawn at a scale.</summary>
    public (SceneTarget, Output) Of(Camera camera, Quality quality, float scale)
    {
        if (camera.Target is { } target)
        {
            var picture = PictureOf(target, quality);
            return (picture.Scene, new(picture.Frame, 0, 0, target.Width, target.Height));
        }
        var part = camera.Viewport;
        int width = (int)(window.Width * part.Z), height = (int)(window.Height * part.W);
        var scene = SceneOf(Math.Max(16, (int)(width * scale)), Math.Max(16, (int)(height * scale)), quality);
        return (scene, new(0, (int)(window.Width * part.X), (int)(window.Height * (1 - part.Y - part.W)), width, height));
    }

    SceneTarget SceneOf(int width, int height, Quality quality)
    {
        foreach (var known in forWindow)
            if (known.Width == width && known.Height == height && known.Quality == quality)
            {
                usedNow.Add(known);
                return known;
            }
        var made = new SceneTarget(gl, width, height, quality);
        forWindow.Add(made);
        usedNow.Add(made);
        return made;
    }

    TargetPicture PictureOf(RenderTarget target, Quality quality)
    {
        if (target.Uploaded is TargetPicture known && known.Scene.Quality == quality) return known;
        if (target.Uploaded is TargetPicture old) Delete(old);
        uint texture = Textures.Make(gl, target.Width, target.Height, InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte, true);
        uint frame = Textures.Framebuffer(gl, (FramebufferAttachment.ColorAttachment0, texture));
        var made = new TargetPicture(new SceneTarget(gl, target.Width, target.Height, quality), texture, frame);
        target.Uploaded = made;
        pictures.Add((new(target), made));
        return made;
    }

    /// <summary>At the end of a frame.</summary>
    public void Sweep()
    {
        for (int i = forWindow.Count - 1; i >= 0; i--)
            if (!usedNow.Contains(forWindow[i]))
            {
                forWindow[i].Delete();
                forWindow.RemoveAt(i);
            }
        usedNow.Clear();
        for (int i = pictures.Count - 1; i >= 0; i--)
            if (!pictures[i].Owner.TryGetTarget(out _)) Delete(pictures[i].Picture);
    }

    void Delete(TargetPicture picture)
    {
        pictures.RemoveAll(p => p.Picture == picture);
        picture.Scene.Delete();
        gl.DeleteFramebuffer(picture.Frame);
        gl.DeleteTexture(picture.Texture);
    }
}
