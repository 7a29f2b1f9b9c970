namespace Game.Modes;

/// <summary>What a player has done in the current round.</summary>
public readonly record struct PlayerScore(int Kills, int Deaths, int HeadShots)
{
    /// <summary>
    /// The order of the scoreboard: more kills first; then fewer deaths if one of the two has none, else more kills for each death.
    /// </summary>
    public static int Compare(in PlayerScore a, in PlayerScore b) =>
        a.Kills != b.Kills ? b.Kills.CompareTo(a.Kills)
        : a.Deaths == 0 || b.Deaths == 0 ? a.Deaths.CompareTo(b.Deaths)
        : ((float)b.Kills / b.Deaths).CompareTo((float)a.Kills / a.Deaths);
}
