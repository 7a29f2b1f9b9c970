/*
 * Parses the weapon table and turns each row into a finished weapon with base values and upgrade
 * levels. Read walks the groups and hands each row to Make, which looks up the kind, fills the
 * gaps and checks the result. Upgraded then scales the base values once per step, and WithTimes
 * adds the derived times to the base and to each level. BotPrimaries is passed on unchecked;
 * WeaponTable checks it against the finished rows.
 */
namespace Game.Core.Tables;

/// <summary>
/// Completes the weapon rows of the table file: missing values come from the weapon's kind, and upgrade levels from the table's steps.
/// </summary>
sealed class WeaponRows(TableText text)
{
    internal sealed record Kind(string Class, float FireSeconds, float ReloadSeconds, int ClipSize, int Ammo, float HipSpread,
        float AimSpread, float Range, short Impact, int Pellets = 1, bool ShellByShell = false, float DrawSeconds = 0, string Sound = "");

    /// <summary>Multipliers of an upgrade level, for price, waiting time and weapon values.</summary>
    internal sealed record Step(float Price, float Minutes, float Damage = 1, float ClipSize = 1, float Ammo = 1, float ReloadSeconds = 1,
        float Spread = 1);

    /// <summary>
    /// Null leaves a value to the kind, but an explicit 0 counts as given and replaces the kind's
    /// value.
    /// </summary>
    internal sealed record WeaponRow(int Id, string Name, WeaponKind Kind, string Description, float Damage, int Level = 1, int Price = 0,
        int UpgradePrice = 0, int UpgradeMinutes = 0, float? FireSeconds = null, float? ReloadSeconds = null, int? ClipSize = null,
        int? Ammo = null, float? HipSpread = null, float? AimSpread = null, string? Sound = null);

    /// <param name="RentShare">Price of a rental, as a fraction of the purchase price.</param>
    internal sealed record File(Dictionary<WeaponKind, Kind> Kinds, Step[] Upgrades, float RentShare, int[] BotPrimaries,
        Dictionary<WeaponCategory, WeaponRow[]> Weapons);

    readonly File file = text.Parse<File>();

    public int[] BotPrimaries => file.BotPrimaries;

    /// <summary>
    /// Lazy: rows are made and checked only during enumeration, and again each time, so callers
    /// copy the result into an array once. The group's key becomes the category.
    /// </summary>
    public IEnumerable<WeaponData> Read() => file.Weapons.SelectMany(group => group.Value.Select(row => Make(row, group.Key)));

    WeaponData Make(WeaponRow row, WeaponCategory slot)
    {
        string weapon = $"weapon {row.Id} (\"{row.Name}\")";
        text.Require(file.Kinds.TryGetValue(row.Kind, out var kind), $"lacks the kind {row.Kind} of {weapon}");
        var unupgraded = new WeaponParameters(Price: 0, Minutes: 0, row.Damage, row.ClipSize ?? kind!.ClipSize, row.Ammo ?? kind!.Ammo,
            row.FireSeconds ?? kind!.FireSeconds, row.ReloadSeconds ?? kind!.ReloadSeconds,
            row.HipSpread ?? kind!.HipSpread, row.AimSpread ?? kind!.AimSpread, kind!.Range, kind.ShellByShell, kind.DrawSeconds);
        text.Require(row.Id is >= 0 and < 254, $"gives {weapon} an id that can't be sent; use 0 to 253");
        text.Require(row.Name != "", $"gives {weapon} no name");
        text.Require(unupgraded.FireSeconds > 0, $"gives {weapon} no firing time");
        text.Require(unupgraded.ReloadSeconds > 0, $"gives {weapon} no reload time");
        // Checks the merged values: a row that sets only a clip of 40 is refused if its kind has
        // 30 rounds.
        text.Require(unupgraded.ClipSize > 0 && unupgraded.Ammo >= unupgraded.ClipSize,
            $"gives {weapon} a clip of {unupgraded.ClipSize} and {unupgraded.Ammo} rounds");
        text.Require(row.Level is >= 1 and <= LevelTable.Last, $"unlocks {weapon} at the unknown level {row.Level}");
        // Without an upgrade price there are no levels; otherwise there is one per step, in the
        // file's order.
        var upgrades = row.UpgradePrice > 0
            ? file.Upgrades.Select(step => WithTimes(Upgraded(unupgraded, row, step), kind, unupgraded.ClipSize)).ToArray() : [];
        return new(row.Id, row.Name, row.Kind, slot, kind.Class, kind.Pellets,
            row.Price, Round(row.Price * file.RentShare), row.Level, kind.Impact, row.Sound ?? kind.Sound, row.Description,
            WithTimes(unupgraded, kind, unupgraded.ClipSize),
            upgrades);
    }

    /// <param name="rounds">Rounds to reload, the same at all upgrade levels.</param>
    static WeaponParameters WithTimes(WeaponParameters p, Kind kind, int rounds)
    {
        // The kill time covers the shots for two opponents, with this reload time in between where
        // needed.
        float reload = p.SecondsToReload(rounds), kills = p.SecondsToFire(2 * KillTimes.Shots(p.Damage, kind.Pellets), reload);
        return p with { ReloadTime = reload, KillTime = kills, AverageKillTime = KillTimes.Average(p, kind.Pellets) };
    }

    /// <summary>
    /// Multipliers apply to the base, not to the level before: damage 100 with steps 1.5 and 2
    /// gives 150 and 200, not 300. Minutes are cut off, so 7.5 becomes 7, while clip and ammo are
    /// rounded.
    /// </summary>
    static WeaponParameters Upgraded(WeaponParameters unupgraded, WeaponRow row, Step step) => unupgraded with
    {
        Price = Round(row.UpgradePrice * step.Price),
        Minutes = (int)(row.UpgradeMinutes * step.Minutes),
        Damage = unupgraded.Damage * step.Damage,
        ClipSize = (int)MathF.Round(unupgraded.ClipSize * step.ClipSize),
        Ammo = (int)MathF.Round(unupgraded.Ammo * step.Ammo),
        ReloadSeconds = unupgraded.ReloadSeconds * step.ReloadSeconds,
        HipSpread = unupgraded.HipSpread * step.Spread,
        AimSpread = unupgraded.AimSpread * step.Spread,
    };

    /// <summary>
    /// Rounds to tens, with halves going to the even ten: 125 becomes 12.5, then 12, then 120, but
    /// 135 becomes 140. Prices up to 5 become 0.
    /// </summary>
    static int Round(float price) => (int)MathF.Round(price / 10) * 10;
}
