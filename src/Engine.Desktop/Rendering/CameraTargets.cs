using Engine.Drawing;
using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>The finished image of a render target.</summary>
public sealed record TargetPicture(int Width, int Height, uint Texture, uint Frame);

/// <summary>The targets that cameras draw to: the window or render textures. Unused ones are deleted.</summary>
sealed unsafe class CameraTargets(GL gl, DesktopWindow window)
{
    /// <summary>Cameras with the same size share a scene target, which takes much more memory than the finished image.</summary>
    readonly List<(SceneTarget Scene, bool IsInUse)> scenes = [];
    readonly List<(WeakReference<RenderTarget> Owner, TargetPicture Picture)> pictures = [];

    /// <summary>Returns the scene's target and the destination of the final image. Scenes in the window are scaled.</summary>
    public (SceneTarget, Output) Of(Camera camera, Quality quality, float scale)
    {
        if (camera.Target is { } target)
            return (SceneOf(target.Width, target.Height, quality), new(PictureOf(target).Frame, target.Width, target.Height));
        int width = Math.Max(16, (int)(window.Width * scale)), height = Math.Max(16, (int)(window.Height * scale));
        return (SceneOf(width, height, quality), new(0, window.Width, window.Height));
    }

    SceneTarget SceneOf(int width, int height, Quality quality)
    {
        for (int i = 0; i < scenes.Count; i++)
        {
            var known = scenes[i].Scene;
            if ((known.Width, known.Height, known.Quality) != (width, height, quality)) continue;
            scenes[i] = (known, true);
            return known;
        }
        var made = new SceneTarget(gl, width, height, quality);
        scenes.Add((made, true));
        return made;
    }

    TargetPicture PictureOf(RenderTarget target)
    {
        if (target.Uploaded is TargetPicture known && (known.Width, known.Height) == (target.Width, target.Height)) return known;
        if (target.Uploaded is TargetPicture old) Delete(old);
        uint texture = Textures.Make(gl, target.Width, target.Height, InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte, true);
        uint frame = Textures.Framebuffer(gl, (FramebufferAttachment.ColorAttachment0, texture));
        var made = new TargetPicture(target.Width, target.Height, texture, frame);
        target.Uploaded = made;
        pictures.Add((new(target), made));
        return made;
    }

    /// <summary>Call at the end of a frame.</summary>
    public void DeleteUnused()
    {
        for (int i = scenes.Count - 1; i >= 0; i--)
        {
            var (scene, isInUse) = scenes[i];
            scenes[i] = (scene, false);
            if (isInUse) continue;
            scene.Delete();
            scenes.RemoveAt(i);
        }
        for (int i = pictures.Count - 1; i >= 0; i--)
            if (!pictures[i].Owner.TryGetTarget(out _)) Delete(pictures[i].Picture);
    }

    void Delete(TargetPicture picture)
    {
        pictures.RemoveAll(p => p.Picture == picture);
        gl.DeleteFramebuffer(picture.Frame);
        gl.DeleteTexture(picture.Texture);
    }
}
