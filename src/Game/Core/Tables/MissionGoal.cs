using Game.Core.Saved;

namespace Game.Core.Tables;

/// <summary>
/// What a mission task asks for. The number is saved with the player's progress, so add new goals at the end, and never remove one.
/// </summary>
public enum MissionGoal
{
    KillWithGun, KillInRounds, KillInRow, KillInRowWithGun, KillWithAxe, KillWithKnife, UseMedkit, UseKnife, UseRemoteC4, UseGrenade,
    UsePulsePistol, RentCrate, ClaimFreeCrate, Victory, Headshots, GainExp, TotalKill, GunRent, GunUnlock, GunUpgrade, UseSmokeBomb,
    UseFlashBomb, UseSoundwaveBomb,
}

/// <summary>An action of the player that tasks count.</summary>
public enum Deed { Kill, Headshot, Use, Victory, Experience, FreeCrate, GunCrate }

/// <summary>
/// How a <see cref="MissionGoal"/> is counted. The goal's name in camel case is the term of its description: "killWithAxe".
/// </summary>
/// <param name="Counts">Deed that counts, or null if the goal depends on the player's guns.</param>
/// <param name="Weapon">Weapon that it requires: an id, <see cref="Any"/> or <see cref="FromTask"/>.</param>
public sealed record GoalRule(Deed? Counts, int Weapon = GoalRule.Any)
{
    /// <summary>No required weapon, or the one that the row of the mission table names.</summary>
    public const int Any = -1, FromTask = -2;

    static readonly GoalRule[] all = [.. Enum.GetValues<MissionGoal>().Select(Make)];

    /// <summary>True if the count starts over after a death.</summary>
    public bool IsStreak { get; private init; }

    /// <summary>True if the count starts over after some rounds.</summary>
    public bool HasRoundLimit { get; private init; }

    /// <summary>For goals without a deed: true once the player's guns fulfil it.</summary>
    public Func<GameData, MissionTask, bool> IsFulfilled { get; private init; } = static (_, _) => false;

    /// <summary>Caption of the button that leads to the gun. Only for goals without a deed.</summary>
    public string GunAction { get; private init; } = "";

    public static GoalRule Of(MissionGoal goal) => all[(int)goal];

    static GoalRule Make(MissionGoal goal) => goal switch
    {
        MissionGoal.TotalKill => new(Deed.Kill),
        MissionGoal.KillWithGun => new(Deed.Kill, FromTask),
        MissionGoal.KillWithAxe => new(Deed.Kill, WeaponIds.Axe),
        MissionGoal.KillWithKnife => new(Deed.Kill, WeaponIds.Knife),
        MissionGoal.KillInRow => new(Deed.Kill) { IsStreak = true },
        MissionGoal.KillInRowWithGun => new(Deed.Kill, FromTask) { IsStreak = true },
        MissionGoal.KillInRounds => new(Deed.Kill) { HasRoundLimit = true },
        MissionGoal.Headshots => new(Deed.Headshot),
        MissionGoal.UseMedkit => new(Deed.Use, WeaponIds.Medkit),
        MissionGoal.UseKnife => new(Deed.Use, WeaponIds.Knife),
        MissionGoal.UseGrenade => new(Deed.Use, WeaponIds.Grenade),
        MissionGoal.UseSmokeBomb => new(Deed.Use, WeaponIds.SmokeGrenade),
        MissionGoal.UseFlashBomb => new(Deed.Use, WeaponIds.Flashbang),
        MissionGoal.UseSoundwaveBomb => new(Deed.Use, WeaponIds.SonicGrenade),
        MissionGoal.UseRemoteC4 => new(Deed.Use, WeaponIds.RemoteBomb),
        MissionGoal.UsePulsePistol => new(Deed.Use, WeaponIds.GasLauncher),
        MissionGoal.Victory => new(Deed.Victory),
        MissionGoal.GainExp => new(Deed.Experience),
        MissionGoal.ClaimFreeCrate => new(Deed.FreeCrate),
        MissionGoal.RentCrate => new(Deed.GunCrate),
        MissionGoal.GunRent => new(null, FromTask)
            { GunAction = "Rent Now!", IsFulfilled = static (record, task) => record.OwnedGuns.Contains(task.RequiredGunId) },
        MissionGoal.GunUnlock => new(null, FromTask)
        {
            GunAction = "Unlock Now!",
            IsFulfilled = static (record, task) =>
                record.OwnedGuns.Contains(task.RequiredGunId) && !record.RentedGuns.Contains(task.RequiredGunId),
        },
        MissionGoal.GunUpgrade => new(null, FromTask)
            { GunAction = "Upgrade Now!", IsFulfilled = static (record, task) => record.GetUpgradeLevel(task.RequiredGunId) >= task.Value },
    };
}
