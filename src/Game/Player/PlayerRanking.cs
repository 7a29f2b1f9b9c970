namespace Game.Player;

/// <summary>The one order of players on scoreboards.</summary>
public static class PlayerRanking
{
    /// <summary>More kills first; then fewer deaths while one has none, else the better share of kills.</summary>
    public static int Compare(PlayerManager a, PlayerManager b)
    {
        var (x, y) = (a.PlayerMissionProgress, b.PlayerMissionProgress);
        if (x.NoOfKills != y.NoOfKills) return y.NoOfKills.CompareTo(x.NoOfKills);
        if (x.NoOfDeaths == 0 || y.NoOfDeaths == 0) return x.NoOfDeaths.CompareTo(y.NoOfDeaths);
        return ((float)y.NoOfKills / y.NoOfDeaths).CompareTo((float)x.NoOfKills / x.NoOfDeaths);
    }
}
