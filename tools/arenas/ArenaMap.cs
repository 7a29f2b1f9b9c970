/*
 * Draws the recording of an arena as one PNG with three panels side by side. Save puts the same
 * relief under each panel and lays translucent dots over it, so places where more happened look
 * stronger. World X runs to the right and world Z upwards, with the arena's centre in the middle
 * of a panel. Dot converts from world to pixels and Relief from pixels to world, so a change to
 * one needs the opposite change in the other.
 */
using System.Numerics;
using SkiaSharp;

namespace ArenaReport;

/// <summary>
/// Three heat maps over a relief of the arena: positions, deaths, and respawns, in red if the player met an enemy within two seconds.
/// </summary>
sealed class ArenaMap(LayoutSurvey arena)
{
    const int Scale = 6, Panels = 3;
    const double Soon = 2;

    /// <summary>
    /// Size of one panel in pixels. A half size of 40 by 30 gives 480 by 360.
    /// </summary>
    readonly int width = (int)(arena.Plan.HalfSize.X * 2 * Scale), height = (int)(arena.Plan.HalfSize.Y * 2 * Scale);

    public void Save(Recording recording, string file)
    {
        using var bitmap = new SKBitmap(width * Panels, height);
        using var canvas = new SKCanvas(bitmap);
        using var relief = Relief();
        using var paint = new SKPaint { IsAntialias = true };
        for (int panel = 0; panel < Panels; panel++)
        {
            // Save and Restore keep the shifts from adding up. Without them the third panel would
            // begin at 1 + 2 = 3 widths, outside the bitmap.
            canvas.Save();
            canvas.Translate(panel * width, 0);
            canvas.DrawBitmap(relief, 0, 0, new SKSamplingOptions());
            // The first two hex digits are the opacity. Positions are sampled all the time and get
            // only 0x18 (24 of 255), while the rarer deaths get 0x90 (144).
            if (panel == 0) Dots(recording.Positions, new SKColor(0x18ff8c28), 5);
            else if (panel == 1) Dots(recording.Deaths, new SKColor(0x90ff3020), 4);
            else foreach (var life in recording.Respawns)
                Dot(life.At, life.ContactAfter <= Soon ? new SKColor(0xa0ff3020) : new SKColor(0xa040e070), 6);
            canvas.Restore();
        }
        using var png = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, png.ToArray());

        void Dots(List<Vector3> positions, SKColor colour, float size) { foreach (var position in positions) Dot(position, colour, size); }

        void Dot(Vector3 position, SKColor colour, float size)
        {
            paint.Color = colour;
            // With a half size of 40 by 30, the world point (-40, 30) lands on pixel (0, 0) and
            // (0, 0) on (240, 180).
            canvas.DrawCircle((position.X + arena.Plan.HalfSize.X) * Scale, (arena.Plan.HalfSize.Y - position.Z) * Scale, size, paint);
        }
    }

    /// <summary>Relief: higher is lighter. The gate is at the top.</summary>
    SKBitmap Relief()
    {
        const float highest = 10;
        var relief = new SKBitmap(width, height);
        for (int y = 0; y < height; y += 3)
            for (int x = 0; x < width; x += 3)
            {
                float ground = arena.HeightAt((float)x / Scale - arena.Plan.HalfSize.X, arena.Plan.HalfSize.Y - (float)y / Scale);
                // Ground at 0 or below gives 40, at 5 gives 115, and at 10 or above 190.
                byte tone = (byte)(40 + 150 * Math.Clamp(ground / highest, 0, 1));
                // One height fills a block of 3 by 3 pixels, which saves eight of nine ray casts.
                // Math.Min keeps the block inside the bitmap when a side isn't a multiple of 3.
                for (int i = 0; i < 9; i++)
                    relief.SetPixel(Math.Min(width - 1, x + i % 3), Math.Min(height - 1, y + i / 3), new(tone, tone, tone));
            }
        return relief;
    }
}
