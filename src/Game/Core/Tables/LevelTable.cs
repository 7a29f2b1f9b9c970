namespace Game.Core.Tables;

/// <summary>Required experience, reward and badge of a level.</summary>
public readonly record struct LevelData(int LevelNo, int RequiredXp, Reward LevelReward, string LevelSprite);

/// <summary>Player levels, from 1 to <see cref="Last"/>.</summary>
public sealed class LevelTable
{
    public const int Last = 50;
    static readonly Lazy<LevelTable> table = new(static () => TableFile.Load("levels", Read));
    static readonly LevelData none = new(0, 0, default, "");

    public static LevelTable Instance => table.Value;

    LevelData[] levels = [];

    internal sealed record LevelRow(int Level, int Xp, int Cash, int Gold, int Diamonds = 0);

    public static LevelTable Read(TableText text)
    {
        var rows = text.Parse<LevelRow[]>();
        for (int i = 0; i < Math.Max(rows.Length, Last); i++)
        {
            text.Require(i < Last, $"goes past level {Last}");
            text.Require(i < rows.Length && rows[i].Level == i + 1, $"has no level {i + 1} in its place");
            text.Require(rows[i].Xp > 0, $"gives level {i + 1} no experience");
        }
        return new() { levels = [.. rows.Select(static r =>
            new LevelData(r.Level, r.Xp, new(0, r.Cash, r.Gold, r.Diamonds), $"Level/{r.Level}"))] };
    }

    public int Count => levels.Length;

    LevelData Of(int level) => level >= 1 && level <= levels.Length ? levels[level - 1] : none;

    /// <summary>Experience needed to complete a level, or 0 if it doesn't exist.</summary>
    public int GetRequiredXP(int level) => Of(level).RequiredXp;
    public Reward GetLevelRewards(int level) => Of(level).LevelReward;
    public string GetLevelSprite(int level) => Of(level).LevelSprite;
}
