namespace Engine;

/// <summary>Every object is on one of 32 layers. Cameras, rays and explosions select layers with bit masks.</summary>
public static class Layers
{
    /// <summary>The bit mask of a single layer.</summary>
    public static uint Mask(int layer) => 1u << (layer & 31);
}
