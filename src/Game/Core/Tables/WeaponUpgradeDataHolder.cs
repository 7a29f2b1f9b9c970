/*
 * Keeps the completed weapon rows in file order, with one index by id and one by name. The first
 * access to Instance loads the table through Read, and the category lookups build on the row
 * lookups.
 */
namespace Game.Core.Tables;

/// <summary>All weapons, by id and by name.</summary>
public sealed class WeaponUpgradeDataHolder
{
    static readonly Lazy<WeaponUpgradeDataHolder> table = new(static () => TableFile.Load("weapons", Read));

    public static WeaponUpgradeDataHolder Instance => table.Value;

    WeaponUpgradeData[] rows = [];
    Dictionary<int, WeaponUpgradeData> byId = [];
    Dictionary<string, WeaponUpgradeData> byName = [];

    public static WeaponUpgradeDataHolder Read(TableText text)
    {
        WeaponUpgradeData[] rows = [.. new WeaponRows(text).Read()];
        // Both indexes refer to the objects in rows, so a lookup and All give the same instance.
        return new() { rows = rows, byId = text.Index(rows, "weapon", static r => r.WeaponId),
            byName = text.Index(rows, "weapon", static r => r.Name) };
    }

    public IReadOnlyList<WeaponUpgradeData> All => rows;
    public bool Has(int weaponId) => byId.ContainsKey(weaponId);

    /// <summary>
    /// An unknown id gives the None row, with id -1 and category None, so callers needn't test for
    /// null.
    /// </summary>
    public WeaponUpgradeData GetWeaponUpgradeDataOf(int weaponId) => byId.GetValueOrDefault(weaponId, WeaponUpgradeData.None);
    public WeaponUpgradeData GetWeaponUpgradeDataOf(string weaponName) => byName.GetValueOrDefault(weaponName, WeaponUpgradeData.None);
    public WeaponCategory GetCategoryOfWeapon(int weaponId) => GetWeaponUpgradeDataOf(weaponId).WeaponCategory;
    public WeaponCategory GetCategoryOfWeapon(string weaponName) => GetWeaponUpgradeDataOf(weaponName).WeaponCategory;
    /// <summary>
    /// Matches the exact level only, not those below it, and builds a new list per call, empty if
    /// nothing unlocks there.
    /// </summary>
    public List<int> GetWeaponsAtLevel(int level) => [.. rows.Where(r => r.FixedLevel == level).Select(static r => r.WeaponId)];
}
