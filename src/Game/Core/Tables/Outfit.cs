using System.Globalization;

namespace Game.Core.Tables;

/// <summary>Appearance of a player: character and texture.</summary>
public readonly record struct Outfit(int Character, int Texture)
{
    /// <summary>Network form of the outfit.</summary>
    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Character},{Texture}");

    /// <summary>Parses the network form. Null if the character is unknown.</summary>
    public static Outfit? Read(string text) =>
        text.Split(',') is [var character, var texture]
        && byte.TryParse(character, NumberStyles.None, CultureInfo.InvariantCulture, out byte id)
        && byte.TryParse(texture, NumberStyles.None, CultureInfo.InvariantCulture, out byte textureId)
        && CharacterTable.Instance.Get(id).ModelId > 0 ? new(id, textureId) : null;
}
