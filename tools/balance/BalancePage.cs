using System.Text;
using Game.Core.Tables;

namespace Balance;

/// <summary>Generates docs/balance.md. A test fails when the page is out of date.</summary>
public static class BalancePage
{
    const string Head = """
        # How the weapons compare

        Printed by `dotnet run --project tools/balance` from `src/Content/Tables/weapons.json`: edit that, and print this again.

        Seconds to kill a person with full health and armour who stands in the open, at 10, 30 and 60 units: from the hip, and through the
        sight. Distance acts only through the spread. *Clip* and *life* are the persons that a clip and all rounds of a life are enough for
        when every second bullet hits. Bots have two fifths of a person's health and no armour; a hit on the head counts half as much again
        and passes the armour.
        """;

    static readonly string[] columns =
    [
        "Id", "Name", "Kind", "Level", "Cash", "Damage/s", "Hip 10 / 30 / 60", "Sight 10 / 30 / 60", "Clip", "Life", "Reload",
        "Fully upgraded, sight 30", "Why one would want it",
    ];

    static readonly (string Title, WeaponCategory[] Slots)[] guns =
    [
        ("First guns", [WeaponCategory.Primary]),
        ("Second guns", [WeaponCategory.Secondary]),
        ("Premium guns, which everybody has and nobody upgrades", [WeaponCategory.PremiumPrimary, WeaponCategory.PremiumSecondary]),
    ];

    public static string Of(IReadOnlyList<WeaponData> weapons)
    {
        var page = new StringBuilder();
        void Say(string line) => page.Append(line).Append('\n');

        Say(Head.ReplaceLineEndings("\n"));
        foreach (var (title, slots) in guns)
        {
            Say($"\n## {title}\n\n| {string.Join(" | ", columns)} |\n|---:|---|---|---:|---:|---:|---|---|---:|---:|---:|---:|---|");
            foreach (var weapon in weapons.Where(w => WeaponRating.Compares(w) && slots.Contains(w.WeaponCategory))
                .OrderBy(static w => w.UnlockPrice)) Say(Row(weapon));
        }
        Say("\n## Everything else\n\n| Id | Name | Damage at most | Seconds between | Cash | Why one would want it |\n"
            + "|---:|---|---:|---:|---:|---|");
        foreach (var w in weapons.Where(static w => !WeaponRating.Compares(w)))
            Say($"| {w.WeaponId} | {w.Name} | {w.DefaultParameters.Damage / 10:0} | {w.DefaultParameters.FireSeconds:0.##} "
                + $"| {w.UnlockPrice} | {w.Purpose} |");

        var mistakes = WeaponRating.Mistakes(weapons).ToList();
        Say(mistakes.Count == 0 ? "\nNone of these guns is at least as good in every respect as one that costs more."
            : "\n## Out of balance\n");
        foreach (var (cheap, dear) in mistakes)
            Say($"- {cheap.Weapon.Name} costs no more than {dear.Weapon.Name} and is nowhere worse.");
        return page.ToString();
    }

    static string Row(WeaponData w)
    {
        var r = new WeaponRating(w, w.DefaultParameters);
        string best = w.Upgrades.Length == 0 ? "" : Time(new WeaponRating(w, w.Upgrades[^1]).ThroughTheSight[1]);
        return $"| {w.WeaponId} | {w.Name} | {w.Kind} | {w.FixedLevel} | {w.UnlockPrice} | {r.DamagePerSecond:0} "
            + $"| {Times(r.FromTheHip)} | {Times(r.ThroughTheSight)} | {r.KillsPerClip:0.0} | {r.KillsPerLife:0} | {r.ReloadSeconds:0.0} "
            + $"| {best} | {w.Purpose} |";
    }

    static string Times(float[] seconds) => string.Join(" / ", seconds.Select(Time));
    static string Time(float seconds) => seconds > 9.95f ? "–" : seconds.ToString("0.0#");
}
