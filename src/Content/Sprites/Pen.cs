using SkiaSharp;

namespace Content.Sprites;

/// <summary>Draws simple shapes on a sprite of 100 by 100 units. Icons are white so that they can be tinted.</summary>
sealed class Pen(SKCanvas canvas, uint rgb = 0xffffff, float alpha = 1) : IDisposable
{
    readonly SKPaint fill = new() { IsAntialias = true, Color = Ink(rgb, alpha) };
    readonly SKPaint line = new() { IsAntialias = true, Color = Ink(rgb, alpha), Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round,
        StrokeJoin = SKStrokeJoin.Round };

    public SKCanvas Canvas => canvas;

    public static SKColor Ink(uint rgb, float alpha = 1) => new((uint)(alpha * 255) << 24 | rgb);

    public Pen Colour(uint rgb, float alpha = 1)
    {
        fill.Color = line.Color = Ink(rgb, alpha);
        return this;
    }

    /// <summary>Makes the shapes that follow cut holes instead of painting.</summary>
    public Pen Cut(bool cut = true)
    {
        fill.BlendMode = line.BlendMode = cut ? SKBlendMode.Clear : SKBlendMode.SrcOver;
        return this;
    }

    public Pen Gradient(uint top, uint bottom, float from = 0, float to = 100)
    {
        fill.Shader = SKShader.CreateLinearGradient(new(0, from), new(0, to), [Ink(top), Ink(bottom)], SKShaderTileMode.Clamp);
        return this;
    }

    public Pen Flat()
    {
        fill.Shader = null;
        return this;
    }

    public Pen Disc(float x, float y, float r)
    {
        canvas.DrawCircle(x, y, r, fill);
        return this;
    }

    public Pen Oval(float x, float y, float rx, float ry)
    {
        canvas.DrawOval(x, y, rx, ry, fill);
        return this;
    }

    public Pen Ring(float x, float y, float r, float width)
    {
        line.StrokeWidth = width;
        canvas.DrawCircle(x, y, r, line);
        return this;
    }

    public Pen Box(float x, float y, float w, float h, float r = 0)
    {
        canvas.DrawRoundRect(x, y, w, h, r, r, fill);
        return this;
    }

    public Pen Line(float width, params ReadOnlySpan<float> points)
    {
        line.StrokeWidth = width;
        using var path = Path(points, false);
        canvas.DrawPath(path, line);
        return this;
    }

    public Pen Shape(params ReadOnlySpan<float> points)
    {
        using var path = Path(points, true);
        canvas.DrawPath(path, fill);
        return this;
    }

    /// <summary>Draws a path in SVG notation.</summary>
    public Pen Path(string data)
    {
        using var path = SKPath.ParseSvgPathData(data);
        canvas.DrawPath(path, fill);
        return this;
    }

    public Pen Arc(float x, float y, float r, float width, float from, float sweep)
    {
        line.StrokeWidth = width;
        canvas.DrawArc(new(x - r, y - r, x + r, y + r), from, sweep, false, line);
        return this;
    }

    public Pen Turned(float degrees, Action<Pen> draw)
    {
        canvas.Save();
        canvas.RotateDegrees(degrees, 50, 50);
        draw(this);
        canvas.Restore();
        return this;
    }

    public Pen Star(float x, float y, float r, int points = 5, float inner = .45f)
    {
        float[] corners = new float[points * 4];
        for (int i = 0; i < points * 2; i++)
        {
            float angle = MathF.PI * (i / (float)points) - MathF.PI / 2, distance = i % 2 == 0 ? r : r * inner;
            (corners[i * 2], corners[i * 2 + 1]) = (x + MathF.Cos(angle) * distance, y + MathF.Sin(angle) * distance);
        }
        return Shape(corners);
    }

    static SKPath Path(ReadOnlySpan<float> points, bool closed)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(points[0], points[1]);
        for (int i = 2; i < points.Length; i += 2) builder.LineTo(points[i], points[i + 1]);
        if (closed) builder.Close();
        return builder.Detach();
    }

    public void Dispose()
    {
        fill.Dispose();
        line.Dispose();
    }
}
