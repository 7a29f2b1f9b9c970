using Engine;

namespace Game.Services;

/// <summary>The system's clipboard. The program provides it.</summary>
public static class Clipboard
{
    static readonly PerWorld<Func<string, bool>> system = new(static () => static _ => false);

    public static Func<string, bool> System { get => system.Value; set => system.Value = value; }

    /// <summary>False when there is no clipboard.</summary>
    public static bool Copy(string text) => System(text);
}
