namespace Content.Sprites;

/// <summary>Pictures of the arenas for the menu, drawn on 320 by 180 units.</summary>
static class ArenaPreviews
{
    public static void Ruins(Pen pen)
    {
        pen.Gradient(0x3f86c9, 0xf4d9ac, 0, 120).Box(0, 0, 320, 180).Flat();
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
        pen.Gradient(0xf0e2ca, 0xd3b88f, 108, 140).Box(0, 112, 320, 30).Flat().Colour(0x2f7f85).Box(0, 108, 320, 6);
        foreach (float x in (ReadOnlySpan<float>)[24, 92, 228, 296])
            pen.Colour(0xf5ead7).Box(x - 6, 104, 12, 40).Colour(0x2f7f85).Box(x - 8, 101, 16, 5);
        pen.Colour(0xc94a35).Path("M52 116 H66 V138 L59 133 L52 138 Z M254 116 H268 V138 L261 133 L254 138 Z");
        pen.Gradient(0xe6cfa4, 0xc3a477, 138, 180).Box(0, 140, 320, 40).Flat();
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

    public static void DarkCity(Pen pen)
    {
        var random = new Random(4);
        pen.Gradient(0x141a3c, 0x6b3f6e, 0, 120).Box(0, 0, 320, 180).Flat();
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
        pen.Gradient(0x4a5068, 0x2a2f46, 112, 180).Box(0, 114, 320, 66).Flat().Colour(0x6c7288).Box(0, 110, 320, 6);
        pen.Colour(0x7a4d4a).Box(14, 84, 96, 40).Box(214, 88, 92, 36).Colour(0x9aa0b0).Box(10, 80, 104, 7).Box(210, 84, 100, 7);
        pen.Colour(0xc07bff).Box(24, 94, 60, 3).Colour(0x7dffb0).Box(228, 98, 54, 3).Colour(0xffdf9e).Box(26, 104, 22, 16)
            .Box(58, 104, 22, 16).Box(230, 106, 22, 14).Box(262, 106, 22, 14);
        for (int i = 0; i < 7; i++) pen.Colour(0xe9e6de).Shape(92 + i * 20, 150, 102 + i * 20, 150, 98 + i * 23, 172, 86 + i * 23, 172);
        pen.Colour(0x9aa0b0).Oval(160, 136, 40, 9).Colour(0x2a3550).Box(153, 92, 14, 42);
        foreach (var (y, colour) in (ReadOnlySpan<(float, uint)>)[(98, 0xc07bff), (108, 0x7df0ff), (118, 0xf0cf62)])
            pen.Colour(colour, .3f).Oval(160, y, 24, 8).Colour(colour).Oval(160, y, 17, 3);
    }

    public static void OilFactory(Pen pen)
    {
        pen.Gradient(0x5a6fa8, 0xf7b26a, 0, 112).Box(0, 0, 320, 180).Flat().Colour(0xfff0c8, .9f).Disc(246, 92, 15);
        foreach (float x in (ReadOnlySpan<float>)[34, 128, 282])
            pen.Colour(0x6f6a78).Box(x, 44, 6, 80).Colour(0xff9a3a)
                .Path(FormattableString.Invariant($"M{x - 3} 44 Q{x + 3} 12 {x + 9} 44 Z")).Colour(0xffe39a).Disc(x + 3, 39, 4);
        foreach (var (x, y, w, h, band) in (ReadOnlySpan<(float, float, float, float, uint)>)[(52, 84, 54, 46, 0x2f7f85),
            (176, 78, 62, 52, 0xa8623c), (112, 96, 38, 34, 0xf0b43a)])
            pen.Colour(0xf1e8d8).Box(x, y, w, h, 4).Colour(band).Box(x, y + h * .4f, w, h * .24f).Colour(0x8b95a5)
                .Box(x - 1, y + h * .34f, w + 2, 2).Box(x - 1, y + h * .66f, w + 2, 2);
        pen.Gradient(0xd9a566, 0xa87240, 124, 180).Box(0, 126, 320, 54).Flat();
        pen.Colour(0xa8623c).Box(0, 104, 320, 9).Colour(0x8b95a5).Box(0, 112, 320, 4).Colour(0xf0b43a).Box(0, 94, 320, 2);
        for (int i = 0; i < 11; i++) pen.Colour(0xf0b43a).Box(4 + i * 31, 94, 2, 20);
        foreach (float x in (ReadOnlySpan<float>)[18, 156, 292]) pen.Colour(0x7d4a30).Box(x, 114, 7, 38);
        pen.Colour(0x1d4f5c).Box(54, 140, 62, 28, 2).Colour(0x2f7f85).Box(57, 142, 56, 24, 2).Colour(0xc26a3e).Box(206, 136, 70, 34, 2)
            .Colour(0xa8623c).Box(209, 139, 64, 28, 2);
    }

    public static void Afghanistan(Pen pen)
    {
        pen.Gradient(0x4b8fd0, 0xf0dcc0, 0, 110).Box(0, 0, 320, 180).Flat();
        pen.Colour(0xa99cae).Path("M0 96 L44 30 L82 74 L128 16 L180 78 L222 34 L262 70 L320 26 V130 H0 Z").Colour(0xf6f1ee)
            .Path("M128 16 L112 36 L124 33 L132 42 L144 35 Z M222 34 L210 48 L221 46 L232 48 Z");
        pen.Colour(0xc4a48e).Path("M0 112 L60 70 L120 104 L190 66 L250 100 L320 74 V136 H0 Z");
        foreach (var (x, y, w, h, door) in (ReadOnlySpan<(float, float, float, float, uint)>)
            [(10, 86, 66, 50, 0x2f7f85), (66, 100, 50, 40, 0xb0743f), (204, 94, 58, 46, 0x1d4f5c), (250, 82, 60, 56, 0xdd9c52)])
        {
            pen.Colour(0xd0a676).Box(x, y, w, h, 5).Colour(0xe3c598).Box(x + 2, y, w - 4, 6, 3);
            for (float beam = x + 7; beam < x + w - 6; beam += 9) pen.Colour(0x7d4e2c).Box(beam, y + 10, 3, 3);
            pen.Colour(door)
                .Path(FormattableString.Invariant($"M{x + w * .3f} {y + h} V{y + h * .62f} A8 8 0 0 1 {x + w * .3f + 16} {y + h * .62f} V{y
                    + h} Z"));
        }
        pen.Gradient(0xdcb98a, 0xb98e5e, 134, 180).Box(0, 136, 320, 44).Flat();
        pen.Colour(0x7d4e2c).Box(157, 100, 7, 50).Colour(0x6a9b3f).Disc(160, 88, 25).Disc(140, 98, 16).Disc(181, 98, 17).Colour(0x8fb24a)
            .Disc(153, 80, 15);
        pen.Colour(0xa47c55).Oval(160, 151, 28, 8).Colour(0x2f7f85).Shape(40, 156, 106, 156, 92, 174, 22, 174).Colour(0xf1e8d8)
            .Shape(64, 160, 76, 165, 62, 170, 50, 165);
        for (int i = 0; i < 6; i++)
            pen.Colour(i % 2 == 0 ? 0xd9694au : 0xf1e8d8u)
                .Shape(214 + i * 12, 138, 226 + i * 12, 138, 230 + i * 12, 154, 218 + i * 12, 154);
    }

    public static void IceWorld(Pen pen)
    {
        pen.Gradient(0x5d9fd6, 0xf2e6e0, 0, 104).Box(0, 0, 320, 180).Flat();
        pen.Colour(0xb7cbe2).Path("M0 100 L40 40 L80 82 L120 28 L170 86 L214 44 L256 84 L296 36 L320 60 V130 H0 Z").Colour(0xf2f7fc)
            .Path("M40 40 L26 62 L40 56 L54 60 Z M120 28 L102 54 L120 46 L138 56 Z" +
                "M214 44 L200 64 L214 58 L228 62 Z M296 36 L282 58 L296 52 L308 56 Z");
        foreach (var (x, size) in (ReadOnlySpan<(float, float)>)[(18, 1), (44, .8f), (282, .9f), (306, 1.1f)])
            for (int i = 0; i < 3; i++)
                pen.Colour(0x3f7a4b)
                    .Shape(x, 78 + i * 13 - 12 * size, x + (9 + i * 3) * size, 96 + i * 13, x - (9 + i * 3) * size, 96 + i * 13)
                    .Colour(0xf2f7fc).Shape(x, 78 + i * 13 - 12 * size, x + 6 * size, 88 + i * 13, x - 6 * size, 88 + i * 13);
        pen.Gradient(0xf2f7fc, 0xcfdfee, 118, 180).Box(0, 120, 320, 60).Flat().Colour(0x8ec2de).Oval(160, 152, 118, 22).Colour(0x6fb0d4)
            .Oval(160, 150, 96, 15);
        pen.Colour(0x1d4f5c).Shape(74, 104, 246, 104, 226, 140, 94, 140).Colour(0xa8623c).Shape(84, 126, 236, 126, 226, 142, 94, 142)
            .Colour(0xf1e8d8).Box(80, 108, 160, 3);
        pen.Colour(0xf1e8d8).Box(136, 76, 50, 28, 3).Colour(0xdd9c52).Box(144, 64, 34, 14, 3).Colour(0x2a3550).Box(160, 34, 2, 32)
            .Box(142, 84, 8, 7).Box(156, 84, 8, 7).Box(170, 84, 8, 7);
        foreach (float x in (ReadOnlySpan<float>)[30, 290])
            pen.Colour(0x5fa6cf).Shape(x - 12, 164, x - 16, 134, x - 2, 160).Colour(0x9fd0e8).Shape(x - 8, 166, x, 116, x + 8, 166)
                .Colour(0x7dbbdc).Shape(x + 2, 164, x + 18, 138, x + 14, 166);
    }
}
