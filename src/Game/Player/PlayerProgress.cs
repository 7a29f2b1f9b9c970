namespace Game.Player;

/// <summary>What a player has done, in a round or since his last death.</summary>
public sealed class PlayerMissionProgressData
{
    public int NoOfDeaths { get; set; }
    public int NoOfKills { get; set; }
    public int NoOfWins { get; set; }
    public int NoOfHeadShots { get; set; }

    public void ResetData() => NoOfDeaths = NoOfKills = NoOfWins = NoOfHeadShots = 0;
}
