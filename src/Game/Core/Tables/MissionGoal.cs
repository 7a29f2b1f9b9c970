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
/// <param name="Icon">Icon of the task in lists.</param>
/// <param name="Counts">Deed that counts, or null if the goal depends on the player's guns.</param>
/// <param name="Weapon">Weapon that it requires: an id, <see cref="Any"/> or <see cref="FromTask"/>.</param>
public sealed record GoalRule(string Icon, Deed? Counts, int Weapon = GoalRule.Any)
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
        MissionGoal.TotalKill => new("skull", Deed.Kill),
        MissionGoal.KillWithGun => new("ammo", Deed.Kill, FromTask),
        MissionGoal.KillWithAxe => new("skull", Deed.Kill, WeaponIds.Axe),
        MissionGoal.KillWithKnife => new("knife", Deed.Kill, WeaponIds.Knife),
        MissionGoal.KillInRow => new("skull", Deed.Kill) { IsStreak = true },
        MissionGoal.KillInRowWithGun => new("ammo", Deed.Kill, FromTask) { IsStreak = true },
        MissionGoal.KillInRounds => new("clock", Deed.Kill) { HasRoundLimit = true },
        MissionGoal.Headshots => new("headshot", Deed.Headshot),
        MissionGoal.UseMedkit => new("medkit", Deed.Use, WeaponIds.Medkit),
        MissionGoal.UseKnife => new("knife", Deed.Use, WeaponIds.Knife),
        MissionGoal.UseGrenade => new("grenade", Deed.Use, WeaponIds.Grenade),
        MissionGoal.UseSmokeBomb => new("smoke", Deed.Use, WeaponIds.SmokeGrenade),
        MissionGoal.UseFlashBomb => new("flash", Deed.Use, WeaponIds.Flashbang),
        MissionGoal.UseSoundwaveBomb => new("soundwave", Deed.Use, WeaponIds.SonicGrenade),
        MissionGoal.UseRemoteC4 => new("grenade", Deed.Use, WeaponIds.RemoteBomb),
        MissionGoal.UsePulsePistol => new("smoke", Deed.Use, WeaponIds.GasLauncher),
        MissionGoal.Victory => new("trophy", Deed.Victory),
        MissionGoal.GainExp => new("xp", Deed.Experience),
        MissionGoal.ClaimFreeCrate => new("gift", Deed.FreeCrate),
        MissionGoal.RentCrate => new("gift", Deed.GunCrate),
        MissionGoal.GunRent => new("clock", null, FromTask)
            { GunAction = "Rent Now!", IsFulfilled = static (record, task) => record.OwnedGuns.Contains(task.RequiredGunId) },
        MissionGoal.GunUnlock => new("lock", null, FromTask)
        {
            GunAction = "Unlock Now!",
            IsFulfilled = static (record, task) =>
                record.OwnedGuns.Contains(task.RequiredGunId) && !record.RentedGuns.Contains(task.RequiredGunId),
        },
        MissionGoal.GunUpgrade => new("upgrade", null, FromTask)
            { GunAction = "Upgrade Now!", IsFulfilled = static (record, task) => record.GetUpgradeLevel(task.RequiredGunId) >= task.Value },
    };
}
