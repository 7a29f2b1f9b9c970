using System.Numerics;

namespace Simulation;

/// <summary>Something that a match guarantees.</summary>
/// <param name="Fault">What a player would notice, without names or numbers: all occurrences count as one kind.</param>
/// <param name="Grace">Seconds for which it may be broken.</param>
sealed record Invariant<T>(string Fault, double Grace, Func<T, bool> IsBroken);

/// <summary>What a match guarantees to its players, whatever the mode and whatever happens to the others.</summary>
static class Invariants
{
    public static readonly Invariant<DeviceView>[] OfDevices =
    [
        new("The loading screen stays", 15, static d => d.IsLoading),
        new("A room member doesn't get into the match", 20, static d => d is { IsRoomPlaying: true, Self: null }),
        new("The next round doesn't begin", 20, static d => d.Phase == MatchPhase.Intermission),
        new("A round doesn't end", 10, static d => d is { IsInRound: true, SecondsLeft: <= 0 }),
        new("The clock differs from the master's", 6, static d =>
            d is { IsInRound: true, Master: { IsInRound: true } master } && Math.Abs(d.SecondsLeft - master.SecondsLeft) > 2),
        new("A different round from the master's", 5, static d =>
            d.Master is { } master && (d.Round, d.IsInRound) != (master.Round, master.IsInRound)),
        new("Team points fall", 0, static d => d is { HasTeams: true, EarlierInRound: { } before }
            && (d.TeamPoints.One < before.TeamPoints.One || d.TeamPoints.Two < before.TeamPoints.Two)),
        new("More bots than configured", 8, static d => d.IsInRoomMatch && d.Fighters.Count(static f => f.IsBot) > d.Bots),
        new("Negative balance", 0, static d => d.LeastBalance < 0),
    ];

    public static readonly Invariant<FighterView>[] OfFighters =
    [
        new("No working weapon", 8, static f => f is { IsOwned: true, IsAlive: true, HasWorkingWeapon: false, On.IsInRound: true }),
        new("Can't be hurt", 8, static f => f is { IsOwned: true, IsAlive: true, CanBeHurt: false, On.IsInRound: true }),
        new("Hits aren't shown", 8, static f =>
            f is { IsOwned: false, CanBeHurt: false, On.IsInRound: true, Owner: { IsAlive: true, On.IsInRound: true } }),
        new("Shown in the wrong position", 4, static f => f is { IsOwned: false, IsAlive: true, Owner: { IsAlive: true } owner }
            && Vector3.Distance(f.Position, owner.Position) > 14),
        new("Dead on one device, alive on another", 4, static f => f is { IsOwned: false, Owner: { } owner } && f.IsAlive != owner.IsAlive),
    ];
}
