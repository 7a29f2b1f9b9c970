using Engine;

namespace Game.Core;

/// <summary>What the system says of whoever sits before it, in codes of two letters; empty when it says nothing.</summary>
public readonly record struct Locale(string Language, string Country)
{
    static readonly PerWorld<Locale> system = new(static () => new("", ""));

    /// <summary>The program around the game knows.</summary>
    public static Locale System { get => system.Value; set => system.Value = value; }
}
