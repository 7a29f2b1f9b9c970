using System.Runtime.InteropServices;
using Engine.Desktop.Rendering;
using Engine.Drawing;
using Engine.Interface;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine.Desktop.Interface;

/// <summary>
/// Draws all canvases as one stream of quads: a draw call for each picture of a camera, one for all the rest. Glyphs and
/// sprites are painted once for each size in which they are shown.
/// </summary>
public sealed unsafe class InterfacePass : IOverlayPass
{
    [StructLayout(LayoutKind.Sequential)]
    struct Instance
    {
        public Area Area;
        public float ClipLeft, ClipTop, ClipRight, ClipBottom, Left, Top, Right, Bottom, Radius, BorderWidth, Softness, Kind, Turned, Share, Spare, Spare2;
        public uint TopColour, BottomColour, BorderColour, Spare3;
    }

    readonly record struct Glyph(float X, float Y, float Width, float Height, float Left, float Top, float Right, float Bottom);

    readonly GL gl;
    readonly ShaderProgram program;
    readonly int screenPlace;
    readonly uint array, buffer;
    readonly Atlas glyphAtlas, spriteAtlas;
    readonly Dictionary<(int, ushort, float), Glyph> glyphs = [];
    readonly Dictionary<(string, int, int), (float Left, float Top, float Right, float Bottom)> sprites = [];
    readonly DrawList list = new();
    Instance[] instances = new Instance[1024];

    public InterfacePass(GL gl)
    {
        this.gl = gl;
        program = new(gl, "quad.vert", "quad.frag", "", "glyphs", "picture", "sprites");
        screenPlace = program.Place("screen");
        (glyphAtlas, spriteAtlas) = (new Atlas(gl, false), new Atlas(gl, true));
        array = gl.GenVertexArray();
        gl.BindVertexArray(array);
        buffer = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        for (uint i = 0; i < 8; i++)
        {
            gl.EnableVertexAttribArray(i);
            gl.VertexAttribDivisor(i, 1);
        }
    }

    public void Draw(World world, int width, int height)
    {
        gl.Enable(EnableCap.Blend);
        gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
        var canvases = world.Interface.Canvases;
        for (int i = 0; i < canvases.Count; i++)
        {
            canvases[i].Paint(list, new(width, height));
            Send(width, height);
        }
        gl.Disable(EnableCap.Blend);
    }

    void Send(int width, int height)
    {
        var quads = list.Quads;
        if (quads.Length == 0) return;
        if (instances.Length < quads.Length) instances = new Instance[quads.Length * 2];
        int count = 0;
        for (int i = 0; i < quads.Length; i++) if (Fill(quads[i], ref instances[count])) count++;

        program.Use();
        gl.Uniform2(screenPlace, (float)width, height);
        Textures.Bind(gl, 0, glyphAtlas.Texture);
        Textures.Bind(gl, 2, spriteAtlas.Texture);
        gl.BindVertexArray(array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        fixed (Instance* p = instances) gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(count * sizeof(Instance)), p, BufferUsageARB.StreamDraw);

        // A camera's picture needs its texture bound, so the stream is cut there.
        int from = 0, at = 0;
        for (int i = 0; i < quads.Length; i++)
        {
            if (quads[i].Kind == QuadKind.Picture && quads[i].Source is RenderTarget { Uploaded: Renderer.TargetPicture picture })
            {
                DrawRange(from, at);
                Textures.Bind(gl, 1, picture.Texture);
                DrawRange(at, at + 1);
                from = at + 1;
            }
            if (IsDrawn(quads[i])) at++;
        }
        DrawRange(from, count);
    }

    void DrawRange(int from, int to)
    {
        if (to <= from) return;
        int start = from * sizeof(Instance);
        for (uint i = 0; i < 5; i++) gl.VertexAttribPointer(i, 4, VertexAttribPointerType.Float, false, (uint)sizeof(Instance), (void*)(start + i * 16));
        for (uint i = 0; i < 3; i++) gl.VertexAttribPointer(5 + i, 4, VertexAttribPointerType.UnsignedByte, true, (uint)sizeof(Instance), (void*)(start + 80 + i * 4));
        gl.DrawArraysInstanced(PrimitiveType.TriangleStrip, 0, 4, (uint)(to - from));
    }

    bool IsDrawn(in Quad q) => q.Kind switch
    {
        QuadKind.Glyph => GlyphOf(q).Width > 0,
        QuadKind.Sprite => SpriteOf(q) is not null,
        QuadKind.Picture => q.Source is RenderTarget { Uploaded: Renderer.TargetPicture },
        _ => true,
    };

    bool Fill(in Quad q, ref Instance to)
    {
        if (!IsDrawn(q)) return false;
        to = new Instance
        {
            Area = q.Area, ClipLeft = q.Clip.X, ClipTop = q.Clip.Y, ClipRight = q.Clip.X + q.Clip.Width, ClipBottom = q.Clip.Y + q.Clip.Height,
            Radius = Math.Min(q.Radius, Math.Min(q.Area.Width, q.Area.Height) / 2), BorderWidth = q.BorderWidth, Softness = q.Softness,
            Kind = (float)q.Kind, Turned = q.Turned, Share = q.Share, TopColour = q.Top, BottomColour = q.Bottom, BorderColour = q.Border,
        };
        if (q.Kind == QuadKind.Glyph)
        {
            var g = GlyphOf(q);
            to.Area = new(MathF.Round(q.Area.X) + g.X, MathF.Round(q.Area.Y) + g.Y, g.Width, g.Height);
            (to.Left, to.Top, to.Right, to.Bottom) = (g.Left, g.Top, g.Right, g.Bottom);
        }
        else if (q.Kind == QuadKind.Sprite) (to.Left, to.Top, to.Right, to.Bottom) = SpriteOf(q)!.Value;
        else if (q.Kind == QuadKind.Picture) (to.Left, to.Top, to.Right, to.Bottom) = (0, 1, 1, 0);
        return true;
    }

    // ---- painted when first needed ----

    Glyph GlyphOf(in Quad q)
    {
        var key = (q.Font, q.Glyph, q.PixelSize);
        if (glyphs.TryGetValue(key, out var known)) return known;
        using var font = new SKFont(Fonts.Typeface(q.Font), q.PixelSize);
        using var path = font.GetGlyphPath(q.Glyph);
        if (path is null || path.IsEmpty) return glyphs[key] = default;
        var bounds = path.Bounds;
        int x = (int)MathF.Floor(bounds.Left) - 1, y = (int)MathF.Floor(bounds.Top) - 1;
        int w = (int)MathF.Ceiling(bounds.Right) + 1 - x, h = (int)MathF.Ceiling(bounds.Bottom) + 1 - y;
        using var picture = new SKBitmap(new SKImageInfo(w, h, SKColorType.Alpha8, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(picture))
        {
            canvas.Clear();
            canvas.Translate(-x, -y);
            using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
            canvas.DrawPath(path, paint);
        }
        if (glyphAtlas.Add(picture) is not { } place)
        {
            glyphs.Clear();
            glyphAtlas.Empty();
            place = glyphAtlas.Add(picture) ?? default;
        }
        return glyphs[key] = new(x, y, w, h, place.Left, place.Top, place.Right, place.Bottom);
    }

    (float Left, float Top, float Right, float Bottom)? SpriteOf(in Quad q)
    {
        int w = Math.Clamp((int)MathF.Ceiling(q.Area.Width), 1, 1024), h = Math.Clamp((int)MathF.Ceiling(q.Area.Height), 1, 1024);
        var key = ((string)q.Source!, w, h);
        if (sprites.TryGetValue(key, out var known)) return known;
        if (Resources.Load<SpritePainter>(key.Item1) is not { } paint) return null;
        using var picture = new SKBitmap(new SKImageInfo(w, h, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(picture))
        {
            canvas.Clear();
            canvas.Scale(w / 100f, h / 100f);
            paint(canvas);
        }
        if (spriteAtlas.Add(picture) is not { } place)
        {
            sprites.Clear();
            spriteAtlas.Empty();
            place = spriteAtlas.Add(picture) ?? default;
        }
        return sprites[key] = place;
    }
}
