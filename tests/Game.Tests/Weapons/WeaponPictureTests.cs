using Content;
using Engine;
using Engine.Interface;
using Game.Core;
using SkiaSharp;

namespace Tests;

/// <summary>Pictures of weapons in shops and windows.</summary>
public sealed class WeaponPictureTests : GameTest
{
    static WeaponPictureTests() => GameContent.Register();

    [Theory]
    [InlineData(WeaponIds.Grenade), InlineData(WeaponIds.Flashbang), InlineData(WeaponIds.Medkit), InlineData(WeaponIds.RemoteBomb)]
    public void Small_items_fill_their_picture(int id)
    {
        var picture = Resources.Load<Sprite>($"GunImage/{id}")!;
        using var drawn = new SKBitmap((int)picture.Width, (int)picture.Height);
        using (var canvas = new SKCanvas(drawn)) picture.Paint(canvas);
        int rows = Enumerable.Range(0, drawn.Height).Count(y => Enumerable.Range(0, drawn.Width).Any(x => IsDrawn(x, y)));
        int columns = Enumerable.Range(0, drawn.Width).Count(x => Enumerable.Range(0, drawn.Height).Any(y => IsDrawn(x, y)));
        Assert.InRange(Math.Max(rows / picture.Height, columns / picture.Width), .8f, 1);

        bool IsDrawn(int x, int y) => drawn.GetPixel(x, y).Alpha > 128;
    }
}
