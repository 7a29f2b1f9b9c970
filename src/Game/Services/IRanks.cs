namespace Game.Services;

public enum RankKind { World, Friends, Countries }

public sealed record RankRow(int Rank, string Name, int CountryId, int Score, bool IsMine);

/// <summary>The best of them, and where the player stands, who may be far below; 0 is no rank yet.</summary>
public sealed record RankList(IReadOnlyList<RankRow> Rows, int Own);

public interface IRanks
{
    /// <summary>Null when there is nobody to ask.</summary>
    Task<RankList?> Read(RankKind kind);

    /// <summary>The player's team has won a round: it counts for the player's country, also when it is reported later.</summary>
    void AddTeamWin();
}
