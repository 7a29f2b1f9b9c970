using Game.Core.Tables;

namespace Balance;

/// <summary>Comparable figures of a weapon at one upgrade level.</summary>
sealed record WeaponRating(WeaponData Weapon, WeaponParameters At)
{
    /// <summary>Factor by which sustained fire increases spread.</summary>
    const float SustainedFire = 1.25f;
    const int Opponents = 7;

    /// <summary>Differences below this factor don't count.</summary>
    const float Tolerance = 1.02f;

    static readonly float[] distances = [10, 30, 60];

    public float DamagePerSecond => At.Damage / 10 * Weapon.Pellets / At.FireSeconds;

    /// <summary>Seconds to kill a player in the open at 10, 30 and 60 units.</summary>
    public float[] FromTheHip { get; } = [.. distances.Select(d => Seconds(Weapon, At, At.HipSpread * SustainedFire, d))];
    public float[] ThroughTheSight { get; } = [.. distances.Select(d => Seconds(Weapon, At, At.AimSpread * SustainedFire, d))];

    static float Seconds(WeaponData weapon, WeaponParameters at, float spread, float distance) =>
        at.SecondsToFire(KillTimes.Shots(at.Damage, weapon.Pellets, KillTimes.HitShare(spread, distance)));

    /// <summary>Kills per clip and per full ammo supply if half of the bullets hit.</summary>
    public float KillsPerClip => .5f * At.ClipSize / KillTimes.Shots(At.Damage, Weapon.Pellets);
    public float KillsPerLife => .5f * At.Ammo / KillTimes.Shots(At.Damage, Weapon.Pellets);
    public float ReloadSeconds => At.SecondsToReload(At.ClipSize);

    /// <summary>
    /// What an upgrade saves when the player fights the seven opponents of a match, bots or people, at 30 units and hits with half of the
    /// shots. Null if players wouldn't notice it.
    /// </summary>
    public string? SavedSince(WeaponRating before)
    {
        foreach (bool isBot in (ReadOnlySpan<bool>)[true, false])
            if (Hits(isBot) < before.Hits(isBot)) return "hit";
        foreach (bool isBot in (ReadOnlySpan<bool>)[true, false])
        {
            int shots = 2 * Opponents * Hits(isBot);
            if ((shots - 1) / At.ClipSize < (shots - 1) / before.At.ClipSize) return "reload";
            if (At.SecondsToFire(shots) <= before.At.SecondsToFire(shots) - 1) return "second";
        }
        return null;
    }

    int Hits(bool isBot) =>
        KillTimes.Shots(At.Damage, Weapon.Pellets, KillTimes.HitShare(At.AimSpread * SustainedFire, distances[1]), isBot);

    /// <summary>What each upgrade of a weapon saves.</summary>
    public static IEnumerable<string?> Savings(WeaponData weapon) => Enumerable.Range(0, weapon.Upgrades.Length)
        .Select(level => new WeaponRating(weapon, weapon.At(level)).SavedSince(new(weapon, weapon.At(level - 1))));

    /// <summary>True for normal guns, false for melee weapons, explosives and weapons found in arenas.</summary>
    public static bool IsCompared(WeaponData weapon) =>
        weapon.WeaponCategory is not (WeaponCategory.None or WeaponCategory.Explosive or WeaponCategory.Found)
            && weapon.Kind != WeaponKind.Bat;

    /// <summary>True if this gun kills at least as fast at every distance.</summary>
    public bool KillsAsFastAs(WeaponRating other)
    {
        for (int i = 0; i < distances.Length; i++)
            if (FromTheHip[i] > other.FromTheHip[i] * Tolerance || ThroughTheSight[i] > other.ThroughTheSight[i] * Tolerance) return false;
        return true;
    }

    /// <summary>True if this gun is at least as good in every figure.</summary>
    public bool Beats(WeaponRating other) => KillsAsFastAs(other) && KillsPerClip * Tolerance >= other.KillsPerClip
        && KillsPerLife * Tolerance >= other.KillsPerLife && ReloadSeconds <= other.ReloadSeconds * Tolerance;

    /// <summary>Pairs in which the first gun costs no more and is at least as good in every figure. There should be none.</summary>
    public static IEnumerable<(WeaponRating Cheap, WeaponRating Expensive)> FindUnbalanced(IEnumerable<WeaponData> weapons)
    {
        WeaponRating[] all = [.. weapons.Where(IsCompared).Select(static w => new WeaponRating(w, w.DefaultParameters))];
        return from cheap in all from expensive in all
               where cheap != expensive && IsPrimary(cheap) == IsPrimary(expensive)
                   && cheap.Weapon.UnlockPrice <= expensive.Weapon.UnlockPrice && cheap.Beats(expensive)
               select (cheap, expensive);
    }

    /// <summary>Free premium guns that kill as fast as a gun of the same kind that players have to buy. There should be none.</summary>
    public static IEnumerable<(WeaponData Free, WeaponData ForSale)> FindTooGoodForFree(IReadOnlyList<WeaponData> weapons) =>
        from free in weapons
        where free.WeaponCategory is WeaponCategory.PremiumPrimary or WeaponCategory.PremiumSecondary
        from bought in weapons
        where bought.UnlockPrice > 0 && bought.Kind == free.Kind
            && new WeaponRating(free, free.DefaultParameters).KillsAsFastAs(new(bought, bought.DefaultParameters))
        select (free, bought);

    static bool IsPrimary(WeaponRating r) => r.Weapon.WeaponCategory is WeaponCategory.Primary or WeaponCategory.PremiumPrimary;
}
