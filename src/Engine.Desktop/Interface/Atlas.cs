using Engine.Desktop.Rendering;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine.Desktop.Interface;

/// <summary>
/// A texture atlas that is filled row by row, and refilled when it is full. Its texture is never cleared, which would take long without a
/// graphics card.
/// </summary>
sealed unsafe class Atlas
{
    const int Width = 2048, Height = 4096;
    readonly GL gl;
    int x, y, rowHeight;

    public Atlas(GL gl)
    {
        this.gl = gl;
        Texture = Textures.Make(gl, Width, Height, InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte, true);
    }

    public uint Texture { get; }

    /// <summary>Adds a picture and returns its texture coordinates, or null if there is no space left.</summary>
    public (float Left, float Top, float Right, float Bottom)? Add(AtlasPicture picture)
    {
        const int edge = AtlasPicture.Edge;
        int w = picture.Pixels.Width, h = picture.Pixels.Height;
        if (x + w > Width) (x, y, rowHeight) = (0, y + rowHeight, 0);
        if (y + h > Height) return null;
        gl.BindTexture(TextureTarget.Texture2D, Texture);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.PixelStore(PixelStoreParameter.UnpackRowLength, picture.Pixels.RowBytes / 4);
        gl.TexSubImage2D(TextureTarget.Texture2D, 0, x, y, (uint)w, (uint)h, PixelFormat.Rgba, PixelType.UnsignedByte,
            (void*)picture.Pixels.GetPixels());
        gl.PixelStore(PixelStoreParameter.UnpackRowLength, 0);
        var place = ((x + edge) / (float)Width, (y + edge) / (float)Height, (x + w - edge) / (float)Width, (y + h - edge) / (float)Height);
        x += w - edge;                                            // neighbours share an edge
        rowHeight = Math.Max(rowHeight, h - edge);
        return place;
    }

    /// <summary>Starts again at the top. All texture coordinates become invalid.</summary>
    public void Clear() => (x, y, rowHeight) = (0, 0, 0);
}

/// <summary>A picture for the atlas. Its transparent edge covers old pixels around it, which would show when it is scaled.</summary>
sealed class AtlasPicture : IDisposable
{
    public const int Edge = 1;

    public AtlasPicture(int width, int height)
    {
        Pixels = new(new SKImageInfo(width + Edge * 2, height + Edge * 2, SKColorType.Rgba8888, SKAlphaType.Premul));
        Canvas = new(Pixels);
        Canvas.Clear();
        Canvas.ClipRect(new(Edge, Edge, width + Edge, height + Edge));
        Canvas.Translate(Edge, Edge);
    }

    public SKBitmap Pixels { get; }
    public SKCanvas Canvas { get; }

    public void Dispose()
    {
        Canvas.Dispose();
        Pixels.Dispose();
    }
}
