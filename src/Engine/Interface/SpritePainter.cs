using SkiaSharp;

namespace Engine.Interface;

/// <summary>
/// Paints a sprite on a canvas of 100 by 100 units; it is asked again for each size in which it is shown. Content offers one
/// under each sprite's name.
/// </summary>
public delegate void SpritePainter(SKCanvas canvas);
