namespace Game.Core.Tables;

/// <summary>How long a weapon takes to kill: the measure of its balance.</summary>
public static class KillTimes
{
    /// <summary>What must be shot away of a person: armour takes a hit whole and lets this share of it through to his health.</summary>
    const float Health = 200, Armour = 100, Through = .4f;

    /// <summary>A body as bullets find it that were meant for its chest; measured with thousands of them.</summary>
    const float HalfWidth = .43f, HalfHeight = 1.1f;

    /// <summary>The share of bullets that strike a body at this distance when they stray by at most so much of their way.</summary>
    public static float HitShare(float spread, float distance)
    {
        float stray = spread * distance;
        return stray <= 0 ? 1 : Math.Min(1, HalfWidth / stray) * Math.Min(1, HalfHeight / stray);
    }

    /// <summary>Shots for one person with full health and armour, when this share of the bullets strikes his body.</summary>
    public static int Shots(float damage, int pellets, float hitShare = 1)
    {
        // Single bullets hit or miss; of many pellets some always hit.
        float hit = damage / 10 * pellets * (pellets > 1 ? hitShare : 1), health = Health, armour = Armour;
        if (hit < 1) return int.MaxValue;
        int shots = 0;
        for (; health > 0; shots++)
        {
            health -= armour > .5f ? hit * Through : hit;
            armour -= hit;
        }
        return pellets > 1 ? shots : (int)MathF.Ceiling(shots / hitShare);
    }

    /// <summary>Seconds from the first to the last of so many shots, with the reloads between them.</summary>
    public static float Seconds(int shots, WeaponUpgradeParameters p, bool shellByShell)
    {
        if (shots == int.MaxValue) return float.PositiveInfinity;
        int reloads = (shots - 1) / p.Clipsize;
        return (shots - 1) * p.FireSeconds + reloads * p.ReloadSeconds * (shellByShell ? p.Clipsize : 1);
    }
}
