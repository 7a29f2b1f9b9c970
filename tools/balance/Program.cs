// Prints how the weapons compare, as the table of docs/balance.md:  dotnet run --project tools/balance > docs/balance.md
using System.Globalization;
using Balance;
using Content;
using Game.Core.Tables;

CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
GameContent.Offer();
var weapons = WeaponUpgradeDataHolder.Instance.All;

Console.WriteLine("""
    # How the weapons compare

    Printed by `dotnet run --project tools/balance` from `src/Content/Tables/weapons.json`. Don't edit it; edit the table and print it again.

    Seconds to kill a person with full health and armour who stands in the open, at 10, 30 and 60 units: from the hip, and through the sight. Distance acts only
    through the spread. *Clip* and *life* are the persons that a clip and all rounds of a life are enough for when every second bullet hits. Bots have two fifths
    of a person's health and no armour; a hit on the head counts half as much again and passes the armour.
    """);

foreach (var (title, slots) in new (string, WeaponCategory[])[]
{
    ("First guns", [WeaponCategory.Primary]), ("Second guns", [WeaponCategory.Secondary]),
    ("Premium guns, which everybody has and nobody upgrades", [WeaponCategory.PremiumPrimary, WeaponCategory.PremiumSecondary]),
})
{
    Console.WriteLine($"\n## {title}\n");
    Console.WriteLine("| Id | Name | Kind | Level | Cash | Damage/s | Hip 10 / 30 / 60 | Sight 10 / 30 / 60 | Clip | Life | Reload | Fully upgraded, sight 30 | Why one would want it |");
    Console.WriteLine("|---:|---|---|---:|---:|---:|---|---|---:|---:|---:|---:|---|");
    foreach (var weapon in weapons.Where(w => WeaponRating.Compares(w) && slots.Contains(w.WeaponCategory))
        .OrderBy(static w => w.UnlockPrice)) Console.WriteLine(Row(weapon));
}

Console.WriteLine("\n## Everything else\n\n| Id | Name | Damage at most | Seconds between | Cash | Why one would want it |\n|---:|---|---:|---:|---:|---|");
foreach (var w in weapons.Where(static w => !WeaponRating.Compares(w)))
    Console.WriteLine($"| {w.WeaponId} | {w.Name} | {w.DefaultParameters.Damage / 10:0} | {w.DefaultParameters.FireSeconds:0.##} | {w.UnlockPrice} | {w.Purpose} |");

var mistakes = WeaponRating.Mistakes(weapons).ToList();
Console.WriteLine(mistakes.Count == 0 ? "\nNone of these guns is at least as good in every respect as one that costs more."
    : "\n## Out of balance\n");
foreach (var (cheap, dear) in mistakes)
    Console.WriteLine($"- {cheap.Weapon.Name} costs no more than {dear.Weapon.Name} and is nowhere worse.");
return mistakes.Count;

static string Row(WeaponUpgradeData w)
{
    var r = new WeaponRating(w, w.DefaultParameters);
    string best = w.Upgrades.Length == 0 ? "" : Time(new WeaponRating(w, w.Upgrades[^1]).ThroughTheSight[1]);
    return $"| {w.WeaponId} | {w.Name} | {w.Kind} | {w.FixedLevel} | {w.UnlockPrice} | {r.DamagePerSecond:0} | {Times(r.FromTheHip)} | {Times(r.ThroughTheSight)} "
        + $"| {r.KillsPerClip:0.0} | {r.KillsPerLife:0} | {r.ReloadSeconds:0.0} | {best} | {w.Purpose} |";
}

static string Times(float[] seconds) => string.Join(" / ", seconds.Select(Time));
static string Time(float seconds) => seconds > 9.95f ? "–" : seconds.ToString("0.0#");
