using Engine;

namespace Game.Services;

/// <summary>System clipboard, set by the program.</summary>
public static class Clipboard
{
    static readonly PerWorld<Func<string, bool>> system = new(static () => static _ => false);

    public static Func<string, bool> System { get => system.Value; set => system.Value = value; }

    /// <summary>Copies text. False if there is no clipboard.</summary>
    public static bool Copy(string text) => System(text);
}
