using Game.Core.Tables;

namespace Balance;

/// <summary>Comparable figures of a weapon at one upgrade level.</summary>
sealed record WeaponRating(WeaponData Weapon, WeaponParameters At)
{
    /// <summary>Factor by which sustained fire increases spread.</summary>
    const float Firing = 1.25f;

    static readonly float[] distances = [10, 30, 60];

    public float DamagePerSecond => At.Damage / 10 * Weapon.Pellets / At.FireSeconds;

    /// <summary>Seconds to kill a player in the open at 10, 30 and 60 units.</summary>
    public float[] FromTheHip { get; } = [.. distances.Select(d => Seconds(Weapon, At, At.SpreadNormal * Firing, d))];
    public float[] ThroughTheSight { get; } = [.. distances.Select(d => Seconds(Weapon, At, At.SpreadAim * Firing, d))];

    static float Seconds(WeaponData weapon, WeaponParameters at, float spread, float distance) =>
        KillTimes.Seconds(KillTimes.Shots(at.Damage, weapon.Pellets, KillTimes.HitShare(spread, distance)), at, weapon.ShellByShell);

    /// <summary>Kills per clip and per full ammo supply if half of the bullets hit.</summary>
    public float KillsPerClip => .5f * At.Clipsize / KillTimes.Shots(At.Damage, Weapon.Pellets);
    public float KillsPerLife => .5f * At.DefaultAmmo / KillTimes.Shots(At.Damage, Weapon.Pellets);
    public float ReloadSeconds => At.ReloadSeconds * (Weapon.ShellByShell ? At.Clipsize : 1);

    /// <summary>Whether this is a normal gun, which the comparison covers.</summary>
    public static bool Compares(WeaponData weapon) =>
        weapon.WeaponCategory is not (WeaponCategory.None or WeaponCategory.Explosive or WeaponCategory.Found)
            && weapon.Kind != WeaponKind.Bat;

    /// <summary>Whether this gun is at least as good in every figure, which makes the other pointless.</summary>
    public bool Beats(WeaponRating other)
    {
        const float same = 1.02f;
        for (int i = 0; i < distances.Length; i++)
            if (FromTheHip[i] > other.FromTheHip[i] * same || ThroughTheSight[i] > other.ThroughTheSight[i] * same) return false;
        return KillsPerClip * same >= other.KillsPerClip && KillsPerLife * same >= other.KillsPerLife
            && ReloadSeconds <= other.ReloadSeconds * same;
    }

    /// <summary>Pairs in which the first gun is cheaper and nowhere worse. There should be none.</summary>
    public static IEnumerable<(WeaponRating Cheap, WeaponRating Dear)> Mistakes(IEnumerable<WeaponData> weapons)
    {
        WeaponRating[] all = [.. weapons.Where(Compares).Select(static w => new WeaponRating(w, w.DefaultParameters))];
        return from cheap in all from dear in all
               where cheap != dear && IsPrimary(cheap) == IsPrimary(dear) && cheap.Weapon.UnlockPrice <= dear.Weapon.UnlockPrice
               && cheap.Beats(dear)
               select (cheap, dear);
    }

    static bool IsPrimary(WeaponRating r) => r.Weapon.WeaponCategory is WeaponCategory.Primary or WeaponCategory.PremiumPrimary;
}
