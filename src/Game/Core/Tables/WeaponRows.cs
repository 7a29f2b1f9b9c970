namespace Game.Core.Tables;

/// <summary>
/// Completes the weapon rows of the table file: missing values come from the weapon's kind, and upgrade levels from the table's steps.
/// </summary>
sealed class WeaponRows(TableText text)
{
    sealed record Kind(string Class, float Fire, float Reload, int Clip, int Supply, float Hip, float Sight, float Range, short Impact,
        int Pellets = 1, bool OneByOne = false, string Sound = "");

    /// <summary>Multipliers of an upgrade level, for price, waiting time and weapon values.</summary>
    sealed record Step(float Price, float Wait, float Damage = 1, float Clip = 1, float Supply = 1, float Reload = 1, float Spread = 1);

    sealed record Row(int Id, string Name, WeaponKind Kind, string Why, float Damage, int Level = 1, int Price = 0, int Upgrade = 0,
        int Wait = 0, float? Fire = null, float? Reload = null, int? Clip = null, int? Supply = null, float? Hip = null,
        float? Sight = null, string? Sound = null);

    /// <param name="RentShare">Price of a rental, as a fraction of the purchase price.</param>
    sealed record File(Dictionary<WeaponKind, Kind> Kinds, Step[] Upgrades, float RentShare, Dictionary<WeaponCategory, Row[]> Weapons);

    public IEnumerable<WeaponData> Read()
    {
        var file = text.Parse<File>();
        return file.Weapons.SelectMany(group => group.Value.Select(row => Make(row, group.Key, file)));
    }

    WeaponData Make(Row row, WeaponCategory slot, File file)
    {
        string weapon = $"weapon {row.Id} (\"{row.Name}\")";
        text.Require(file.Kinds.TryGetValue(row.Kind, out var kind), $"lacks the kind {row.Kind} of {weapon}");
        var unupgraded = new WeaponParameters(Price: 0, Minutes: 0, row.Damage, row.Clip ?? kind!.Clip, row.Supply ?? kind!.Supply,
            row.Fire ?? kind!.Fire, row.Reload ?? kind!.Reload, row.Hip ?? kind!.Hip, row.Sight ?? kind!.Sight, kind!.Range);
        text.Require(row.Id is >= 0 and < 254, $"gives {weapon} an id that can't be sent; use 0 to 253");
        text.Require(row.Name != "", $"gives {weapon} no name");
        text.Require(unupgraded.FireSeconds > 0, $"gives {weapon} no firing time");
        text.Require(unupgraded.ReloadSeconds > 0, $"gives {weapon} no reload time");
        text.Require(unupgraded.Clipsize > 0 && unupgraded.DefaultAmmo >= unupgraded.Clipsize,
            $"gives {weapon} a clip of {unupgraded.Clipsize} and a supply of {unupgraded.DefaultAmmo}");
        text.Require(row.Level is >= 1 and <= LevelTable.Last, $"unlocks {weapon} at the unknown level {row.Level}");
        var upgrades = row.Upgrade > 0 ? file.Upgrades.Select(step => WithKillTime(Upgraded(unupgraded, row, step), kind)).ToArray() : [];
        return new(row.Id, row.Name, row.Kind, slot, kind.Class, kind.Pellets, kind.OneByOne,
            row.Price, Round(row.Price * file.RentShare), row.Level, kind.Impact, row.Sound ?? kind.Sound, row.Why,
            WithKillTime(unupgraded, kind),
            upgrades);
    }

    static WeaponParameters WithKillTime(WeaponParameters p, Kind kind) =>
        p with
        {
            KillTime = Math.Min(GameBalance.LongestKillTime,
                KillTimes.Seconds(2 * KillTimes.Shots(p.Damage, kind.Pellets), p, kind.OneByOne)),
        };

    static WeaponParameters Upgraded(WeaponParameters unupgraded, Row row, Step step) => unupgraded with
    {
        Price = Round(row.Upgrade * step.Price),
        Minutes = (int)(row.Wait * step.Wait),
        Damage = unupgraded.Damage * step.Damage,
        Clipsize = (int)MathF.Round(unupgraded.Clipsize * step.Clip),
        DefaultAmmo = (int)MathF.Round(unupgraded.DefaultAmmo * step.Supply),
        ReloadSeconds = unupgraded.ReloadSeconds * step.Reload,
        SpreadNormal = unupgraded.SpreadNormal * step.Spread,
        SpreadAim = unupgraded.SpreadAim * step.Spread,
    };

    static int Round(float price) => (int)MathF.Round(price / 10) * 10;
}
