namespace Engine;

/// <summary>An object is on one of 32 layers; cameras, rays and blasts choose among them with masks.</summary>
public static class Layers
{
    /// <summary>The mask of one layer.</summary>
    public static uint Mask(int layer) => 1u << (layer & 31);
}
