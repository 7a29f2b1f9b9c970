namespace Game.Core.Saved;

public enum TwoXClaimType { MissionComplete, LevelUpgrade, RoundComplete }

/// <summary>A reward that the player may still take a second time: for which mission, level or round, and how much.</summary>
public readonly record struct TwoXClaim(TwoXClaimType ClaimType, int CompletedClaimNumber, int Cash, int Gold, int Diamond, int Exp)
{
    public Reward Reward => new(Exp, Cash, Gold, Diamond);
}
