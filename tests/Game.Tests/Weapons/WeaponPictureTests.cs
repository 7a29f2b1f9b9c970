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
        using var drawn = Draw(id);
        int rows = Enumerable.Range(0, drawn.Height).Count(y => Enumerable.Range(0, drawn.Width).Any(x => IsDrawn(drawn, x, y)));
        int columns = Enumerable.Range(0, drawn.Width).Count(x => Enumerable.Range(0, drawn.Height).Any(y => IsDrawn(drawn, x, y)));
        Assert.InRange(Math.Max(rows / (float)drawn.Height, columns / (float)drawn.Width), .8f, 1);
    }

    [Fact]
    public void The_stripes_of_a_flashbang_go_all_the_way_across()
    {
        using var drawn = Draw(WeaponIds.Flashbang);
        int striped = 0;
        for (int y = drawn.Height / 3; y < drawn.Height; y++)     // below the pin
        {
            int[] light = [.. Enumerable.Range(0, drawn.Width).Where(x => drawn.GetPixel(x, y) is { Red: > 200, Alpha: 255 })];
            if (light.Length == 0) continue;
            striped++;
            Assert.Equal(light[^1] - light[0] + 1, light.Length);
        }
        Assert.InRange(striped, 10, 30);
    }

    [Fact]
    public void A_shield_is_seen_from_the_front()
    {
        using var drawn = Draw(40);
        int accent = drawn.Pixels.Count(static p => p.Alpha == 255 && p.Green > p.Red + 50);
        Assert.InRange(accent / (float)drawn.Pixels.Length, .03f, .2f);
    }

    static SKBitmap Draw(int id)
    {
        var picture = Resources.Load<Sprite>($"GunImage/{id}")!;
        var drawn = new SKBitmap((int)picture.Width, (int)picture.Height);
        using var canvas = new SKCanvas(drawn);
        picture.Paint(canvas);
        return drawn;
    }

    static bool IsDrawn(SKBitmap drawn, int x, int y) => drawn.GetPixel(x, y).Alpha > 128;
}
