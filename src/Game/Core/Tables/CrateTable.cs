namespace Game.Core.Tables;

public enum CrateGiftItem { Xpbooster, Grenade, Diamonds, Flashbomb, Smokebomb, Soundwave, Guns, Medkit }

/// <summary>Item in a crate. The value is the amount, or the id of a gun.</summary>
public readonly record struct CrateItemData(CrateGiftItem CrateGiftItem, int Value);

public sealed record CrateData(int CrateId, CrateItemData[] CrateItems, string Image)
{
    public static readonly CrateData None = new(0, [], "");
}

/// <summary>Contents of the arena crates.</summary>
public sealed class CrateTable
{
    static readonly Lazy<CrateTable> table = new(static () =>
        TableFile.Load("crates", static text => Read(text, WeaponTable.Instance)));

    public static CrateTable Instance => table.Value;

    Dictionary<int, CrateData> crates = [];

    internal sealed record CrateRow(int Id, string Image, Dictionary<CrateGiftItem, int> Gifts);

    public static CrateTable Read(TableText text, WeaponTable weapons)
    {
        var rows = text.Parse<CrateRow[]>();
        foreach (var row in rows)
        {
            text.Require(row.Gifts.Count > 0, $"leaves crate {row.Id} empty");
            foreach (var (gift, value) in row.Gifts)
                if (gift == CrateGiftItem.Guns) text.Require(weapons.Has(value), $"puts the unknown weapon {value} into crate {row.Id}");
                else text.Require(value > 0, $"puts {value} {gift} into crate {row.Id}");
        }
        var crates = rows.Select(static r =>
            new CrateData(r.Id, [.. r.Gifts.Select(static g => new CrateItemData(g.Key, g.Value))], r.Image));
        return new() { crates = text.Index(crates, "crate", static c => c.CrateId) };
    }

    public IReadOnlyCollection<CrateData> All => crates.Values;

    public CrateData GetCrateDataOf(int crateId) => crates.GetValueOrDefault(crateId, CrateData.None);
    public CrateItemData[] GetCrateItemDataList(int crateId) => GetCrateDataOf(crateId).CrateItems;
}
