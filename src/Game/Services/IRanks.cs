using Game.Core.Tables;

namespace Game.Services;

public enum RankKind { World, Friends, Countries }

public sealed record RankRow(int Rank, string Name, int CountryId, int Score, bool IsMine, Outfit? Outfit = null);

/// <summary>Top entries of a ranking, and the player's own rank. 0 means unranked.</summary>
public sealed record RankList(IReadOnlyList<RankRow> Rows, int Own);

public interface IRanks
{
    /// <summary>Loads a ranking. Null if the server is unavailable.</summary>
    Task<RankList?> Read(RankKind kind);

    /// <summary>Adds a team win for the player's country. It is reported later if the server is unavailable.</summary>
    void AddTeamWin();
}
