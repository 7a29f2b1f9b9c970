/*
 * Loads the weapon table on first use and answers lookups by id or name. Read completes the rows
 * through WeaponRows, indexes them twice and checks the bots' guns. All lookups then share the
 * same row objects.
 */
namespace Game.Core.Tables;

/// <summary>All weapons, by id and by name.</summary>
public sealed class WeaponTable
{
    /// <summary>
    /// Lazy runs the load once, even with several threads, and keeps an exception, so a failed load
    /// fails again on each access.
    /// </summary>
    static readonly Lazy<WeaponTable> table = new(static () => TableFile.Load("weapons", Read));

    public static WeaponTable Instance => table.Value;

    WeaponData[] rows = [];
    Dictionary<int, WeaponData> byId = [];
    Dictionary<string, WeaponData> byName = [];

    public static WeaponTable Read(TableText text)
    {
        var file = new WeaponRows(text);
        WeaponData[] rows = [.. file.Read()];
        // Built before the check below, because Has needs the filled byId.
        var table = new WeaponTable { rows = rows, byId = text.Index(rows, "weapon", static r => r.WeaponId),
            byName = text.Index(rows, "weapon", static r => r.Name), BotPrimaries = file.BotPrimaries };
        text.Require(file.BotPrimaries.Length > 0 && file.BotPrimaries.All(table.Has), "needs known weapons for bots");
        return table;
    }

    /// <summary>Primary guns of bots.</summary>
    public int[] BotPrimaries { get; private init; } = [WeaponIds.StartingPrimary];

    public IReadOnlyList<WeaponData> All => rows;
    public bool Has(int weaponId) => byId.ContainsKey(weaponId);

    /// <summary>True for all causes of kills: the weapons, and explosions of the arena.</summary>
    public bool CanKill(int weaponId) => Has(weaponId) || weaponId == WeaponIds.ArenaExplosion;

    /// <summary>
    /// Unknown ids give WeaponData.None instead of null, so CategoryOf can read the category
    /// without a check.
    /// </summary>
    public WeaponData Get(int weaponId) => byId.GetValueOrDefault(weaponId, WeaponData.None);
    public WeaponData Get(string weaponName) => byName.GetValueOrDefault(weaponName, WeaponData.None);
    public WeaponCategory CategoryOf(int weaponId) => Get(weaponId).WeaponCategory;
    public WeaponCategory CategoryOf(string weaponName) => Get(weaponName).WeaponCategory;
}
