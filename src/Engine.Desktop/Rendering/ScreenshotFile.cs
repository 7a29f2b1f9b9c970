using Engine.Interface;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine.Desktop.Rendering;

/// <summary>Saves the window, or a part of it, as a PNG file.</summary>
static unsafe class ScreenshotFile
{
    public static void Save(GL gl, int width, int height, Rect part, string file)
    {
        using var picture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        byte[] rows = new byte[width * height * 4];
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, 0);
        gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        fixed (byte* p = rows)
        {
            gl.ReadPixels(0, 0, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, p);
            for (int y = 0; y < height; y++)                      // OpenGL rows start at the bottom
                System.Buffer.MemoryCopy(p + (height - 1 - y) * width * 4, (byte*)picture.GetPixels() + y * width * 4, width * 4,
                    width * 4);
        }
        if (Path.GetDirectoryName(Path.GetFullPath(file)) is { } folder) Directory.CreateDirectory(folder);
        using var cut = new SKBitmap();
        picture.ExtractSubset(cut, SKRectI.Create((int)part.X, (int)part.Y, (int)part.Width, (int)part.Height));
        using var png = cut.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, png.Span);                       // writing from the encoder would hide a full disk
    }
}
