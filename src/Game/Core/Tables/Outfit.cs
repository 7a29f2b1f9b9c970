using System.Globalization;

namespace Game.Core.Tables;

/// <summary>A character in one of the textures: all that others need to know of somebody's looks.</summary>
public readonly record struct Outfit(int Character, int Texture)
{
    /// <summary>As it is told to other devices.</summary>
    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Character},{Texture}");

    /// <summary>Null when the text names no character that is known here.</summary>
    public static Outfit? Read(string text) =>
        text.Split(',') is [var character, var texture]
        && byte.TryParse(character, NumberStyles.None, CultureInfo.InvariantCulture, out byte who)
        && byte.TryParse(texture, NumberStyles.None, CultureInfo.InvariantCulture, out byte colours)
        && PlayerCombinationsHolder.Instance.GetPlayer(who).PlayerId > 0 ? new(who, colours) : null;
}
