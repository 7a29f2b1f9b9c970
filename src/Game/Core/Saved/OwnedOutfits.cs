using System.Globalization;
using System.Text.Json.Serialization;
using Game.Core.Tables;

namespace Game.Core.Saved;

/// <summary>A character owned by the player, with its outfit.</summary>
public sealed class OwnedCharacter
{
    public byte ItemId { get; set; }
    public bool IsEquipped { get; set; }
    public byte EquippedTextureId { get; set; }
}

/// <summary>All characters and textures owned by the player.</summary>
public sealed class OwnedOutfits : RecordPart
{
    /// <summary>Prefix of texture ids. Character ids have none.</summary>
    const char TexturePrefix = ';';

    [JsonPropertyName("UnlockedPlayerItems")] public List<OwnedCharacter> OwnedCharacters { get; set; } = [.. Enumerable.Range(1, 3)
        .Select(static i => new OwnedCharacter { ItemId = (byte)i, EquippedTextureId = (byte)i })];
    public List<byte> UnlockedTextures { get; set; } = [.. Enumerable.Range(1, 14).Select(static i => (byte)i)];

    /// <summary>The equipped character. Players who skipped the choice at the first start wear the first one.</summary>
    [JsonIgnore] public OwnedCharacter? Equipped =>
        OwnedCharacters.Find(static i => i.IsEquipped) ?? OwnedCharacters.Find(static i => i.ItemId == 1);

    /// <summary>Table row of the equipped character, or the first row if there is none.</summary>
    [JsonIgnore] public Character EquippedCharacter =>
        CharacterTable.Instance.Get(Equipped?.ItemId ?? 0) is { ModelId: > 0 } worn ? worn : CharacterTable.Instance.Get(1);

    /// <summary>The equipped character with its texture.</summary>
    [JsonIgnore] public Outfit EquippedOutfit =>
        new(EquippedCharacter.Id, Equipped?.EquippedTextureId ?? EquippedCharacter.DefaultTextureId);

    /// <summary>Equips a character and unequips all others. False if the player doesn't own it.</summary>
    public bool Equip(int itemId)
    {
        if (!OwnedCharacters.Exists(i => i.ItemId == itemId)) return false;
        foreach (var item in OwnedCharacters) item.IsEquipped = item.ItemId == itemId;
        return true;
    }

    /// <summary>Saved selection, as a list of "id:equipped:texture".</summary>
    internal string Selection => string.Join(',', OwnedCharacters.OrderBy(static i => i.ItemId)
        .Select(static i => $"{i.ItemId}:{(i.IsEquipped ? 1 : 0)}:{i.EquippedTextureId}"));

    internal void ApplySelection(string outfit)
    {
        foreach (var item in OwnedCharacters) item.IsEquipped = false;
        foreach (string character in outfit.Split(','))
        {
            if (ParseIds(character, ':') is not [var id, var equipped, var texture]) continue;
            if (OwnedCharacters.Find(i => i.ItemId == id) is { } item)
                (item.IsEquipped, item.EquippedTextureId) = (equipped == 1, texture);
        }
    }

    static byte[] ParseIds(string text, char separator) =>
        [.. text.Split(separator).Select(static id => byte.TryParse(id, NumberStyles.None, null, out byte read) ? read : (byte)0)];

    internal override IEnumerable<(string, long)> Entries => OwnedCharacters.Select(static i => ($"{i.ItemId}", 1L))
        .Concat(UnlockedTextures.Select(static id => ($"{TexturePrefix}{id}", 1L)));

    internal override void Set(string entry, long value)
    {
        if (!byte.TryParse(entry.TrimStart(TexturePrefix), NumberStyles.None, null, out byte id)) return;
        if (entry[0] == TexturePrefix) { if (!UnlockedTextures.Contains(id)) UnlockedTextures.Add(id); }
        else if (!OwnedCharacters.Exists(i => i.ItemId == id)) OwnedCharacters.Add(new() { ItemId = id, EquippedTextureId = id });
    }
}
