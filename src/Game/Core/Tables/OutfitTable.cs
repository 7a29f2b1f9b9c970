namespace Game.Core.Tables;

public enum ClothingCategory { Body, Head, Pant }

/// <summary>A clothing item for characters.</summary>
public readonly record struct ClothingItem(int ItemId, string Name, ClothingCategory Category);

/// <summary>Clothing items by id and by name.</summary>
public sealed class OutfitTable
{
    static readonly Lazy<OutfitTable> table = new(static () => TableFile.Load("clothes", Read));

    public static OutfitTable Instance => table.Value;

    Dictionary<int, ClothingItem> byId = [];
    Dictionary<string, ClothingItem> byName = [];

    internal sealed record OutfitRow(int Id, string Name, ClothingCategory Category);

    public static OutfitTable Read(TableText text)
    {
        ClothingItem[] items = [.. text.Parse<OutfitRow[]>()
            .Select(static r => new ClothingItem(r.Id, r.Name, r.Category))];
        return new() { byId = text.Index(items, "item", static i => i.ItemId), byName = text.Index(items, "item", static i => i.Name) };
    }

    public ClothingItem Get(string itemName) =>
        byName.GetValueOrDefault(itemName, new(0, "", ClothingCategory.Body));
    public ClothingItem Get(byte itemId) =>
        byId.GetValueOrDefault(itemId, new(0, "", ClothingCategory.Body));
}
