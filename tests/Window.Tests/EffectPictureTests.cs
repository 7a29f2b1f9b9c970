/*
 * Draws small scenes with the real renderer in an offscreen window and judges them by the green
 * values of their pixels. DrawScene sets up a window, world, renderer and camera for each call,
 * and hands the test a function that steps the world, draws it and returns a bitmap. Draw builds
 * on it for tests that need the brightness of a single pixel, while Difference compares two whole
 * pictures. Each picture moves the world on by a step, so the order of pictures and effects
 * matters, and the limits leave room for small changes.
 */
using System.Numerics;
using Engine;
using Engine.Desktop;
using Engine.Desktop.Rendering;
using Engine.Drawing;
using Game.Weapons.Guns;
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
        // The brightness is read while the star fades. It may exceed that of the sky, but fall
        // below it by 3 at most.
        for (int i = 0; i < 45; i++) world.Step(World.PhysicsStep);
        Assert.InRange(brightness(0), sky - 3, 255);
    });

    [DrawnFact]
    public void Smoke_right_in_front_of_the_camera_has_no_edge_across_it() => Draw((world, brightness) =>
    {
        world.Drawing.Atmosphere = new() { SunDirection = Vector3.UnitX };
        world.Drawing.Effects.Emit(new(eye + new Vector3(0, 0, 2), default, Life: 9, 6, 6, Vector4.One, ParticleShape.Smoke));
        for (int i = 0; i < 20; i++) world.Step(World.PhysicsStep);
        // Compares two pixels on either side of the centre, at (83, 48) and (77, 42) in a picture
        // of 160 × 90. An edge between them would make one clearly brighter.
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
            // Measured with the bridge in place, so that its own effect on the picture isn't
            // mistaken for that of the smoke.
            int sky = brightness(0);
            world.Drawing.Effects.Emit(new(eye + new Vector3(0, 0, 5), default, Life: 9, 3, 3, new(0, 0, 0, 1), ParticleShape.Smoke));
            for (int i = 0; i < 20; i++) world.Step(World.PhysicsStep);
            // Black smoke has to take away at least a third of the brightness: from 150, for
            // example, to 100 or less.
            Assert.InRange(brightness(0), 0, sky * 2 / 3);
        }, level);
    }

    [DrawnFact]
    public void Smoke_hides_the_fire_and_soot_of_a_later_explosion_behind_it_but_not_the_flash_of_your_own_gun()
    {
        foreach (var level in (ReadOnlySpan<QualityLevel>)[QualityLevel.Low, QualityLevel.High]) Draw((world, brightness) =>
        {
            // The effects add up in one world: each Emit leaves the earlier particles there, so
            // each brightness is compared with the one measured just before the new effect.
            Emit(distance: 5, Vector4.One, ParticleShape.Smoke);
            int smoke = brightness(0);
            Emit(distance: 9, new(5, 3, 1, 1), ParticleShape.Glow);
            Assert.InRange(brightness(0), smoke - 10, smoke + 10);
            Emit(distance: 9, new(0, 0, 0, 1), ParticleShape.Smoke);
            Assert.InRange(brightness(0), smoke - 10, smoke + 10);
            Emit(distance: 1, new(0, 0, 0, 1), ParticleShape.Smoke);
            int dark = brightness(0);
            // This glow is behind the dark smoke, at 1.5 against 1, and still has to shine
            // through. The one at 9 had to stay hidden behind the smoke at 5.
            Emit(distance: 1.5f, new(5, 3, 1, 1), ParticleShape.Glow);
            Assert.InRange(brightness(0), dark + 50, 255);

            void Emit(float distance, Vector4 colour, ParticleShape shape)
            {
                for (int i = 0; i < 5; i++)
                    world.Drawing.Effects.Emit(new(eye + new Vector3(0, 0, distance), default, Life: 9, 3, 3, colour, shape));
                for (int i = 0; i < 50; i++) world.Step(World.PhysicsStep);
            }
        }, level);
    }

    [DrawnFact]
    public void A_bullet_past_the_eyes_covers_little_of_the_picture() => DrawScene((world, picture) =>
    {
        world.Drawing.Atmosphere = new() { Dust = 0 };
        using var clear = picture();
        // The shot begins 10 in front of the camera and ends 9 behind it, passing close to the
        // eyes, where a streak of constant width in space would fill much of the picture.
        ShotEffects.Tracer(world, eye + new Vector3(0, 0, 10), eye + new Vector3(-.5f, .2f, -9));
        using var shot = picture();
        int pixels = clear.Pixels.Length;
        // The lower limit proves that the tracer is drawn at all. For 14400 pixels, between 14 and
        // 288 may change.
        Assert.InRange(Difference(clear, shot, 25), pixels / 1000, pixels / 50);
    });

    [DrawnFact]
    public void It_snows_wherever_players_turn() => DrawScene((world, picture) =>
    {
        foreach (int yaw in (ReadOnlySpan<int>)[0, 90, 180, 270])
        {
            world.Drawing.Cameras[0].Object.Rotation = Rotations.Yaw(yaw);
            // A new Atmosphere replaces the one with snow from the previous direction, so the
            // first picture is clear again.
            world.Drawing.Atmosphere = new() { Dust = 0 };
            using var clear = picture();
            world.Drawing.Atmosphere = new() { Dust = 0, Snow = 1 };
            using var snowy = picture();
            Assert.InRange(Difference(clear, snowy), 20, 400);
        }
    });

    [DrawnFact]
    public void The_pattern_of_a_wall_does_not_switch_at_45_degrees() => DrawScene((world, picture) =>
    {
        var stones = new MeshBuilder();
        stones.Of(Surface.Masonry).Box(default, new(30, 20, 1), 0xffa0a0a0);
        // The two pictures are taken at 44.9 and 45.1 degrees. So small a turn hardly moves the
        // stones, but a pattern that is chosen by the direction of the wall would change between
        // them.
        var wall = new SceneObject("wall") { LocalPosition = eye + new Vector3(0, 0, 9), LocalRotation = Rotations.Yaw(44.9f) };
        using (world.Enter()) world.Add(wall).Attach(new MeshView(stones.Build()) { Static = true });
        using var before = picture();
        wall.Rotation = Rotations.Yaw(45.1f);
        using var after = picture();
        Assert.InRange(Difference(before, after), 0, before.Pixels.Length / 20);
    });

    [DrawnFact]
    public void Fast_guns_light_up_a_wall_without_flicker_while_others_fire_far_away() => DrawScene((world, picture) =>
    {
        const int flashing = 25;                                  // a tenth of the brightest value
        var box = new MeshBuilder();
        box.Box(eye + new Vector3(0, 0, 3), new(30, 20, 1), 0xffa0a0a0);
        var wall = new SceneObject("wall");
        using (world.Enter()) world.Add(wall).Attach(new MeshView(box.Build()) { Static = true });
        world.Drawing.Atmosphere = new() { SunDirection = Vector3.UnitZ };
        using var dark = picture();
        using var first = Shoot();
        // The first shot must light up at least half of the picture. Without this check, a flash
        // that lights nothing would pass the comparison below.
        Assert.InRange(Difference(dark, first, flashing), dark.Pixels.Length / 2, dark.Pixels.Length);
        // The light of the first shot has to outlast this pause, or else the second one would
        // again change much of the picture.
        world.Run(.16f);
        using var before = picture();
        using var second = Shoot();
        Assert.InRange(Difference(before, second, flashing), 0, dark.Pixels.Length / 4);

        SKBitmap Shoot()
        {
            ShotEffects.MuzzleFlash(world, wall, eye + new Vector3(.3f, -.3f, 1.3f), Vector3.UnitZ, size: .7f);
            // These flashes are far behind the wall and come after the near one. They must not
            // take its place among the lights.
            for (int i = 0; i < 4; i++) world.Drawing.Effects.Flash(eye + new Vector3(i, 0, 40), Vector3.One, 9, .3f);
            return picture();
        }
    });

    [DrawnFact]
    public void The_glow_of_a_small_light_does_not_flicker_when_players_turn()
    {
        foreach (var (level, size) in new[] { (QualityLevel.Low, .5f), (QualityLevel.High, .1f) }) DrawScene((world, picture) =>
        {
            MeshBuilder wall = new(), lamp = new();
            // The wall is black, so that brightness on it comes from the glow.
            wall.Box(eye + new Vector3(0, 0, 9), new(30, 20, 1), 0xff000000);
            lamp.Of(Surface.Metal, glow: 1).Box(eye + new Vector3(0, 0, 8), new(size, size, .4f), 0xffffffff);
            var light = new SceneObject("light");
            using (world.Enter())
            {
                world.Add("wall").Attach(new MeshView(wall.Build()) { Static = true });
                world.Add(light).Attach(new MeshView(lamp.Build()));
            }
            var glow = new List<int>();                           // on the wall
            for (int i = 0; i < 12; i++)
            {
                // Turns the camera in small steps, up to 7.7 degrees on both axes, so that the
                // lamp falls on different pixels each time.
                world.Drawing.Cameras[0].Object.Rotation = Rotations.Euler(i * .7f, i * .7f);
                light.Position = default;
                using var lit = picture();
                // Moves the lamp from 8 in front of the camera to 42 behind it. The difference
                // between the two pictures is then the lamp and its glow.
                light.Position = new(0, 0, -50);
                using var dark = picture();
                // Pixels of 100 or more are left out, because they belong to the bright lamp
                // itself rather than to the glow around it.
                glow.Add(lit.Pixels.Zip(dark.Pixels).Sum(static p => p.First.Green < 100 ? p.First.Green - p.Second.Green : 0));
            }
            // The strongest glow may be 1.6 times the weakest, for example 160 against 100. If the
            // glow is missing in one picture, the upper limit is 0 and the test fails.
            Assert.InRange((double)glow.Max(), 1, glow.Min() * 1.6);
        }, level);
    }

    [DrawnFact]
    public void Clouds_do_not_jump_after_an_hour() => DrawScene((world, picture) =>
    {
        world.Drawing.Cameras[0].Object.Rotation = Rotations.Euler(-40, 0);
        // The pictures are taken shortly before and after 3600 seconds, so a jump of the clouds at
        // the full hour would show between them.
        world.Run(3599.5f);
        using var before = picture();
        world.Run(1);
        using var after = picture();
        Assert.InRange(Difference(before, after), 0, before.Pixels.Length / 20);
    });

    /// <summary>Number of pixels with a clearly different brightness.</summary>
    static int Difference(SKBitmap one, SKBitmap other, int least = 5) =>
        one.Pixels.Zip(other.Pixels).Count(p => Math.Abs(p.First.Green - p.Second.Green) > least);

    /// <summary>
    /// Position of the camera. Unless a test turns it, it looks along +Z, so eye + (0, 0, 5) is 5
    /// in front of it.
    /// </summary>
    static readonly Vector3 eye = new(0, 3, 0);

    /// <summary>Draws the sky with effects. The brightness is that of a pixel on the diagonal through the centre.</summary>
    void Draw(Action<World, Func<int, int>> test, QualityLevel level = QualityLevel.High) =>
        DrawScene((world, picture) => test(world, pixel =>
        {
            using var drawn = picture();
            return drawn.GetPixel(drawn.Width / 2 + pixel, drawn.Height / 2 + pixel).Green;
        }), level);

    /// <summary>Draws a scene with a camera, which looks at the sky.</summary>
    void DrawScene(Action<World, Func<SKBitmap>> test, QualityLevel level = QualityLevel.High)
    {
        // SDL reads this hint when its video part starts, so it has to be set before the window is
        // created.
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        using var window = new DesktopWindow("effects", (160, 90));
        var world = new World();
        var renderer = new Renderer(window, world, level);
        using (world.Enter()) world.Add(new SceneObject("camera") { LocalPosition = eye }).Attach(new Camera());
        test(world, () =>
        {
            world.Step(World.PhysicsStep);
            // Draws at least 20 frames, and more until the scene is ready. The world isn't stepped
            // in between, so they show the same moment.
            for (int i = 0; i < 20 || !world.Drawing.IsSceneReady; i++) renderer.Draw();
            renderer.SaveScreenshot(run.File("sky.png"));
            // The next picture overwrites the file, but the decoded bitmap has its own pixels, so
            // a test can hold several. The caller disposes of them.
            return SKBitmap.Decode(run.File("sky.png"));
        });
    }
}
