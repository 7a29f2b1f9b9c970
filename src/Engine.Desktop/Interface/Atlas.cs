using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine.Desktop.Interface;

/// <summary>A texture atlas that is filled row by row. When it is full, it is cleared and refilled.</summary>
sealed unsafe class Atlas
{
    const int Size = 2048;
    readonly GL gl;
    readonly bool coloured;
    int x = 1, y = 1, rowHeight;

    public Atlas(GL gl, bool coloured)
    {
        (this.gl, this.coloured) = (gl, coloured);
        Texture = Rendering.Textures.Make(gl, Size, Size, coloured ? InternalFormat.Rgba8 : InternalFormat.R8,
            coloured ? PixelFormat.Rgba : PixelFormat.Red, PixelType.UnsignedByte, true);
    }

    public uint Texture { get; }

    /// <summary>Adds an image and returns its texture coordinates, or null if there is no space left.</summary>
    public (float Left, float Top, float Right, float Bottom)? Add(SKBitmap picture)
    {
        int w = picture.Width, h = picture.Height;
        if (x + w + 1 > Size) (x, y, rowHeight) = (1, y + rowHeight + 1, 0);
        if (y + h + 1 > Size) return null;
        gl.BindTexture(TextureTarget.Texture2D, Texture);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.PixelStore(PixelStoreParameter.UnpackRowLength, picture.RowBytes / (coloured ? 4 : 1));
        gl.TexSubImage2D(TextureTarget.Texture2D, 0, x, y, (uint)w, (uint)h, coloured ? PixelFormat.Rgba : PixelFormat.Red,
            PixelType.UnsignedByte, (void*)picture.GetPixels());
        gl.PixelStore(PixelStoreParameter.UnpackRowLength, 0);
        var place = (x / (float)Size, y / (float)Size, (x + w) / (float)Size, (y + h) / (float)Size);
        x += w + 1;
        rowHeight = Math.Max(rowHeight, h);
        return place;
    }

    public void Clear() => (x, y, rowHeight) = (1, 1, 0);
}
