using Engine;
using Engine.Interface;
using SkiaSharp;

namespace Content.Sprites;

/// <summary>Simplified country flags, in the order of the table of countries.</summary>
static class Flags
{
    const float Width = 90, Height = 60;

    static readonly Action<Pen>[] all =
    [
        p =>
        {
            for (int i = 0; i < 7; i++) p.Colour(0xb93545).Box(0, i * Height / 6.5f, Width, Height / 13);
            p.Colour(0x2b3d73).Box(0, 0, 38, 32.3f);
            Stars(p, 0xffffff, 4, 3, 38, 32.3f, 3.4f);
        },
        p => Union(p, Width, Height),
        p => Rows(p, 0x1c1c1c, 0xd4262e, 0xf5c32c),
        p => Columns(p, 0x25408f, 0xffffff, 0xe0333f),
        p => Rows(p, 0xc22432, 0xf5c02e, 0xf5c02e, 0xc22432),
        p => Columns(p, 0x1f9152, 0xffffff, 0xcf2f3a),
        p => Rows(p, 0xaf2434, 0xffffff, 0x2a4b8d),
        p => Columns(p, 0x1c1c1c, 0xf7d43c, 0xe0333f),
        p => p.Colour(0xd62b33).Box(0, 0, Width, Height).Colour(0xffffff).Box(39, 13, 12, 34).Box(28, 24, 34, 12),
        p => Rows(p, 0xd9303c, 0xffffff, 0xd9303c),
        p => Cross(p, 0x1f6aa6, 0xf9cc2f),
        p => Cross(p, 0xbe2c3b, 0xffffff, 0x223a6b),
        p => Cross(p, 0xc8303d, 0xffffff),
        p => Cross(p, 0xffffff, 0x1f3f7e),
        p => Rows(p, 0xffffff, 0xd32c48),
        p =>
        {
            Rows(p, 0xffffff, 0xd03138);
            p.Colour(0x24497f).Shape(0, 0, 44, Height / 2, 0, Height);
        },
        p =>
        {
            Columns(p, 0x1c7a3f, 0x1c7a3f, 0xd9262f, 0xd9262f, 0xd9262f);
            p.Colour(0xf7cf3a).Disc(36, 30, 11).Colour(0xffffff).Box(31, 24, 10, 12, 3);
        },
        p =>
        {
            for (int i = 0; i < 5; i++) p.Colour(0x2460ab).Box(0, i * 13.33f, Width, 6.67f);
            p.Box(0, 0, 33.3f, 33.3f).Colour(0xffffff).Box(13.3f, 0, 6.7f, 33.3f).Box(0, 13.3f, 33.3f, 6.7f);
        },
        p => p.Colour(0xd92331).Box(0, 0, Width, Height).Colour(0xffffff).Disc(34, 30, 15).Colour(0xd92331).Disc(38, 30, 12)
        .Colour(0xffffff).Star(53, 30, 7.5f),
        p => p.Colour(0xbf2a33).Box(0, 0, Width, Height).Colour(0x1d7044).Star(45, 31, 15).Colour(0xbf2a33).Star(45, 31, 9),
        p =>
        {
            Rows(p, 0xcb2231, 0xffffff, 0x1c1c1c);
            p.Colour(0xc99a2e).Star(45, 30, 8, 4, .5f);
        },
        p => Columns(p, 0x178a52, 0xffffff, 0x178a52),
        p =>
        {
            Rows(p, 0x1c1c1c, 0xb52b2b, 0x1d7a37);
            p.Colour(0xffffff).Box(0, 18, Width, 3).Box(0, 39, Width, 3).Oval(45, 30, 10, 20).Colour(0xb52b2b).Oval(45, 30, 7, 17);
        },
        p =>
        {
            Rows(p, 0xda3a31, 0x1f7a4d, 0x24408f);
            p.Colour(0xffffff).Line(4, 0, 19, 90, 19).Line(4, 0, 41, 90, 41).Colour(0x1f7a4d).Line(14, 0, 0, 42, 30, 0, 60).Colour(0xf5b92e)
                .Shape(0, 8, 32, 30, 0, 52).Colour(0x1c1c1c).Shape(0, 13, 25, 30, 0, 47);
        },
        p =>
        {
            Rows(p, 0xf39a3c, 0xffffff, 0x1f8a3f);
            p.Colour(0x25408f).Ring(45, 30, 7, 2).Star(45, 30, 6, 12, .3f);
        },
        p => p.Colour(0xffffff).Box(0, 0, Width, Height).Colour(0xc42a45).Disc(45, 30, 18),
        p =>
        {
            p.Colour(0xffffff).Box(0, 0, Width, Height).Colour(0xcb3140).Disc(45, 30, 15).Colour(0x23488f)
                .Path("M30 30 A15 15 0 0 0 60 30 A7.5 7.5 0 0 0 45 30 A7.5 7.5 0 0 1 30 30 Z").Colour(0x222222);
            foreach (var (x, y, slant) in (ReadOnlySpan<(float, float, float)>)[(17, 13, -1), (73, 47, -1), (73, 13, 1), (17, 47, 1)])
                for (int i = -1; i <= 1; i++)
                    p.Line(2.2f, x + i * 3.4f - 4 * slant * .55f, y - 4 + i * slant * 2.4f, x + i * 3.4f + 4 * slant * .55f,
                        y + 4 + i * slant * 2.4f);
        },
        p =>
        {
            Ensign(p);
            p.Colour(0xffffff).Star(22, 45, 7, 7, .45f);
            foreach (var (x, y) in (ReadOnlySpan<(float, float)>)[(68, 10), (79, 23), (57, 27), (68, 50), (73, 33)]) p.Star(x, y, 4, 7,
                .45f);
        },
        p => p.Colour(0x1f9a4a).Box(0, 0, Width, Height).Colour(0xf8d434).Shape(45, 6, 83, 30, 45, 54, 7, 30).Colour(0x25408f)
        .Disc(45, 30, 13).Colour(0xffffff).Arc(42, 46, 20, 2.4f, 234, 62),
        p =>
        {
            Columns(p, 0x1a7550, 0xffffff, 0xca2b38);
            p.Colour(0x8a6a3a).Disc(45, 29, 6).Colour(0x4f8a4a).Arc(45, 29, 8.5f, 2, 10, 160);
        },
        p =>
        {
            p.Colour(0x2a5ca8).Box(0, 0, Width, Height).Colour(0xffffff).Ring(45, 30, 21, 3).Line(3, 45, 9, 45, 51).Line(3, 24, 30, 66, 30);
            p.Arc(24, 30, 29, 3, -46, 92).Arc(66, 30, 29, 3, 134, 92);
        },
        p =>
        {
            Rows(p, 0x75aadb, 0xffffff, 0x75aadb);
            p.Colour(0xf0b32e).Star(45, 30, 8, 12, .6f);
        },
        p => p.Colour(0x146b50).Box(0, 0, Width, Height).Colour(0xd92f42).Disc(40, 30, 18),
        p => Rows(p, 0xffffff, 0x1a9572, 0xd0313a),
        p =>
        {
            Columns(p, 0xd52b34, 0xffffff, 0xffffff, 0xd52b34);
            p.Colour(0xd52b34).Path("M45 10 L49 18 L54 16 L52 27 L58 22 L60 26 L66 25 L63 32 L66 34 L55 42 L56 46 L46.5 44.5 L47 52 L43 52 "
                + "L43.5 44.5 L34 46 L35 42 L24 34 L27 32 L24 25 L30 26 L32 22 L38 27 L36 16 L41 18 Z");
        },
        p =>
        {
            Rows(p, 0xffffff, 0xd0313a);
            p.Colour(0x24408f).Box(0, 0, 30, 30).Colour(0xffffff).Star(15, 15, 9);
        },
        p =>
        {
            p.Colour(0xd92a2e).Box(0, 0, Width, Height).Colour(0xf8d434).Star(17, 18, 11);
            foreach (var (x, y) in (ReadOnlySpan<(float, float)>)[(34, 7), (41, 14), (41, 24), (34, 31)]) p.Star(x, y, 4);
        },
        p => Rows(p, 0xf8d434, 0xf8d434, 0x25408f, 0xcb2b38),
        p =>
        {
            Columns(p, 0x1a7a46, 0xffffff);
            p.Colour(0xd0313a).Arc(45, 30, 12, 4, 45, 270).Star(50, 30, 6);
        },
        p =>
        {
            Rows(p, 0x1f9a4a, 0xf8d434, 0xd0313a);
            p.Colour(0x2460ab).Disc(45, 30, 15).Colour(0xf8d434).Star(45, 30, 11);
        },
        p => Rows(p, 0xcb3140, 0xffffff, 0x3d7350),
        p => Rows(p, 0xd0313a, 0xffffff),
        p => Columns(p, 0x1f9a5a, 0xffffff, 0xf58a3c),
        p =>
        {
            Rows(p, 0x2a9a4a, 0xffffff, 0xd0313a);
            p.Colour(0xd0313a).Ring(45, 30, 6, 2).Line(2, 45, 22, 45, 38);
        },
        p =>
        {
            for (int i = 0; i < 7; i++) p.Colour(0xcb2b38).Box(0, i * Height / 7, Width, Height / 14);
            p.Colour(0x24367f).Box(0, 0, 46, 34.3f).Colour(0xf8d434).Arc(18, 17, 9, 4, 45, 270).Star(29, 17, 8, 14, .5f);
        },
        p =>
        {
            Ensign(p);
            foreach (var (x, y) in (ReadOnlySpan<(float, float)>)[(68, 11), (79, 23), (58, 26), (68, 48)])
                p.Colour(0xffffff).Star(x, y, 6).Colour(0xcb2b3a).Star(x, y, 4);
        },
        p => Columns(p, 0xd0313a, 0xffffff, 0xd0313a),
        p =>
        {
            Rows(p, 0x25408f, 0xcb2b38);
            p.Colour(0xffffff).Shape(0, 0, 46, 30, 0, 60).Colour(0xf5c02e).Star(16, 30, 8, 8, .5f);
        },
        p => p.Colour(0x17563a).Box(0, 0, Width, Height).Colour(0xffffff).Box(0, 0, 22, Height).Arc(55, 31, 13, 4, 0, 270).Star(63, 22, 6),
        p => Columns(p, 0x25408f, 0xf8d434, 0xcb2b38),
        p => Rows(p, 0xffffff, 0x2a4fa0, 0xd0313a),
        p => p.Colour(0x1a7a46).Box(0, 0, Width, Height).Colour(0xffffff).Box(22, 20, 46, 7, 3)
            .Line(3, 24, 40, 66, 40).Line(3, 60, 36, 60, 44),
        p => Rows(p, 0xb52b3a, 0xffffff, 0x2d3470, 0x2d3470, 0xffffff, 0xb52b3a),
        p => Rows(p, 0x2a6fc0, 0xf8d434),
        p => p.Colour(0xd0313a).Box(0, 0, Width, Height).Colour(0xf8d434).Star(45, 31, 17),
    ];

    public static void Register()
    {
        for (int i = 0; i < all.Length; i++)
        {
            var draw = all[i];
            Resources.Register($"Flag/{i + 1}", () => new Sprite(canvas =>
            {
                using var cloth = new SKRoundRect(new(0, 0, Width, Height), 5);
                canvas.ClipRoundRect(cloth, antialias: true);
                canvas.Clear(SKColors.White);
                using var pen = new Pen(canvas);
                draw(pen);
            }, Width, Height));
        }
    }

    static void Rows(Pen p, params ReadOnlySpan<uint> colours)
    {
        for (int i = 0; i < colours.Length; i++)
            p.Colour(colours[i]).Box(0, i * Height / colours.Length, Width, Height / colours.Length + .5f);
    }

    static void Columns(Pen p, params ReadOnlySpan<uint> colours)
    {
        for (int i = 0; i < colours.Length; i++)
            p.Colour(colours[i]).Box(i * Width / colours.Length, 0, Width / colours.Length + .5f, Height);
    }

    /// <summary>A Nordic cross, with an optional inner cross in a third colour.</summary>
    static void Cross(Pen p, uint field, uint cross, uint inner = 0)
    {
        p.Colour(field).Box(0, 0, Width, Height).Colour(cross).Box(25, 0, 12, Height).Box(0, 24, Width, 12);
        if (inner != 0) p.Colour(inner).Box(28, 0, 6, Height).Box(0, 27, Width, 6);
    }

    static void Stars(Pen p, uint colour, int across, int down, float width, float height, float size)
    {
        p.Colour(colour);
        for (int x = 0; x < across; x++) for (int y = 0; y < down; y++) p.Star((x + .5f) * width / across, (y + .5f) * height / down, size);
    }

    /// <summary>A blue field with the union flag in its corner.</summary>
    static void Ensign(Pen p)
    {
        p.Colour(0x24367f).Box(0, 0, Width, Height);
        p.Canvas.Save();
        p.Canvas.ClipRect(new(0, 0, Width / 2, Height / 2));
        Union(p, Width / 2, Height / 2);
        p.Canvas.Restore();
    }

    static void Union(Pen p, float w, float h)
    {
        float unit = h / 60;
        p.Colour(0x24367f).Box(0, 0, w, h).Colour(0xffffff).Line(12 * unit, 0, 0, w, h).Line(12 * unit, 0, h, w, 0).Colour(0xcb2b3a)
            .Line(4 * unit, 0, 0, w, h).Line(4 * unit, 0, h, w, 0);
        p.Colour(0xffffff).Box(w / 2 - 10 * unit, 0, 20 * unit, h).Box(0, h / 2 - 10 * unit, w, 20 * unit);
        p.Colour(0xcb2b3a).Box(w / 2 - 6 * unit, 0, 12 * unit, h).Box(0, h / 2 - 6 * unit, w, 12 * unit);
    }
}
