using System.Globalization;
using Game.Core.Tables;
using Network.Service;

namespace Game.Core.Saved;

/// <summary>Converts between the record used by the game and the synchronised entries of <see cref="Progress"/>.</summary>
static class RecordProgress
{
    const int MaxValue = GameData.MaxValue;
    const string Outfit = "pItems";

    /// <summary>Id of the entry that raises a negative balance to zero.</summary>
    public const string Correction = "even:";

    static readonly GameData fresh = new();

    /// <summary>Initial value of a new player.</summary>
    public static long StartOf(MergedValues.Value value, string entry) =>
        value.Of(fresh) is RecordPart part ? part.StartOf(entry) : (int)value.Of(fresh);

    // ---- record to progress ----

    /// <summary>Adds all changes of the record since the last call. False if there were none.</summary>
    public static bool Capture(GameData record, Progress progress, string device)
    {
        bool changed = false;
        var sums = progress.Sums();
        foreach (var value in MergedValues.All)
            switch (value.How, value.Of(record))
            {
                case (MergeRule.Sum, RecordPart part):
                    foreach (var (entry, count) in part.Entries) Count(value.Key + entry, count, StartOf(value, entry));
                    break;
                case (MergeRule.Sum, int count): Count(value.Key, count, StartOf(value, "")); break;
                case (MergeRule.Highest, RecordPart part):
                    foreach (var (entry, reached) in part.Entries)
                        if (part != record.OwnedGuns || !record.RentedGuns.Contains(int.Parse(entry))) Reach(value.Key + entry, reached);
                    break;
                case (MergeRule.Highest, int reached): Reach(value.Key, reached); break;
                case (MergeRule.Highest, bool reached): Reach(value.Key, reached ? 1 : 0); break;
                case (_, var choice): Choose(value.Key, Text(choice), Text(value.Of(fresh))); break;
            }
        Choose(Outfit, record.Outfits.Selection, fresh.Outfits.Selection);
        // Experience never decreases. After a change to the level table, the record may show less than before.
        long gained = Gained(record) - sums.GetValueOrDefault("xp");
        if (gained >= 0) changed |= progress.Add("xp", device, gained); else SetLevel(record, sums["xp"]);
        return changed | TimedProgress.Capture(record, progress);

        void Count(string key, long count, long start) =>
            changed |= progress.Add(key, device, count - Bounded(start + sums.GetValueOrDefault(key)));

        void Reach(string key, long reached) { if (reached > 0) changed |= progress.Set(key, new(reached)); }

        void Choose(string key, string chosen, string start)
        {
            bool isKnown = progress.Entries.TryGetValue(key, out var known);
            if (isKnown && chosen == known.Text) return;
            bool isInitial = !isKnown && chosen == start || GameData.IsDefaultName(chosen);
            long latest = Math.Max(progress.Entries.GetValueOrDefault("name").Rank, Math.Max(
                progress.Entries.GetValueOrDefault("country").Rank, progress.Entries.GetValueOrDefault(Outfit).Rank));
            changed |= progress.Set(key, new(isInitial ? 0 : Progress.RankAfter(latest), chosen));
        }
    }

    static string Text(object choice) => string.Create(CultureInfo.InvariantCulture, $"{choice}");

    // ---- progress to record ----

    /// <summary>Updates the record from the entries. Call <see cref="Capture"/> first.</summary>
    public static void Apply(Progress progress, GameData record)
    {
        foreach (var (key, sum) in progress.Sums())
        {
            if (key == "xp" && sum != Gained(record)) SetLevel(record, sum);
            if (!MergedValues.Find(key, MergeRule.Sum, out var value, out string entry)) continue;
            long total = sum + StartOf(value, entry);
            // Two devices may have spent the same money. Both purchases stay, and the balance is set to zero.
            if (total < 0) progress.Add(key, Correction, -total);
            if (value.Of(record) is RecordPart part) part.Set(entry, Bounded(total)); else Set(value, record, Bounded(total));
        }
        foreach (var (key, entry) in progress.Entries)
        {
            if (!MergedValues.Find(key, MergeRule.Highest, out var value, out string name)) continue;
            if (value.Of(record) is RecordPart part) part.Set(name, entry.Rank);
            else if (value.Property.PropertyType == typeof(bool)) value.Property.SetValue(record, entry.Rank > 0);
            else Set(value, record, entry.Rank);
        }
        foreach (int gun in record.RentedGuns.Values.ToArray())
            if (progress.Entries.ContainsKey($"uGn{gun}")) record.Own(gun);
        if (progress.Entries.TryGetValue("name", out var called) && Texts.PlainName(called.Text ?? "") is not "" and var plain)
            record.PlayerName = plain;
        if (progress.Entries.TryGetValue("country", out var from) && int.TryParse(from.Text, CultureInfo.InvariantCulture, out int country))
            record.CountryId = country;
        if (progress.Entries.TryGetValue(Outfit, out var worn)) record.Outfits.ApplySelection(worn.Text ?? "");
        TimedProgress.Apply(progress, record);
    }

    static void Set(MergedValues.Value value, GameData record, long number)
    {
        if ((int)value.Of(record) != number) value.Property.SetValue(record, (int)Math.Min(number, MaxValue));
    }

    public static DateTime? Date(long binary)
    {
        try { return DateTime.FromBinary(binary); }
        catch (ArgumentException) { return null; }
    }

    static long Bounded(long sum) => Math.Clamp(sum, 0, MaxValue);

    // ---- experience ----

    /// <summary>Total experience since the first level.</summary>
    static long Gained(GameData record) => Gained(record.Level, record.Experience);

    public static long Gained(int level, long experience)
    {
        for (int passed = 1; passed < level; passed++) experience += LevelTable.Instance.GetRequiredXP(passed);
        return experience;
    }

    static void SetLevel(GameData record, long gained)
    {
        (record.Level, record.Experience) = (1, (int)Math.Min(gained, MaxValue));
        record.LevelUp();
    }
}
