namespace Game.Economy;

/// <summary>Calculates what a round pays.</summary>
public static class RoundPay
{
    const float Booster = 1.5f, DailyBooster = 2;

    /// <summary>How much more XP a round brings with the boosters that are active now.</summary>
    public static int BoosterPercent =>
        (int)MathF.Round((Booster * (Boosts.DoubleExperienceLeft > TimeSpan.Zero ? DailyBooster : 1) - 1) * 100);
}
