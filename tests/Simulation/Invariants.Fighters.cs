using System.Numerics;

namespace Simulation;

static partial class Invariants
{
    /// <summary>Invariants of each fighter on each device.</summary>
    public static readonly Invariant<FighterView>[] OfFighters =
    [
        // ---- fighting ----
        new("No working weapon", SpawnShield, static f =>
            f is { IsOwned: true, IsAlive: true, HasWorkingWeapon: false, On.Phase: MatchPhase.Playing }),
        new("Can't be hurt", SpawnShield, static f =>
            f is { IsOwned: true, IsAlive: true, CanTakeDamage: false, On.Phase: MatchPhase.Playing }),
        new("Hits aren't shown", SpawnShield, static f => f is { IsOwned: false, CanTakeDamage: false, On.Phase: MatchPhase.Playing }
            && f.Owner is { IsAlive: true, On.Phase: MatchPhase.Playing }),
        new("A bot sees an opponent and doesn't fire", 12, static f =>
            f is { IsBot: true, IsAlive: true, SeesOpponent: true, Rounds: > 0, IsClimbing: false, HasFired: false }
            && f is { HasWorkingWeapon: true, On.Phase: MatchPhase.Playing }),
        new("A bot doesn't respawn", Respawn, static f =>
            f is { IsBot: true, IsOwned: true, IsStillDead: true, On: { Respawns: true, IsInRound: true } }),
        new("A dead player holds up a shield", .5, static f => f is { IsAlive: false, HoldsShield: true }),
        new("Something is drawn where nobody is", .5, static f => f is { IsSpectator: true, IsAlive: false, IsDrawn: true }),
        new("Ammunition below zero", 0, static f => f.Rounds < 0),

        // ---- the same everywhere ----
        new("A player who left is still there", 8, static f => f is { On.IsInRoomMatch: true, Owner: null }),
        new("Dead on one device, alive on another", 4, static f =>
            f is { IsOwned: false, On.IsInRound: true, Owner: { On.IsInRound: true } owner } && f.IsAlive != owner.IsAlive),
        new("Shown in the wrong position", 4, static f => f is { IsOwned: false, IsAlive: true, Owner: { IsAlive: true } owner }
            && Vector3.Distance(f.Position, owner.Position) > 14),

        // ---- movement ----
        new("A fighter teleports", 0, static f => f is { IsAlive: true, Before: { IsAlive: true } before } && before.Life == f.Life
            && f.On.EarlierInRound is not null && f.On.Time - f.Since > 2 && f.On.Time - f.On.RoundSince > 2
            && f.On.AllDevices.Time - f.On.AllDevices.CalmSince > 1.5 && Vector3.Distance(f.Position, before.Position) > 16),
        new("A fighter jumps on another device", 0, static f => f is { IsOwned: false, Owner: { } owner } && f.Life == owner.Life
            && HasPerfectConnection(f.On) && HasPerfectConnection(owner.On) && f.TopSpeed > 1.5f * owner.TopSpeed + 1),
        new("Outside the arena", 2, static f => f is { IsAlive: true, On.IsInRound: true } && (f.Position.Y < -20
            || MathF.Abs(f.Position.X) > f.On.HalfSize.X + 20 || MathF.Abs(f.Position.Z) > f.On.HalfSize.Y + 20)),

        // ---- scores ----
        new("Kills or deaths decrease within a round", 0, static f => f is { On.EarlierInRound: not null, Before: { } before }
            && f.On.Time - f.On.MatchSince > 5 && (f.Kills < before.Kills || f.Deaths < before.Deaths)),
        new("A kill isn't counted, or counts without a death", 8, static f => f is { IsOwned: true, IsBot: false, On.IsInRoomMatch: true }
            && f.On.AllDevices.DeathsBy(f) is { } deaths && deaths != f.Kills),
    ];

    /// <summary>After lost packets, other devices have to guess where a fighter is, and correct it.</summary>
    static bool HasPerfectConnection(DeviceView on) => on.Device.Link is { Quality.Loss: 0 };
}
