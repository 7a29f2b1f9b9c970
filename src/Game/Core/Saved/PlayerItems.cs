namespace Game.Core.Saved;

/// <summary>A character that the player owns, and what it wears.</summary>
public sealed class PlayerItemData
{
    public byte ItemId { get; set; }
    public bool IsEquipped { get; set; }
    public byte EquippedTextureId { get; set; }
}

/// <summary>All characters and textures of the player. Whoever changes one says so with <see cref="Tell()"/>.</summary>
public sealed class PlayerItemDataContainer : RecordPart
{
    public List<PlayerItemData> UnlockedPlayerItems { get; set; } = [.. Enumerable.Range(1, 3)
        .Select(static i => new PlayerItemData { ItemId = (byte)i, EquippedTextureId = (byte)i })];
    public List<byte> UnlockedTextures { get; set; } = [.. Enumerable.Range(1, 14).Select(static i => (byte)i)];

    /// <summary>Puts on that character, and nothing but it; false when the player does not own it.</summary>
    public bool Equip(int itemId)
    {
        if (!UnlockedPlayerItems.Exists(i => i.ItemId == itemId)) return false;
        foreach (var item in UnlockedPlayerItems) item.IsEquipped = item.ItemId == itemId;
        Tell();
        return true;
    }

    public void Tell() => Tell(ToString());

    /// <summary>id:equipped:texture for each character, then the textures.</summary>
    public override string ToString() =>
        string.Join(',', UnlockedPlayerItems.Select(static i => $"{i.ItemId}:{(i.IsEquipped ? 1 : 0)}:{i.EquippedTextureId}"))
            + ";" + string.Join('-', UnlockedTextures);

    internal override IEnumerable<(string, string)> All() => [("", ToString())];

    /// <summary>Dressed as the other is, and with what only this one has bought.</summary>
    internal override string Join(string mine, string theirs)
    {
        var (other, own) = (new PlayerItemDataContainer(), new PlayerItemDataContainer());
        if (!other.Take("", theirs) || !own.Take("", mine)) return theirs;
        foreach (var item in own.UnlockedPlayerItems)
        {
            if (other.UnlockedPlayerItems.Exists(i => i.ItemId == item.ItemId)) continue;
            item.IsEquipped = false;
            other.UnlockedPlayerItems.Add(item);
        }
        other.UnlockedTextures = [.. other.UnlockedTextures.Union(own.UnlockedTextures)];
        return other.ToString();
    }

    internal override bool Take(string entry, string text)
    {
        if (text.Split(';') is not [var characters, var textures] || Ids(textures, '-') is not { } wear) return false;
        var items = new List<PlayerItemData>();
        foreach (string character in characters.Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            if (Ids(character, ':') is not [var id, var equipped, var texture]) return false;
            items.Add(new() { ItemId = id, IsEquipped = equipped == 1, EquippedTextureId = texture });
        }
        (UnlockedPlayerItems, UnlockedTextures) = (items, [.. wear.Distinct()]);
        return true;
    }
}
