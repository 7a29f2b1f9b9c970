namespace Game.Modes;

/// <summary>Score of a player in one round.</summary>
public readonly record struct PlayerScore(int Kills, int Deaths, int HeadShots)
{
    /// <summary>
    /// Order of the scoreboard. More kills rank first. With equal kills, fewer deaths rank first.
    /// </summary>
    public static int Compare(in PlayerScore a, in PlayerScore b) =>
        a.Kills != b.Kills ? b.Kills.CompareTo(a.Kills)
        : a.Deaths == 0 || b.Deaths == 0 ? a.Deaths.CompareTo(b.Deaths)
        : ((float)b.Kills / b.Deaths).CompareTo((float)a.Kills / a.Deaths);
}
