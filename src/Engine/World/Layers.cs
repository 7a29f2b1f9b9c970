namespace Engine;

/// <summary>The 32 layers by name. The game names them once, at start; an unknown name is -1.</summary>
public static class Layers
{
    static readonly string?[] names = new string?[32];

    public static void Name(int layer, string name) => names[layer] = name;

    public static int Of(string name) => Array.IndexOf(names, name);

    /// <summary>The mask of one layer.</summary>
    public static uint Mask(int layer) => 1u << (layer & 31);
}
