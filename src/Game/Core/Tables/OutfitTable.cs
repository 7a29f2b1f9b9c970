namespace Game.Core.Tables;

public enum ItemCategory { Body, Head, Pant }

/// <summary>A clothing item for characters.</summary>
public readonly record struct PlayerCustomizableItem(int ItemId, string Name, ItemCategory Category);

/// <summary>Clothing items by id and by name.</summary>
public sealed class OutfitTable
{
    static readonly Lazy<OutfitTable> table = new(static () => TableFile.Load("clothes", Read));

    public static OutfitTable Instance => table.Value;

    Dictionary<int, PlayerCustomizableItem> byId = [];
    Dictionary<string, PlayerCustomizableItem> byName = [];

    sealed record Row(int Id, string Name, ItemCategory Category);

    public static OutfitTable Read(TableText text)
    {
        PlayerCustomizableItem[] items = [.. text.Parse<Row[]>()
            .Select(static r => new PlayerCustomizableItem(r.Id, r.Name, r.Category))];
        return new() { byId = text.Index(items, "item", static i => i.ItemId), byName = text.Index(items, "item", static i => i.Name) };
    }

    public PlayerCustomizableItem GetCustomizableItemDataOf(string itemName) =>
        byName.GetValueOrDefault(itemName, new(0, "", ItemCategory.Body));
    public PlayerCustomizableItem GetCustomizableItemDataOf(byte itemId) =>
        byId.GetValueOrDefault(itemId, new(0, "", ItemCategory.Body));
}
