namespace Game.Core.Tables;

/// <summary>Calculates the time to kill of weapons, the basis of their balance.</summary>
public static class KillTimes
{
    /// <summary>Health and armour of a player. Bots have no armour.</summary>
    const float Health = 200, Armour = 100;

    /// <summary>Hitbox size for shots aimed at the chest, measured with thousands of shots.</summary>
    const float HalfWidth = .43f, HalfHeight = 1.1f;

    /// <summary>Fraction of bullets that hit a player at a distance, for a given spread.</summary>
    public static float HitShare(float spread, float distance)
    {
        float deviation = spread * distance;
        return deviation <= 0 ? 1 : Math.Min(1, HalfWidth / deviation) * Math.Min(1, HalfHeight / deviation);
    }

    /// <summary>
    /// Seconds to kill a player if all shots hit, as an average over opponents with anything from full to almost no health. So more damage
    /// always counts, not only where it saves a shot at full health.
    /// </summary>
    public static float Average(WeaponParameters p, int pellets)
    {
        const float toughness = Health + Armour * (1 - GameBalance.ArmourDamageFactor);
        float hits = toughness / (p.Damage / 10 * pellets);        // for full health
        int whole = (int)hits;
        return whole * (1 - (whole + 1) / (2 * hits)) / p.FireRate; // the first shot takes no time
    }

    /// <summary>Shots needed to kill a player with full health and armour, or a bot.</summary>
    public static int Shots(float damage, int pellets, float hitChance = 1, bool isBot = false)
    {
        // Single bullets hit or miss. Of several pellets, some always hit.
        float hit = damage / 10 * pellets * (pellets > 1 ? hitChance : 1);
        var (health, armour) = isBot ? (Health * GameBalance.BotHealthFactor, 0) : (Health, Armour);
        if (hit < 1) return int.MaxValue;
        int shots = 0;
        for (; health > 0; shots++)
        {
            health -= armour > .5f ? hit * GameBalance.ArmourDamageFactor : hit;
            armour -= hit;
        }
        return pellets > 1 ? shots : (int)MathF.Ceiling(shots / hitChance);
    }
}
