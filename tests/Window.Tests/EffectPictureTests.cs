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
    public void A_fading_flash_darkens_nothing_behind_it() => Draw((world, brightness) =>
    {
        int sky = brightness(0);
        world.Drawing.Effects.Emit(new(eye + new Vector3(0, 0, 5), default, Life: 1, 2, 2, Vector4.One, ParticleShape.Star));
        for (int i = 0; i < 45; i++) world.Step(World.PhysicsStep);
        Assert.InRange(brightness(0), sky - 3, 255);
    });

    [DrawnFact]
    public void Smoke_right_in_front_of_the_camera_has_no_edge_across_it() => Draw((world, brightness) =>
    {
        world.Drawing.Atmosphere = new() { SunDirection = Vector3.UnitX };
        world.Drawing.Effects.Emit(new(eye + new Vector3(0, 0, 2), default, Life: 9, 6, 6, Vector4.One, ParticleShape.Smoke));
        for (int i = 0; i < 20; i++) world.Step(World.PhysicsStep);
        Assert.InRange(brightness(3) - brightness(-3), -5, 5);
    });

    [DrawnFact]
    public void Smoke_is_visible_under_a_bridge()
    {
        foreach (var level in (ReadOnlySpan<QualityLevel>)[QualityLevel.Low, QualityLevel.High]) Draw((world, brightness) =>
        {
            var bridge = new MeshBuilder();
            bridge.Box(new(0, 7, 0), new(30, 1, 30), 0);
            using (world.Enter()) world.Add("bridge").Attach(new MeshView(bridge.Build()) { Static = true });
            int sky = brightness(0);
            world.Drawing.Effects.Emit(new(eye + new Vector3(0, 0, 5), default, Life: 9, 3, 3, new(0, 0, 0, 1), ParticleShape.Smoke));
            for (int i = 0; i < 20; i++) world.Step(World.PhysicsStep);
            Assert.InRange(brightness(0), 0, sky * 2 / 3);
        }, level);
    }

    [DrawnFact]
    public void Smoke_hides_the_soot_of_a_later_explosion_behind_it() => Draw((world, brightness) =>
    {
        Emit(distance: 5, Vector4.One);
        int smoke = brightness(0);
        Emit(distance: 9, new(0, 0, 0, 1));
        Assert.InRange(brightness(0), smoke - 10, 255);

        void Emit(float distance, Vector4 colour)
        {
            for (int i = 0; i < 5; i++)
                world.Drawing.Effects.Emit(new(eye + new Vector3(0, 0, distance), default, Life: 9, 3, 3, colour, ParticleShape.Smoke));
            for (int i = 0; i < 50; i++) world.Step(World.PhysicsStep);
        }
    });

    static readonly Vector3 eye = new(0, 3, 0);

    /// <summary>Draws the sky with effects. The brightness is that of a pixel on the diagonal through the centre.</summary>
    void Draw(Action<World, Func<int, int>> test, QualityLevel level = QualityLevel.High)
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        using var window = new DesktopWindow("effects", (160, 90));
        var world = new World();
        var renderer = new Renderer(window, world, level);
        using (world.Enter()) world.Add(new SceneObject("camera") { LocalPosition = eye }).Attach(new Camera());
        test(world, pixel =>
        {
            world.Step(World.PhysicsStep);
            for (int i = 0; i < 20 || !world.Drawing.IsSceneReady; i++) renderer.Draw();
            renderer.SaveScreenshot(run.File("sky.png"));
            using var picture = SKBitmap.Decode(run.File("sky.png"));
            return picture.GetPixel(picture.Width / 2 + pixel, picture.Height / 2 + pixel).Green;
        });
    }
}
