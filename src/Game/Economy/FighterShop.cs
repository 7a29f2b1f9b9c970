using Game.Core;
using Game.Core.Saved;
using Game.Core.Tables;

namespace Game.Economy;

/// <summary>
/// Characters and their textures: what one has, buys and wears. A texture that is bought once suits every character. What is paid is
/// delivered and saved in the same frame, and nothing can be bought twice.
/// </summary>
public static class FighterShop
{
    static DataManager Data => DataManager.Instance!;
    static PlayerItemDataContainer Items => Data.Gamedata.PlayerItems;

    static PlayerItemData? Find(Players character) => Items.UnlockedPlayerItems.Find(item => item.ItemId == character.PlayerCombinationId);

    public static bool Owns(Players character) => Find(character) is not null;
    public static bool Owns(int texture) => Items.UnlockedTextures.Exists(owned => owned == texture);
    public static bool Wears(Players character) => Data.GetEquippedPlayer() == character;

    /// <summary>As somebody looks who puts that character on.</summary>
    public static Outfit OutfitOf(Players character) =>
        new(character.PlayerCombinationId, Find(character)?.EquippedTextureId ?? character.DefaultTextureId);

    /// <summary>What one owns, and what this character is offered in besides.</summary>
    public static int[] TexturesOf(Players character) =>
        [.. Items.UnlockedTextures.Select(static id => (int)id).Union(character.TextureData.Select(static t => t.TextureId)).Order()];

    /// <summary>False when there is not enough, and when one has it already.</summary>
    public static bool Buy(Players character)
    {
        if (Owns(character) || !Pay(character.PlayerPrice, character)) return false;
        Items.UnlockedPlayerItems.Add(new()
        {
            ItemId = (byte)character.PlayerCombinationId, EquippedTextureId = (byte)character.DefaultTextureId,
        });
        Keep();
        return true;
    }

    /// <summary>The same for a texture; one that the character is not offered in has no price.</summary>
    public static bool BuyTexture(Players character, int texture)
    {
        int price = PlayerCombinationsHolder.Instance.GetPlayerTexturePrice(texture, character.PlayerCombinationId);
        if (price <= 0 || Owns(texture) || !Pay(price, character)) return false;
        Items.UnlockedTextures.Add((byte)texture);
        Dress(character, texture);
        Keep();
        return true;
    }

    static bool Pay(int price, Players character) => Purse.Pay(Currency.Diamond, price, character.Name, "person");

    /// <summary>One's own character has that texture from now on, if that is one's own too.</summary>
    public static void Dress(Players character, int texture)
    {
        if (Find(character) is not { } item || !Owns(texture) || item.EquippedTextureId == texture) return;
        item.EquippedTextureId = (byte)texture;
        Keep();
    }

    /// <summary>Into the next match as this one.</summary>
    public static void Wear(Players character) { if (Items.Equip(character.PlayerCombinationId)) Keep(); }

    static void Keep() => Data.SaveGameData(compulsory: true);
}
