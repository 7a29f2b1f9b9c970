namespace Game.Core.Saved;

/// <summary>Source of a reward that can be doubled.</summary>
public enum TwoXClaimType { MissionComplete, LevelUpgrade, RoundComplete }

/// <summary>A reward for a mission, level or round that the player can still double.</summary>
public readonly record struct TwoXClaim(TwoXClaimType ClaimType, int CompletedClaimNumber, int Cash, int Gold, int Diamond, int Exp)
{
    public Reward Reward => new(Exp, Cash, Gold, Diamond);
}
