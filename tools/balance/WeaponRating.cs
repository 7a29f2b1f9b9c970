using Game.Core.Tables;

namespace Balance;

/// <summary>Comparable figures of a weapon at one upgrade level.</summary>
sealed record WeaponRating(WeaponData Weapon, WeaponParameters At)
{
    /// <summary>Factor by which sustained fire increases spread.</summary>
    const float SustainedFire = 1.25f;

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

    /// <summary>True for normal guns, false for melee weapons, explosives and weapons found in arenas.</summary>
    public static bool IsCompared(WeaponData weapon) =>
        weapon.WeaponCategory is not (WeaponCategory.None or WeaponCategory.Explosive or WeaponCategory.Found)
            && weapon.Kind != WeaponKind.Bat;

    /// <summary>True if this gun is at least as good in every figure.</summary>
    public bool Beats(WeaponRating other)
    {
        const float tolerance = 1.02f;
        for (int i = 0; i < distances.Length; i++)
            if (FromTheHip[i] > other.FromTheHip[i] * tolerance || ThroughTheSight[i] > other.ThroughTheSight[i] * tolerance) return false;
        return KillsPerClip * tolerance >= other.KillsPerClip && KillsPerLife * tolerance >= other.KillsPerLife
            && ReloadSeconds <= other.ReloadSeconds * tolerance;
    }

    /// <summary>Pairs in which the first gun costs no more and is at least as good in every figure. There should be none.</summary>
    public static IEnumerable<(WeaponRating Cheap, WeaponRating Expensive)> FindUnbalanced(IEnumerable<WeaponData> weapons)
    {
        WeaponRating[] all = [.. weapons.Where(IsCompared).Select(static w => new WeaponRating(w, w.DefaultParameters))];
        return from cheap in all from expensive in all
               where cheap != expensive && IsPrimary(cheap) == IsPrimary(expensive)
                   && cheap.Weapon.UnlockPrice <= expensive.Weapon.UnlockPrice && cheap.Beats(expensive)
               select (cheap, expensive);
    }

    static bool IsPrimary(WeaponRating r) => r.Weapon.WeaponCategory is WeaponCategory.Primary or WeaponCategory.PremiumPrimary;
}
