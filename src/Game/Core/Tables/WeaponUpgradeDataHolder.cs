namespace Game.Core.Tables;

public enum WeaponCategory { None, Primary, Secondary, Explosive, PremiumPrimary, PremiumSecondary }

/// <summary>Which script plays a weapon.</summary>
public enum WeaponKind { Rifle, Generic, Akimbo, Minigun, Shotgun, Blaster, Thumper, Sniper, Revolver, Knife, Bat, Shield, Bow, Crossbow, Thrown, Launcher, Medkit }

/// <summary>What a weapon can do at one upgrade level. Bars of the menu show range, rate, reload and kill time.</summary>
public sealed record WeaponUpgradeParameters(int Price, int Minutes, float Damage, int Clipsize, int DefaultAmmo, float FireSeconds, float ReloadSeconds,
    float SpreadNormal, float SpreadAim, float Range)
{
    /// <summary>Shots a minute, as the menu's bar counts them.</summary>
    public float FireRate => Math.Min(DataManager.FireRateAbsolute, 9 / FireSeconds);
    public float ReloadSpeed => Math.Min(DataManager.ReloadSpeedAbsolute, 2 / Math.Max(.1f, ReloadSeconds));

    /// <summary>Health, as a person with full armour has it, that must be shot away.</summary>
    public const float FullPlayer = 260;
}

/// <summary>A weapon's row.</summary>
public sealed record WeaponUpgradeData(int WeaponId, string Name, WeaponKind Kind, WeaponCategory WeaponCategory, string GunClass, int Pellets, bool ShellByShell,
    int UnlockPrice, int RentPrice, int FixedLevel, int AmmoPrice, short DeathImpactForce, string FireSound, WeaponUpgradeParameters DefaultParameters,
    WeaponUpgradeParameters[] Upgrades)
{
    /// <summary>Stands for a weapon that no row has.</summary>
    public static readonly WeaponUpgradeData None = new(-1, "", WeaponKind.Rifle, WeaponCategory.None, "", 1, false, 0, 0, 0, 0, 0, "",
        new(0, 0, 0, 0, 0, 1, 1, 0, 0, 0), []);

    /// <summary>-1 is a weapon that was never upgraded.</summary>
    public WeaponUpgradeParameters At(int level) => (uint)level < (uint)Upgrades.Length ? Upgrades[level] : DefaultParameters;

    /// <summary>Seconds to kill a person with full health and armour when every shot hits the body.</summary>
    public float KillTime(WeaponUpgradeParameters p, float hits = 1)
    {
        float each = p.Damage / 10 * Pellets * hits;
        if (each <= 0) return float.PositiveInfinity;
        int shots = (int)MathF.Ceiling(WeaponUpgradeParameters.FullPlayer / each - 1e-3f), reloads = (shots - 1) / Math.Max(1, p.Clipsize);
        return (shots - 1 - reloads) * p.FireSeconds + reloads * p.ReloadSeconds;
    }
}

/// <summary>Every weapon of the game, by id.</summary>
public sealed class WeaponUpgradeDataHolder
{
    const int Steps = 5;
    static readonly Lazy<WeaponUpgradeDataHolder> table = new(() => new(TableFile.Read<File>("weapons"), "weapons.json"));

    public static WeaponUpgradeDataHolder Instance => table.Value;

    sealed record Kind(string Class, float Reload, float Range, short Impact, int Pellets = 1, bool ShellByShell = false, int Clip = 0, int Supply = 0, float[]? Spread = null, float Fire = 0);
    sealed record Row(int Id, string Name, WeaponKind Kind, float Damage, int Level, string Sound, WeaponCategory Category = WeaponCategory.Primary, int Clip = 0, int Supply = 0,
        float Fire = 0, float Reload = 0, float[]? Spread = null, int Price = 0, int Rent = 0, int AmmoPrice = 0, int[]? Upgrades = null);
    sealed record File(Dictionary<WeaponKind, Kind> Kinds, Row[] Weapons);

    readonly WeaponUpgradeData[] rows;
    readonly Dictionary<int, WeaponUpgradeData> byId = [];

    WeaponUpgradeDataHolder(File file, string name)
    {
        rows = [.. file.Weapons.Select(row => Make(row, file, name))];
        foreach (var row in rows) if (!byId.TryAdd(row.WeaponId, row)) throw new TableException(name, $"has the weapon {row.WeaponId} twice");
    }

    /// <summary>For tests: reads a table from its text.</summary>
    internal static WeaponUpgradeDataHolder Parse(string json) => new(TableFile.Parse<File>(new("weapons.json", json)), "weapons.json");

    static WeaponUpgradeData Make(Row row, File file, string name)
    {
        string place = $"weapon {row.Id} (\"{row.Name}\")";
        if (!file.Kinds.TryGetValue(row.Kind, out var kind)) throw new TableException(name, $"has no kind {row.Kind}, which {place} is of");
        float fire = row.Fire > 0 ? row.Fire : kind.Fire, reload = row.Reload > 0 ? row.Reload : kind.Reload;
        int clip = row.Clip > 0 ? row.Clip : kind.Clip, supply = row.Supply > 0 ? row.Supply : kind.Supply;
        float[] spread = row.Spread ?? kind.Spread ?? [];
        if (row.Name == "") throw new TableException(name, $"gives {place} no name");
        if (fire <= 0) throw new TableException(name, $"gives {place} no firing time");
        if (reload <= 0) throw new TableException(name, $"gives {place} no reload time");
        if (clip <= 0 || supply < clip) throw new TableException(name, $"gives {place} a clip of {clip} and a supply of {supply}");
        if (spread.Length != 2) throw new TableException(name, $"gives {place} no spread for the hip and for the sight");
        var parameters = new WeaponUpgradeParameters(0, 0, row.Damage, clip, supply, fire, reload, spread[0], spread[1], kind.Range);
        return new(row.Id, row.Name, row.Kind, row.Category, kind.Class, kind.Pellets, kind.ShellByShell, row.Price, row.Rent, row.Level, row.AmmoPrice, kind.Impact, row.Sound,
            parameters, row.Upgrades is [int price, int minutes] ? Upgrades(parameters, price, minutes) : []);
    }

    /// <summary>Each step hits harder, holds more, reloads quicker and is steadier; the prices rise by half.</summary>
    static WeaponUpgradeParameters[] Upgrades(WeaponUpgradeParameters first, int price, int minutes)
    {
        var steps = new WeaponUpgradeParameters[Steps];
        for (int i = 0; i < Steps; i++)
        {
            float grown = i + 1, cost = MathF.Pow(1.5f, i);
            steps[i] = first with
            {
                Price = (int)(price * cost / 10) * 10, Minutes = (int)(minutes * cost), Damage = first.Damage * (1 + .04f * grown),
                Clipsize = first.Clipsize + (int)(first.Clipsize * .06f * grown), DefaultAmmo = first.DefaultAmmo + (int)(first.DefaultAmmo * .06f * grown),
                ReloadSeconds = first.ReloadSeconds * (1 - .04f * grown), SpreadNormal = first.SpreadNormal * (1 - .05f * grown), SpreadAim = first.SpreadAim * (1 - .05f * grown),
            };
        }
        return steps;
    }

    public IReadOnlyList<WeaponUpgradeData> All => rows;

    public WeaponUpgradeData GetWeaponUpgradeDataOf(int weaponId) => byId.GetValueOrDefault(weaponId, WeaponUpgradeData.None);
    public WeaponUpgradeData GetWeaponUpgradeDataOf(string weaponName) => Array.Find(rows, r => r.Name == weaponName) ?? WeaponUpgradeData.None;
    public WeaponCategory GetCategoryOfWeapon(int weaponId) => GetWeaponUpgradeDataOf(weaponId).WeaponCategory;
    public WeaponCategory GetCategoryOfWeapon(string weaponName) => GetWeaponUpgradeDataOf(weaponName).WeaponCategory;
    public string GetClassOfWeapon(int gunId) => GetWeaponUpgradeDataOf(gunId).GunClass;
    public List<int> GetWeaponsAtLevel(int level) => [.. rows.Where(r => r.FixedLevel == level).Select(r => r.WeaponId)];
    public List<int> GetWeaponsDownAtLevel(int level) => [.. rows.Where(r => r.FixedLevel <= level).Select(r => r.WeaponId)];
}
