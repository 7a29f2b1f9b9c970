using System.Globalization;
using System.Text.Json.Serialization;
using Game.Core.Tables;

namespace Game.Core.Saved;

/// <summary>A character owned by the player, with its outfit.</summary>
public sealed class PlayerItemData
{
    public byte ItemId { get; set; }
    public bool IsEquipped { get; set; }
    public byte EquippedTextureId { get; set; }
}

/// <summary>All characters and textures owned by the player.</summary>
public sealed class OwnedOutfits : RecordPart
{
    /// <summary>Prefix of texture ids. Character ids have none.</summary>
    const char Texture = ';';

    public List<PlayerItemData> UnlockedPlayerItems { get; set; } = [.. Enumerable.Range(1, 3)
        .Select(static i => new PlayerItemData { ItemId = (byte)i, EquippedTextureId = (byte)i })];
    public List<byte> UnlockedTextures { get; set; } = [.. Enumerable.Range(1, 14).Select(static i => (byte)i)];

    /// <summary>The equipped character, or null before one was chosen.</summary>
    [JsonIgnore] public PlayerItemData? Equipped => UnlockedPlayerItems.Find(static i => i.IsEquipped);

    /// <summary>Table row of the equipped character, or the first row if there is none.</summary>
    [JsonIgnore] public Character EquippedCharacter =>
        CharacterTable.Instance.GetPlayer(Equipped?.ItemId ?? 0) is { PlayerId: > 0 } worn ? worn : CharacterTable.Instance.GetPlayer(1);

    /// <summary>The equipped character with its texture.</summary>
    [JsonIgnore] public Outfit EquippedOutfit =>
        new(EquippedCharacter.PlayerCombinationId, Equipped?.EquippedTextureId ?? EquippedCharacter.DefaultTextureId);

    /// <summary>Equips a character and unequips all others. False if the player doesn't own it.</summary>
    public bool Equip(int itemId)
    {
        if (!UnlockedPlayerItems.Exists(i => i.ItemId == itemId)) return false;
        foreach (var item in UnlockedPlayerItems) item.IsEquipped = item.ItemId == itemId;
        return true;
    }

    /// <summary>Saved selection, as a list of "id:equipped:texture".</summary>
    internal string Selection => string.Join(',', UnlockedPlayerItems.OrderBy(static i => i.ItemId)
        .Select(static i => $"{i.ItemId}:{(i.IsEquipped ? 1 : 0)}:{i.EquippedTextureId}"));

    internal void Wear(string outfit)
    {
        foreach (var item in UnlockedPlayerItems) item.IsEquipped = false;
        foreach (string character in outfit.Split(','))
        {
            if (Ids(character, ':') is not [var id, var equipped, var texture]) continue;
            if (UnlockedPlayerItems.Find(i => i.ItemId == id) is { } item)
                (item.IsEquipped, item.EquippedTextureId) = (equipped == 1, texture);
        }
    }

    static byte[] Ids(string text, char separator) =>
        [.. text.Split(separator).Select(static id => byte.TryParse(id, NumberStyles.None, null, out byte read) ? read : (byte)0)];

    internal override IEnumerable<(string, long)> Entries => UnlockedPlayerItems.Select(static i => ($"{i.ItemId}", 1L))
        .Concat(UnlockedTextures.Select(static id => ($"{Texture}{id}", 1L)));

    internal override void Set(string entry, long value)
    {
        if (!byte.TryParse(entry.TrimStart(Texture), NumberStyles.None, null, out byte id)) return;
        if (entry[0] == Texture) { if (!UnlockedTextures.Contains(id)) UnlockedTextures.Add(id); }
        else if (!UnlockedPlayerItems.Exists(i => i.ItemId == id)) UnlockedPlayerItems.Add(new() { ItemId = id, EquippedTextureId = id });
    }
}
