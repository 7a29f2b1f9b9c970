using System.Numerics;
using Engine;
using Engine.Desktop;
using Engine.Desktop.Rendering;
using Engine.Drawing;
using SDL;
using SkiaSharp;

namespace Tests;

[Collection(nameof(DesktopWindow))]                             // one at a time
public sealed class EffectPictureTests : IDisposable
{
    readonly Run run = new();

    public void Dispose() => run.Dispose();

    [DrawnFact]
    public void A_fading_flash_darkens_nothing_behind_it()
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        using var window = new DesktopWindow("effects", (160, 90));
        var world = new World();
        var renderer = new Renderer(window, world, QualityLevel.High);
        using (world.Enter()) world.Add("camera").Attach(new Camera());
        int sky = Brightness();
        world.Drawing.Effects.Emit(new(new(0, 0, 5), default, Life: 1, 2, 2, Vector4.One, ParticleShape.Star));
        for (int i = 0; i < 45; i++) world.Step(World.PhysicsStep);
        Assert.InRange(Brightness(), sky - 3, 255);

        int Brightness()
        {
            world.Step(World.PhysicsStep);
            for (int i = 0; i < 20 || !world.Drawing.IsSceneReady; i++) renderer.Draw();
            renderer.SaveScreenshot(run.File("sky.png"));
            using var picture = SKBitmap.Decode(run.File("sky.png"));
            return picture.GetPixel(picture.Width / 2, picture.Height / 2).Green;
        }
    }
}
