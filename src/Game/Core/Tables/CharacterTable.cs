namespace Game.Core.Tables;

/// <summary>Character perks.</summary>
public enum ItemFunction
{
    PpDamMinus, HeadDamMinus, ExtraMedkit, ExtraGrenades, ExtraSoundwave, ExtraSmoke, ExtraFlash, HealthPlus, ArmourHealthPlus, DamageMinus,
    ExtraC4, SpeedPlus, HeadDamMinusAfterKill, HealthAddPerKill, DamageMinusAfterKill,
}

/// <summary>A perk with its strength, displayed strength, duration in seconds and description.</summary>
public readonly record struct CharacterPerk(ItemFunction Functions, float Value, float UiValue, float Time, string Description);

/// <summary>A texture for a character, with its price in diamonds.</summary>
public readonly record struct TexturesData(int TextureId, int TexturePrice);

/// <summary>A playable character: body model, clothing and perks.</summary>
public sealed record Character(int PlayerId, int PlayerCombinationId, string Name, string Motto, int DefaultTextureId, int PlayerPrice,
    PlayerCustomizableItem[] PlayerCombination, TexturesData[] TextureData, CharacterPerk[] Functions)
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

    Character[] players = [];

    sealed record Perk(ItemFunction Is, float Value, float Seconds = 0);
    sealed record Row(int Id, string Name, string Says, int Model, int Texture, int Price, string[] Wears, Perk[] Perks,
        Dictionary<int, int> Textures);

    public static CharacterTable Read(TableText text, OutfitTable clothes) =>
        new() { players = [.. text.Parse<Row[]>().Select((row, i) => Make(text, clothes, row, i + 1))] };

    static Character Make(TableText text, OutfitTable clothes, Row row, int id)
    {
        string place = $"character {id} (\"{row.Name}\")";
        text.Demand(row.Id == id, $"has character {row.Id} in the place of character {id}");
        text.Demand(row.Model is >= 1 and <= Models, $"gives {place} the unknown model {row.Model}");
        text.Demand(row.Texture is >= 1 and <= byte.MaxValue, $"gives {place} the unknown texture {row.Texture}");
        var worn = Array.ConvertAll(row.Wears, clothes.GetCustomizableItemDataOf);
        text.Demand(Array.FindIndex(worn, static item => item.ItemId == 0) is var missing && missing < 0,
            $"dresses {place} in something unknown, \"{row.Wears.ElementAtOrDefault(missing)}\"");
        foreach (var perk in row.Perks)
            text.Demand(perk.Value > 0 && (perk.Seconds > 0 || !LastsAWhile(perk.Is)),
                $"gives {place} a perk {perk.Is} without a value or a time");
        return new(row.Model, id, row.Name, row.Says, row.Texture, row.Price, worn,
            [.. row.Textures.Select(static t => new TexturesData(t.Key, t.Value))],
            [.. row.Perks.Select(static p => new CharacterPerk(p.Is, p.Value, p.Value, p.Seconds, $"perk{p.Is}"))]);
    }

    static bool LastsAWhile(ItemFunction perk) => perk is ItemFunction.DamageMinusAfterKill or ItemFunction.HeadDamMinusAfterKill;

    public IReadOnlyList<Character> All => players;

    public Character GetPlayer(int combinationId) =>
        combinationId >= 1 && combinationId <= players.Length ? players[combinationId - 1] : Character.None;

    /// <summary>Price of a texture, or 0 if it isn't available for the character.</summary>
    public int GetPlayerTexturePrice(int textureId, int combinationId)
    {
        foreach (var texture in GetPlayer(combinationId).TextureData) if (texture.TextureId == textureId) return texture.TexturePrice;
        return 0;
    }
}
