using Game.Core;
using Game.Core.Saved;
using Game.Services;

namespace Game.Economy;

/// <summary>
/// What may be taken twice. Whatever a round, a mission or a level has brought leaves the same here in that very step, so nothing that
/// closes a window, or the game, costs the player his second half.
/// </summary>
public static class Claims
{
    const int Most = 50;

    static List<TwoXClaim> All => DataManager.Instance!.Gamedata.Pending2XClaims;

    /// <summary>The oldest first.</summary>
    public static IReadOnlyList<TwoXClaim> Pending => All;

    /// <summary>Pays the first half, and keeps the second. The number is that of the round, the mission or the level.</summary>
    public static TwoXClaim Pay(TwoXClaimType type, int number, Reward reward)
    {
        var claim = new TwoXClaim(type, number, reward.Cash, reward.Gold, reward.Diamond, reward.Xp);
        if (reward != default) All.Add(claim);
        if (All.Count > Most) JoinOldest();
        Credit(reward);
        return claim;
    }

    /// <summary>Nobody loses anything, and the record of somebody who never takes one does not grow for ever.</summary>
    static void JoinOldest()
    {
        var (sum, next) = (All[0].Reward + All[1].Reward, All[1]);
        All[1] = new(next.ClaimType, next.CompletedClaimNumber, sum.Cash, sum.Gold, sum.Diamond, sum.Xp);
        All.RemoveAt(0);
    }

    /// <summary>Pays the second half; false when it was taken before.</summary>
    public static bool Take(TwoXClaim claim)
    {
        if (!All.Remove(claim)) return false;
        Credit(claim.Reward);
        Analytics.LogEvent(claim.ClaimType == TwoXClaimType.RoundComplete ? "Dbonus_RC" : "Dbonus_LU");
        return true;
    }

    public static void TakeAll() { while (All.Count > 0) Take(All[^1]); }

    static void Credit(Reward reward)
    {
        reward.PayMoney();
        Career.Gain(reward.Xp);
        DataManager.Instance!.SaveGameData(compulsory: true);
    }
}
