using Engine;
using Engine.Interface;
using Game.Match;
using SkiaSharp;

namespace Content.Sprites;

/// <summary>Medals for special kills, and level badges.</summary>
static class Medals
{
    static readonly (uint Light, uint Dark)
        bronze = (0xf3b27a, 0x9a5526), silver = (0xe6eef7, 0x7d8ea3), gold = (0xffe08a, 0xd98a1e), red = (0xff8f78, 0xb3261a),
        violet = (0xd9a3ff, 0x6a2fb5);

    static readonly (uint Light, uint Dark)[] ranks = [bronze, silver, gold, red, violet];

    public static void Register()
    {
        foreach (var medal in Medal.All) Resources.Register(medal.Sprite, () => new Sprite(canvas => Draw(medal, canvas)));
        for (int level = 1; level <= 50; level++) Shield(level);
    }

    static (uint Light, uint Dark) Shades(MedalColour colour) => colour switch
    {
        MedalColour.Bronze => bronze,
        MedalColour.Silver => silver,
        MedalColour.Gold => gold,
        MedalColour.Red => red,
        MedalColour.Violet => violet,
        MedalColour.Teal => (0x8ff0e6, 0x1c8087),
        MedalColour.Blue => (0x9cc8ff, 0x2453b8),
        MedalColour.Green => (0xb6ee8f, 0x3b8a35),
    };

    static void Draw(Medal medal, SKCanvas canvas)
    {
        var (light, dark) = Shades(medal.Colour);
        using var pen = new Pen(canvas, 0x0d1626, .9f);
        pen.Star(50, 50, 49, 8, .86f).Gradient(light, dark, 6, 94).Star(50, 50, 44, 8, .86f).Flat();
        pen.Colour(0x101b2e, .92f).Disc(50, 50, 32).Colour(light, .9f).Ring(50, 50, 32, 2.5f).Colour(0xffffff, .35f)
            .Arc(50, 50, 38, 2.5f, 200, 140);
        if (int.TryParse(medal.Sign, out int kills)) Number(canvas, kills, 50, 69, kills > 9 ? 44 : 52);
        else Sign(canvas, medal.Sign, 50, 50, 46);
    }

    /// <summary>The badge changes its shape and metal every ten levels.</summary>
    static void Shield(int level) => Resources.Register($"Level/{level}", () => new Sprite(canvas =>
    {
        int rank = (level - 1) / 10;
        var (light, dark) = ranks[rank];
        const string shield = "M50 4 L90 18 V50 C90 74 72 88 50 97 C28 88 10 74 10 50 V18 Z",
            inner = "M50 15 L79 25 V50 C79 67 66 78 50 85 C34 78 21 67 21 50 V25 Z";
        using var pen = new Pen(canvas, 0x0d1626, .9f);
        for (int wing = 0; wing < rank; wing++) pen.Gradient(light, dark).Star(50, 50, 50 - wing * 2, 6 + rank * 2, .8f).Flat();
        pen.Colour(0x0d1626).Path(shield).Gradient(light, dark, 8, 94);
        canvas.Save();
        canvas.Scale(.93f, .93f, 50, 50);
        pen.Path(shield);
        canvas.Restore();
        pen.Flat().Colour(0x14223a, .94f).Path(inner);
        Number(canvas, level, 50, 64, 40);
        for (int i = 0; i <= (level - 1) % 10 / 3; i++) pen.Colour(light).Star(50 + (i - (level - 1) % 10 / 3 / 2f) * 11, 76, 5);
    }));

    static void Number(SKCanvas canvas, int number, float x, float baseline, float size)
    {
        using var font = new SKFont(Fonts.Typeface((int)Weight.Black), size);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        canvas.DrawText(number.ToString(), x, baseline, SKTextAlign.Center, font, paint);
    }

    /// <summary>Draws another sprite, scaled down, around a point.</summary>
    static void Sign(SKCanvas canvas, string name, float x, float y, float size)
    {
        if (Resources.Load<Sprite>(name) is not { } sprite) return;
        canvas.SaveLayer();                                       // icons cut holes, which must not go through the medal
        canvas.Translate(x - size / 2, y - size / 2);
        canvas.Scale(size / sprite.Width, size / sprite.Height);
        sprite.Paint(canvas);
        canvas.Restore();
    }
}
