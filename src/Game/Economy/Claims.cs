using Game.Core;
using Game.Core.Saved;
using Game.Services;

namespace Game.Economy;

/// <summary>
/// Rewards that can be collected a second time. The second half is stored when the first is paid, so
/// closing a window or the game can't lose it.
/// </summary>
public static class Claims
{
    const int MaxClaims = 50;

    static List<TwoXClaim> All => DataManager.Instance!.GameData.Pending2XClaims;

    /// <summary>Uncollected second halves, oldest first.</summary>
    public static IReadOnlyList<TwoXClaim> Pending => All;

    /// <summary>Pays the first half and stores the second. The number is that of the round, mission or level.</summary>
    public static TwoXClaim Pay(TwoXClaimType type, int number, Reward reward)
    {
        Credit(reward);
        return Store(type, number, reward);
    }

    /// <summary>Stores the second half of a reward whose first half is already paid.</summary>
    public static TwoXClaim Store(TwoXClaimType type, int number, Reward reward)
    {
        var claim = Add(type, number, reward);
        DataManager.Instance!.SaveGameData();
        return claim;
    }

    /// <summary>Stores a second half without saving. During a merge of players, a save would count the other's money as spent.</summary>
    internal static TwoXClaim Add(TwoXClaimType type, int number, Reward reward)
    {
        var claim = new TwoXClaim(type, number, reward.Cash, reward.Gold, reward.Diamond, reward.Xp);
        if (reward != default) All.Add(claim);
        if (All.Count > MaxClaims) MergeOldest();
        return claim;
    }

    /// <summary>Merges the oldest claims into one, so that the saved game doesn't grow without limit and no reward is lost.</summary>
    static void MergeOldest()
    {
        var kind = All.GroupBy(static claim => claim.ClaimType).MaxBy(static group => group.Count())!.Key;
        int oldest = All.FindIndex(claim => claim.ClaimType == kind), next = All.FindIndex(oldest + 1, claim => claim.ClaimType == kind);
        var sum = All[oldest].Reward + All[next].Reward;
        All[next] = new(kind, All[next].CompletedClaimNumber, sum.Cash, sum.Gold, sum.Diamond, sum.Xp);
        All.RemoveAt(oldest);
    }

    public static Reward Sum(IEnumerable<TwoXClaim> claims) => claims.Aggregate(new Reward(), static (sum, claim) => sum + claim.Reward);

    /// <summary>Pays the second half. Returns false if it was already collected.</summary>
    public static bool Collect(TwoXClaim claim)
    {
        if (!All.Remove(claim)) return false;
        Credit(claim.Reward);
        Analytics.LogEvent(claim.ClaimType == TwoXClaimType.RoundComplete ? "Dbonus_RC" : "Dbonus_LU");
        return true;
    }

    static void Credit(Reward reward)
    {
        Levels.AddExperience(reward.Xp);                          // first: shops refresh when money changes, and depend on the level
        reward.AddMoney();
        DataManager.Instance!.SaveGameData();
    }
}
