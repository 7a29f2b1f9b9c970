using Engine.Drawing;
using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>GPU resources of a render target.</summary>
public sealed record TargetPicture(SceneTarget Scene, uint Texture, uint Frame);

/// <summary>The targets that cameras draw to: the window or render textures. Unused ones are deleted.</summary>
sealed unsafe class CameraTargets(GL gl, DesktopWindow window)
{
    SceneTarget? forWindow;
    readonly List<(WeakReference<RenderTarget> Owner, TargetPicture Picture)> pictures = [];

    /// <summary>Returns the scene's target and the destination of the final image. Scenes in the window are scaled.</summary>
    public (SceneTarget, Output) Of(Camera camera, Quality quality, float scale)
    {
        if (camera.Target is { } target)
        {
            var picture = PictureOf(target, quality);
            return (picture.Scene, new(picture.Frame, target.Width, target.Height));
        }
        int width = Math.Max(16, (int)(window.Width * scale)), height = Math.Max(16, (int)(window.Height * scale));
        if (forWindow is null || (forWindow.Width, forWindow.Height, forWindow.Quality) != (width, height, quality))
        {
            forWindow?.Delete();
            forWindow = new(gl, width, height, quality);
        }
        return (forWindow, new(0, window.Width, window.Height));
    }

    TargetPicture PictureOf(RenderTarget target, Quality quality)
    {
        if (target.Uploaded is TargetPicture { Scene: var scene } known
            && (scene.Width, scene.Height, scene.Quality) == (target.Width, target.Height, quality)) return known;
        if (target.Uploaded is TargetPicture old) Delete(old);
        uint texture = Textures.Make(gl, target.Width, target.Height, InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte, true);
        uint frame = Textures.Framebuffer(gl, (FramebufferAttachment.ColorAttachment0, texture));
        var made = new TargetPicture(new SceneTarget(gl, target.Width, target.Height, quality), texture, frame);
        target.Uploaded = made;
        pictures.Add((new(target), made));
        return made;
    }

    /// <summary>Call at the end of a frame.</summary>
    public void DeleteUnused()
    {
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
