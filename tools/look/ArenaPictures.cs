/*
 * Takes one picture of each arena in ArenaPlan.Names and stores it as a JPEG file named after the
 * arena. All arenas share one world, camera and renderer: the scenery is added, simulated until it
 * has settled, drawn and destroyed before the next one comes. The target folder must exist, as
 * nothing here creates it.
 */
using System.Numerics;
using Engine;
using Engine.Desktop;
using Engine.Desktop.Rendering;
using Engine.Drawing;
using Game.Modes;
using SkiaSharp;

namespace Look;

/// <summary>Renders the arenas for the menu and the loading screen.</summary>
static class ArenaPictures
{
    const int Width = 1280, Height = 720, Quality = 82;
    const float Frame = .02f, FieldOfView = 50, Distance = 38, EyeHeight = 10, TargetHeight = 3;

    /// <summary>Seconds until all crates have landed.</summary>
    const float Settling = 12;

    /// <summary>Direction from the centre of an arena to the camera, in degrees.</summary>
    static float DirectionOf(string arena) => arena switch
    {
        "RuinKorrid" => 326, "DarkcityKorrid" => 349, "OilfactoryKorrid" => 281, "AfghanistanKorrid" => 191, _ => 34,
    };

    public static void Save(string folder)
    {
        using var window = new DesktopWindow("look", (Width, Height));
        var world = new World();
        var renderer = new Renderer(window, world, QualityLevel.High);
        using var scope = world.Enter();
        var eye = world.Add("eye");
        eye.Attach(new Camera { FieldOfView = FieldOfView });
        foreach (string arena in ArenaPlan.Names)
        {
            var plan = Resources.Load<ArenaPlan>(arena)!;
            var scenery = plan.Scenery();
            world.Drawing.Atmosphere = plan.Atmosphere;
            world.Add(scenery);
            var direction = Rotations.Yaw(DirectionOf(arena)).Forward();
            // The camera stands 38 units from the centre and looks from a height of 10 to one of
            // 3, about 10 degrees downwards.
            eye.Position = direction * Distance + Vector3.UnitY * EyeHeight;
            eye.LookAt(Vector3.UnitY * TargetHeight);
            // Takes about 600 steps. Drawing sooner would show crates in the air.
            for (float time = 0; time < Settling; time += Frame) world.Step(Frame);
            renderer.Draw();
            Save(renderer, Path.Combine(folder, $"{arena}.jpg"));
            scenery.Destroy();
        }
    }

    static void Save(Renderer renderer, string file)
    {
        // The screenshot is only an intermediate result: it is read back and overwritten at the
        // same path with a JPEG of the chosen quality.
        renderer.SaveScreenshot(file);
        using var picture = SKBitmap.Decode(file);
        using var jpeg = picture.Encode(SKEncodedImageFormat.Jpeg, Quality);
        File.WriteAllBytes(file, jpeg.Span);
        Console.WriteLine(file);
    }
}
