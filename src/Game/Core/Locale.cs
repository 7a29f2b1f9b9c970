using Engine;

namespace Game.Core;

/// <summary>Language and country settings of the operating system, as two-letter codes. Empty if unknown.</summary>
public readonly record struct Locale(string Language, string Country)
{
    static readonly PerWorld<Locale> system = new(static () => new("", ""));

    /// <summary>Locale of this system, set by the program at startup.</summary>
    public static Locale System { get => system.Value; set => system.Value = value; }
}
