namespace Game.Core.Tables;

/// <summary>Types of perks. <c>Player/Perk.cs</c> defines what they do.</summary>
public enum PerkType
{
    PpDamMinus, HeadDamMinus, ExtraMedkit, ExtraGrenades, ExtraSoundwave, ExtraSmoke, ExtraFlash, HealthPlus, ArmourHealthPlus, DamageMinus,
    SpeedPlus, HeadDamMinusAfterKill, HealthAddPerKill, DamageMinusAfterKill,
}

/// <summary>A perk of a character.</summary>
/// <param name="Value">Strength in percent, or a number of items.</param>
/// <param name="Seconds">Duration after a kill, for temporary perks.</param>
public readonly record struct CharacterPerk(PerkType Type, float Value, float Seconds = 0)
{
    /// <summary>Term of the description.</summary>
    public string Description => $"perk{Type}";
}

/// <summary>A texture for a character, with its price in diamonds.</summary>
public readonly record struct CharacterTexture(int TextureId, int TexturePrice);

/// <summary>A playable character: body model, clothing and perks.</summary>
public sealed record Character(int ModelId, int Id, string Name, string Motto, int DefaultTextureId, int Price,
    ClothingItem[] Clothes, CharacterTexture[] Textures, CharacterPerk[] Perks)
{
    public static readonly Character None = new(0, 0, "", "", 0, 0, [], [], []);
}

/// <summary>Playable characters, numbered from 1 without gaps.</summary>
public sealed class CharacterTable
{
    public const int Models = 6;
    static readonly Lazy<CharacterTable> table = new(static () => TableFile.Load("characters",
        static text => Read(text, OutfitTable.Instance)));

    public static CharacterTable Instance => table.Value;

    Character[] characters = [];

    internal sealed record Perk(PerkType Is, float Value, float Seconds = 0);
    internal sealed record CharacterRow(int Id, string Name, string Says, int Model, int Texture, int Price, string[] Wears, Perk[] Perks,
        Dictionary<int, int> Textures);

    public static CharacterTable Read(TableText text, OutfitTable clothes) =>
        new() { characters = [.. text.Parse<CharacterRow[]>().Select((row, i) => Make(text, clothes, row, i + 1))] };

    static Character Make(TableText text, OutfitTable clothes, CharacterRow row, int id)
    {
        string description = $"character {id} (\"{row.Name}\")";
        text.Require(row.Id == id, $"has character {row.Id} in the place of character {id}");
        text.Require(row.Model is >= 1 and <= Models, $"gives {description} the unknown model {row.Model}");
        text.Require(row.Texture is >= 1 and <= byte.MaxValue, $"gives {description} the unknown texture {row.Texture}");
        var worn = Array.ConvertAll(row.Wears, clothes.Get);
        text.Require(Array.FindIndex(worn, static item => item.ItemId == 0) is var missing && missing < 0,
            $"dresses {description} in something unknown, \"{row.Wears.ElementAtOrDefault(missing)}\"");
        foreach (var perk in row.Perks)
            text.Require(perk.Value > 0, $"gives {description} a perk {perk.Is} without a value");
        return new(row.Model, id, row.Name, row.Says, row.Texture, row.Price, worn,
            [.. row.Textures.Select(static t => new CharacterTexture(t.Key, t.Value))],
            [.. row.Perks.Select(static p => new CharacterPerk(p.Is, p.Value, p.Seconds))]);
    }

    public IReadOnlyList<Character> All => characters;

    public Character Get(int combinationId) =>
        combinationId >= 1 && combinationId <= characters.Length ? characters[combinationId - 1] : Character.None;

    /// <summary>Price of a texture, or 0 if it isn't available for the character.</summary>
    public int TexturePriceOf(int textureId, int combinationId)
    {
        foreach (var texture in Get(combinationId).Textures) if (texture.TextureId == textureId) return texture.TexturePrice;
        return 0;
    }
}
