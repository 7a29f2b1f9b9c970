using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;

namespace Game.Economy;

/// <summary>
/// Sells and equips characters and their textures. A texture is bought once for all characters. Payment and delivery are saved in the
/// same frame, and nothing can be bought twice.
/// </summary>
public static class CharacterShop
{
    static DataManager Data => DataManager.Instance!;
    static OwnedOutfits Items => Data.GameData.Outfits;

    static OwnedCharacter? Find(Character character) =>
        Items.OwnedCharacters.Find(item => item.ItemId == character.Id);

    public static bool Owns(Character character) => Find(character) is not null;
    public static bool Owns(int texture) => Items.UnlockedTextures.Exists(owned => owned == texture);
    public static bool IsEquipped(Character character) => Data.GameData.Outfits.EquippedCharacter == character;

    /// <summary>The character's outfit, with the texture chosen for it.</summary>
    public static Outfit OutfitOf(Character character) =>
        new(character.Id, Find(character)?.EquippedTextureId ?? character.DefaultTextureId);

    /// <summary>Textures to choose from: those the player owns and those offered for this character.</summary>
    public static int[] TexturesOf(Character character) =>
        [.. Items.UnlockedTextures.Select(static id => (int)id).Union(character.Textures.Select(static t => t.TextureId)).Order()];

    /// <summary>Buys a character. Returns false if the player already owns it or can't afford it.</summary>
    public static bool Buy(Character character)
    {
        if (Owns(character) || !Pay(character.Price, character.Name)) return false;
        Items.OwnedCharacters.Add(new()
        {
            ItemId = (byte)character.Id, EquippedTextureId = (byte)character.DefaultTextureId,
        });
        Save();
        return true;
    }

    /// <summary>
    /// Buys a texture. Returns false if the player owns it or can't afford it, or if it isn't offered for this character.
    /// </summary>
    public static bool BuyTexture(Character character, int texture)
    {
        int price = CharacterTable.Instance.TexturePriceOf(texture, character.Id);
        if (price <= 0 || Owns(texture) || !Pay(price, "Skin")) return false;
        Items.UnlockedTextures.Add((byte)texture);
        ApplyTexture(character, texture);
        Save();
        return true;
    }

    static bool Pay(int price, string item) => Purse.Pay(Currency.Diamond, price, item, "person");

    /// <summary>Applies a texture to a character, if the player owns both.</summary>
    public static void ApplyTexture(Character character, int texture)
    {
        if (Find(character) is not { } item || !Owns(texture) || item.EquippedTextureId == texture) return;
        item.EquippedTextureId = (byte)texture;
        Save();
    }

    /// <summary>Equips the character for the next match.</summary>
    public static void Equip(Character character) { if (Items.Equip(character.Id)) Save(); }

    static void Save() => Data.SaveGameData();
}
