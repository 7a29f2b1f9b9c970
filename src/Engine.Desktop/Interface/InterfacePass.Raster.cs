using System.Runtime.InteropServices;
using Engine.Interface;
using SkiaSharp;

namespace Engine.Desktop.Interface;

/// <summary>Rasterizes glyphs and sprites on first use.</summary>
public sealed unsafe partial class InterfacePass
{
    Glyph GlyphOf(in Quad q, int step)
    {
        var key = (q.Font, q.Glyph, q.PixelSize, step);
        if (glyphs.TryGetValue(key, out var known)) return known;
        using var font = new SKFont(Fonts.Typeface(q.Font), q.PixelSize);
        using var path = font.GetGlyphPath(q.Glyph);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        var bounds = path?.Bounds ?? default;
        bool isPicture = bounds.IsEmpty;                          // emoji have no outline on Linux and macOS
        if (isPicture) font.MeasureText([q.Glyph], out bounds, paint);
        if (bounds.IsEmpty) return glyphs[key] = default;
        int x = (int)MathF.Floor(bounds.Left) - 1, y = (int)MathF.Floor(bounds.Top) - 1;
        int w = (int)MathF.Ceiling(bounds.Right) + 2 - x, h = (int)MathF.Ceiling(bounds.Bottom) + 1 - y;
        using var picture = new AtlasPicture(w, h);
        picture.Canvas.Translate(-x + step / (float)SubpixelSteps, -y);
        if (isPicture)
        {
            using var text = SKTextBlob.Create(MemoryMarshal.AsBytes([q.Glyph]), SKTextEncoding.GlyphId, font);
            picture.Canvas.DrawText(text, 0, 0, paint);
        }
        else picture.Canvas.DrawPath(path, paint);
        var place = atlas.Add(picture) ?? ClearAndAdd(picture);
        return glyphs[key] = new(x, y, w, h, place.Left, place.Top, place.Right, place.Bottom);
    }

    (float Left, float Top, float Right, float Bottom)? SpriteOf(in Quad q)
    {
        if (Resources.TryLoad<Sprite>((string)q.Source!) is not { } sprite) return null;
        float shrink = Math.Min(1 / q.Stretch, sprite.MaxPixels / Math.Max(q.Area.Width, q.Area.Height));
        int w = Math.Max(1, (int)MathF.Ceiling(q.Area.Width * shrink)), h = Math.Max(1, (int)MathF.Ceiling(q.Area.Height * shrink));
        var key = ((string)q.Source!, w, h);
        if (sprites.TryGetValue(key, out var known)) return known;
        using var picture = new AtlasPicture(w, h);
        picture.Canvas.Scale(w / sprite.Width, h / sprite.Height);
        sprite.Paint(picture.Canvas);
        return sprites[key] = atlas.Add(picture) ?? ClearAndAdd(picture);
    }

    (float Left, float Top, float Right, float Bottom) ClearAndAdd(AtlasPicture picture)
    {
        glyphs.Clear();
        sprites.Clear();
        atlas.Clear();
        atlasEmptied = true;
        return atlas.Add(picture) ?? default;
    }
}
