using Engine;
using Engine.Interface;
using SkiaSharp;

namespace Content.Sprites;

/// <summary>A postcard of each arena for the menu.</summary>
static class MapPictures
{
    const float Width = 320, Height = 180;

    public static void Offer()
    {
        Resources.Offer("MapImage/RuinKorrid", () => new Sprite(Ruin, Width, Height));
        Resources.Offer("MapImage/DarkcityKorrid", () => new Sprite(Darkcity, Width, Height));
    }

    static void Darkcity(SKCanvas canvas)
    {
        using var pen = new Pen(canvas);
        var random = new Random(4);
        pen.Gradient(0x141a3c, 0x6b3f6e, 0, 120).Box(0, 0, Width, Height).Flat();
        for (int i = 0; i < 26; i++) pen.Colour(0xffffff, .5f).Disc(random.Next(320), random.Next(60), .7f);
        foreach (var (x, top, width, colour) in (ReadOnlySpan<(float, float, float, uint)>)
            [(0, 62, 44, 0x343a58), (40, 38, 36, 0x2c3150), (80, 56, 40, 0x5b3f4a), (124, 30, 34, 0x353b5c), (162, 50, 38, 0x4a3344),
                (204, 40, 40, 0x2c3150), (248, 58, 36, 0x58414c), (286, 44, 40, 0x343a58)])
        {
            pen.Colour(colour).Box(x, top, width, 110);
            for (float y = top + 7; y < 112; y += 11)
                for (float w = x + 5; w < x + width - 5; w += 8)
                    if (random.Next(5) < 3) pen.Colour(random.Next(6) == 0 ? 0x7df0ffu : 0xffdf9eu, .9f).Box(w, y, 4, 5);
        }
        pen.Gradient(0x4a5068, 0x2a2f46, 112, 180).Box(0, 114, Width, 66).Flat().Colour(0x6c7288).Box(0, 110, Width, 6);
        pen.Colour(0x7a4d4a).Box(14, 84, 96, 40).Box(214, 88, 92, 36).Colour(0x9aa0b0).Box(10, 80, 104, 7).Box(210, 84, 100, 7);
        pen.Colour(0xc07bff).Box(24, 94, 60, 3).Colour(0x7dffb0).Box(228, 98, 54, 3).Colour(0xffdf9e).Box(26, 104, 22, 16)
            .Box(58, 104, 22, 16).Box(230, 106, 22, 14).Box(262, 106, 22, 14);
        for (int i = 0; i < 7; i++) pen.Colour(0xe9e6de).Shape(92 + i * 20, 150, 102 + i * 20, 150, 98 + i * 23, 172, 86 + i * 23, 172);
        pen.Colour(0x9aa0b0).Oval(160, 136, 40, 9).Colour(0x2a3550).Box(153, 92, 14, 42);
        foreach (var (y, colour) in (ReadOnlySpan<(float, uint)>)[(98, 0xc07bff), (108, 0x7df0ff), (118, 0xf0cf62)])
            pen.Colour(colour, .3f).Oval(160, y, 24, 8).Colour(colour).Oval(160, y, 17, 3);
    }

    static void Ruin(SKCanvas canvas)
    {
        using var pen = new Pen(canvas);
        pen.Gradient(0x3f86c9, 0xf4d9ac, 0, 120).Box(0, 0, Width, Height).Flat();
        foreach (var (x, y, size) in (ReadOnlySpan<(float, float, float)>)[(40, 30, 26), (70, 36, 18), (210, 22, 22), (240, 28, 30),
            (272, 32, 18)])
            pen.Colour(0xffffff, .7f).Oval(x, y, size, size * .3f);
        pen.Colour(0x9fb9a6).Path("M0 104 L60 74 L110 96 L170 66 L230 98 L280 78 L320 96 V130 H0 Z");
        foreach (var (x, y, w, colour) in (ReadOnlySpan<(float, float, float, uint)>)[(16, 78, 34, 0xd8b48a), (62, 88, 40, 0xe9dcc6),
            (226, 84, 42, 0xe0bd92), (276, 74, 34, 0xe9dcc6)])
        {
            pen.Colour(colour).Box(x, y, w, 46).Colour(0xf7ecd9).Box(x - 2, y - 3, w + 4, 5);
            for (int i = 0; i < 3; i++) pen.Colour(0x2f4666).Box(x + 6 + i * 10, y + 10, 4, 8);
        }
        Dome(pen, 110, 96, 22, 0x2f7f85);
        Dome(pen, 214, 92, 18, 0xd9694a);
        pen.Gradient(0xf0e2ca, 0xd3b88f, 108, 140).Box(0, 112, Width, 30).Flat().Colour(0x2f7f85).Box(0, 108, Width, 6);
        foreach (float x in (ReadOnlySpan<float>)[24, 92, 228, 296])
            pen.Colour(0xf5ead7).Box(x - 6, 104, 12, 40).Colour(0x2f7f85).Box(x - 8, 101, 16, 5);
        pen.Colour(0xc94a35).Path("M52 116 H66 V138 L59 133 L52 138 Z M254 116 H268 V138 L261 133 L254 138 Z");
        pen.Gradient(0xe6cfa4, 0xc3a477, 138, 180).Box(0, 140, Width, 40).Flat();
        pen.Colour(0x2f7f85).Oval(160, 163, 96, 15).Colour(0xd6b78a).Oval(160, 162, 88, 12);
        pen.Colour(0x26344f).Path("M134 158 L144 142 H176 L186 158 Z").Colour(0x5fe6ff, .35f).Disc(160, 118, 24)
            .Gradient(0xc8fbff, 0x35bfe0, 96, 140).Shape(160, 94, 171, 118, 160, 142, 149, 118).Flat();
        foreach (var (x, y, size) in (ReadOnlySpan<(float, float, float)>)[(36, 146, 15), (52, 150, 11), (276, 148, 16),
            (292, 152, 10)])
            pen.Colour(0x4f8a3a).Disc(x, y, size).Colour(0x8fb24a).Disc(x - 3, y - 4, size * .62f);
    }

    static void Dome(Pen pen, float x, float y, float radius, uint colour) =>
        pen.Colour(0xe9dcc6).Box(x - radius, y, radius * 2, 30).Gradient(colour, 0x1d4f60, y - radius, y + 6)
        .Path(FormattableString.Invariant(
            $"M{x - radius} {y} A{radius} {radius} 0 0 1 {x + radius} {y} Z")).Flat().Colour(colour).Box(x - 1, y - radius - 9, 2, 10);
}
