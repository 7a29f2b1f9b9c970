using Engine;
using Engine.Interface;
using Game.Core.Tables;
using Game.Modes;
using SkiaSharp;

namespace Content.Arenas;

/// <summary>All arenas, in the order of the menu. To add one, add a line at the end: servers choose arenas by number.</summary>
static partial class ArenaList
{
    public static void Register()
    {
        Resources.Register("arenas", static () => new TableText("arenas", $"{CodeHash}"));
        Register("RuinKorrid", Ruins.Plan);
        Register("DarkcityKorrid", DarkCity.Plan);
        Register("OilfactoryKorrid", OilFactory.Plan);
        Register("AfghanistanKorrid", Afghanistan.Plan);
        Register("IceworldKorrid", IceWorld.Plan);
    }

    /// <summary>Registers an arena and its picture for the menu and the loading screen.</summary>
    static void Register(string name, Func<ArenaPlan> plan)
    {
        Resources.Register(name, plan);
        Resources.Register("MapImage/" + name, () =>
        {
            using var file = typeof(ArenaList).Assembly.GetManifestResourceStream($"Arenas/{name}.jpg")
                ?? throw new FileNotFoundException($"{name} has no picture. Render it with tools/look.");
            var picture = SKImage.FromEncodedData(file).ToRasterImage(ensurePixelData: true); // decoded here, not when it is first drawn
            return new Sprite(canvas => canvas.DrawImage(picture, 0, 0, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear)),
                picture.Width, picture.Height);
        });
    }
}
