/*
 * Builds the Markdown text of the weapon comparison in memory and leaves writing it to the caller.
 * Of appends the fixed introduction, a table for each group of guns, a table of the weapons that
 * WeaponRating doesn't compare, and finally the pairs that are out of balance. Figures of guns
 * come from WeaponRating, hit counts of the other weapons from KillTimes. Numbers are formatted in
 * the current culture, so the caller must set the invariant culture first to get the same text on
 * each machine.
 */
using System.Text;
using Game.Core;
using Game.Core.Tables;
using Game.Weapons.Explosives;

namespace Balance;

/// <summary>Generates docs/balance.md. A test fails when the page is out of date.</summary>
public static class BalancePage
{
    const string Head = """
        # Weapon comparison

        Generated from `src/Content/Tables/weapons.json` by `dotnet run --project tools/balance`. Don't edit it by hand.

        *Hip* and *Sight* are the seconds to kill a player with full health and armour in the open at 10, 30 and 60 units, from the hip and
        through the sight. *Clip* and *Life* are the kills with one clip and with all ammo if half of the shots hit. Bots have 40 % of a
        player's health and no armour. Headshots deal 50 % more damage and ignore armour; melee hits don't. *Upgrades save* is what each of
        the five saves against seven bots or people at 30 units if half of the shots hit.

        These are calculated times. `dotnet run --project bench -c Release -- duels` lets equal people fight with all weapons: run it after
        each change, too.

        Sniper rifles are for the scope. With Farseer, an average player who aims through it wins about as many rounds against bots as with
        the free rifle, and more in Deathmatch. From the hip, they win fewer.
        """;

    /// <summary>
    /// The number and order of these titles must match the alignment row in Of and the cells that
    /// Row writes.
    /// </summary>
    static readonly string[] columns =
    [
        "Id", "Name", "Kind", "Level", "Cash", "Damage/s", "Hip 10 / 30 / 60", "Sight 10 / 30 / 60", "Clip", "Life", "Reload",
        "Fully upgraded, sight 30", "Upgrades save", "Description",
    ];

    /// <summary>
    /// Each category that WeaponRating.IsCompared accepts needs a place here. Its weapons would
    /// otherwise be missing from the page, since the last table takes only those that IsCompared
    /// rejects.
    /// </summary>
    static readonly (string Title, WeaponCategory[] Slots)[] guns =
    [
        ("Primary guns", [WeaponCategory.Primary]),
        ("Secondary guns", [WeaponCategory.Secondary]),
        ("Premium guns (owned by every player, no upgrades)", [WeaponCategory.PremiumPrimary, WeaponCategory.PremiumSecondary]),
    ];

    public static string Of(IReadOnlyList<WeaponData> weapons)
    {
        var page = new StringBuilder();
        // Ends lines with \n on each platform, which AppendLine wouldn't do on Windows.
        void AddLine(string line) => page.Append(line).Append('\n');

        // A raw string has the line endings of its source file, which can differ between
        // checkouts.
        AddLine(Head.ReplaceLineEndings("\n"));
        foreach (var (title, slots) in guns)
        {
            AddLine($"\n## {title}\n\n| {string.Join(" | ", columns)} |\n"
                + "|---:|---|---|---:|---:|---:|---|---|---:|---:|---:|---:|---|---|");
            // The sort is stable, so guns of equal price keep their order in the weapon list.
            foreach (var weapon in weapons.Where(w => WeaponRating.IsCompared(w) && slots.Contains(w.WeaponCategory))
                .OrderBy(static w => w.UnlockPrice)) AddLine(Row(weapon));
        }
        AddLine("\n## Other weapons\n\n*Damage* is what people lose without armour: in the centre of an explosion, and after the "
            + "protection from gas and flames that everybody\nhas. *Hits* kill a person with full health and armour, or a bot.\n\n"
            + "| Id | Name | Damage | Hits | Interval (s) | Cash | Description |\n|---:|---|---:|---:|---:|---:|---|");
        foreach (var w in weapons.Where(static w => !WeaponRating.IsCompared(w)))
            AddLine($"| {w.WeaponId} | {w.Name} | {Damage(w)} | {Hits(w)} | {w.DefaultParameters.FireSeconds:0.##} "
                + $"| {w.UnlockPrice} | {w.Description} |");

        // Stored as a list because the pairs are counted for the heading and then printed.
        var unbalanced = WeaponRating.FindUnbalanced(weapons).ToList();
        AddLine(unbalanced.Count == 0 ? "\nNo gun is at least as good in every figure as a more expensive one."
            : "\n## Out of balance\n");
        foreach (var (cheap, expensive) in unbalanced)
            AddLine($"- {cheap.Weapon.Name} is at least as good as {expensive.Weapon.Name} in every figure and costs no more.");
        return page.ToString();
    }

    /// <summary>Share of the damage from gas and flames that people take.</summary>
    const float GasShare = GameBalance.ProPackGasDamagePercent / 100;

    static float DamageOf(WeaponData w) => w.DefaultParameters.Damage * (w.Kind == WeaponKind.Flamer ? GasShare : 1);

    /// <summary>
    /// Shows a tenth of the internal damage, as WeaponRating.DamagePerSecond does: 255 becomes
    /// 25.5.
    /// </summary>
    static string Damage(WeaponData w) => $"{DamageOf(w) / 10:0.#}"
        + (w.WeaponId == WeaponIds.GasLauncher ? $", then {GasCloud.DamagePerSecond * GasShare / 10:0} a second" : "");

    static string Hits(WeaponData w)
    {
        // Without damage, no number of hits kills, so the cell stays empty.
        if (w.DefaultParameters.Damage == 0) return "";
        int person = w.WeaponId == WeaponIds.SonicGrenade ? 1 : KillTimes.Shots(DamageOf(w), 1); // a fatal one ignores armour
        return $"{person}, {KillTimes.Shots(DamageOf(w), 1, isBot: true)}";
    }

    static string Row(WeaponData w)
    {
        var r = new WeaponRating(w, w.DefaultParameters);
        // Index 1 is the distance of 30 units, and the last upgrade stands for a fully upgraded
        // gun. Weapons without upgrades get an empty cell.
        string best = w.Upgrades.Length == 0 ? "" : Time(new WeaponRating(w, w.Upgrades[^1]).ThroughTheSight[1]);
        return $"| {w.WeaponId} | {w.Name} | {w.Kind} | {w.RequiredLevel} | {w.UnlockPrice} | {r.DamagePerSecond:0} "
            + $"| {Times(r.FromTheHip)} | {Times(r.ThroughTheSight)} | {r.KillsPerClip:0.0} | {r.KillsPerLife:0} | {r.ReloadSeconds:0.0} "
            + $"| {best} | {string.Join(", ", WeaponRating.Savings(w).Select(static saved => saved ?? "–"))} | {w.Description} |";
    }

    static string Times(float[] seconds) => string.Join(" / ", seconds.Select(Time));
    /// <summary>
    /// Times above 9.95 s become a dash. Others get one or two decimals: 2 becomes 2.0, and 0.754
    /// becomes 0.75.
    /// </summary>
    static string Time(float seconds) => seconds > 9.95f ? "–" : seconds.ToString("0.0#");
}
