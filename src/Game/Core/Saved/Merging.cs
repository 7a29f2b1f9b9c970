using System.Globalization;
using Game.Core.Tables;

namespace Game.Core.Saved;

/// <summary>
/// Puts a record together that was changed here and elsewhere since both were the same. Money and counts add up, levels are those
/// of all experience gained, nobody loses what he owns, and of the rest the copy's value counts.
/// </summary>
static class Merging
{
    /// <summary>The copy's new values, made whole with what has changed here.</summary>
    /// <param name="before">What both had.</param>
    public static Dictionary<string, string> Join(GameData record, IReadOnlyDictionary<string, string> before,
        IReadOnlyDictionary<string, string> news)
    {
        var (mine, theirs, joined) = (ToldValues.All(record), new Dictionary<string, string>(before), new Dictionary<string, string>());
        foreach (var (key, text) in news) theirs[key] = text;
        bool isLaterHere = Gift(mine) > Gift(theirs);
        foreach (string key in news.Keys)
            joined[key] = Join(record, key, before.GetValueOrDefault(key, ""), mine.GetValueOrDefault(key, ""), theirs[key], isLaterHere);
        if (news.ContainsKey("lvl") || news.ContainsKey("xp"))
            (joined["lvl"], joined["xp"]) = Level(Gained(theirs) + Gained(mine) - Gained(before));
        return joined;
    }

    static string Join(GameData record, string key, string before, string mine, string theirs, bool isLaterHere)
    {
        if (mine == "" || mine == before) return theirs;
        if (theirs == before) return mine;
        return ToldValues.NamesAt(key).With switch
        {
            Of.Both => Text(Number(theirs) + Number(mine) - Number(before)),
            Of.Better => Text(Math.Max(Number(theirs), Number(mine))),
            Of.LaterGift => isLaterHere ? mine : theirs,
            _ => ToldValues.PartAt(record, key)?.Join(mine, theirs) ?? theirs,
        };
    }

    static DateTime Gift(Dictionary<string, string> values) => ToldValues.Date(values.GetValueOrDefault("lgdt", "")) ?? default;

    /// <summary>Who spends the same money on two computers keeps both purchases, and owes nothing.</summary>
    static string Text(long number) => Math.Clamp(number, 0, ToldAttribute.Plenty).ToString(CultureInfo.InvariantCulture);
    static long Number(string? text) => int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int n) ? n : 0;

    /// <summary>All experience since the first level.</summary>
    static long Gained(IReadOnlyDictionary<string, string> values)
    {
        long sum = Number(values.GetValueOrDefault("xp"));
        for (int level = 1; level < Math.Min(Number(values.GetValueOrDefault("lvl")), LevelDataHolder.Last); level++)
            sum += LevelDataHolder.Instance.GetRequiredXP(level);
        return sum;
    }

    static (string Level, string Experience) Level(long gained)
    {
        int level = 1;
        for (; level < LevelDataHolder.Last && LevelDataHolder.Instance.GetRequiredXP(level) is > 0 and var needed
            && gained > needed; level++) gained -= needed;
        return (Text(level), Text(gained));
    }
}
