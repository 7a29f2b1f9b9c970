/*
 * Lists what random matches should cover, each as a name with a test on the view of one device.
 * SimulationRun applies the tests at every check and collects the names of those that hold. Some
 * tests read a single view, while others compare it with the one before and so notice what has
 * changed between two checks.
 */
namespace Simulation;

/// <summary>Situations that must occur in a set of random matches. Otherwise some invariants would never be tested.</summary>
static class Situations
{
    /// <summary>
    /// Rounds count from 0, so the third is number 2. Team 0 means no team: going from 0 to 1 is
    /// joining, from 1 to 2 changing.
    /// </summary>
    public static readonly (string Name, Func<DeviceView, bool> Happens)[] All =
    [
        ("a kill by a person", static d => HasKilled(d, static f => !f.IsBot)),
        ("a kill by a bot", static d => HasKilled(d, static f => f.IsBot)),
        ("a kill by a player who joined late", static d => !d.SawRoundBegin && d.Round > 0 && HasKilled(d, static f => !f.IsBot)),
        ("a win at the gate", static d => d.IsGateOpen),
        ("an opened crate", static d => d.UsedCrates != ""),
        ("an exploded barrel", static d => d.ExplodedBarrels != ""),
        ("a gun picked up", static d => d.Self is { HasFoundGun: true }),
        ("an item bought", static d => d is { HasRespawnScreen: true, Before: { HasRespawnScreen: true } before } && d.Cash < before.Cash),
        ("an item used", static d => d.ItemsUsed > 0),
        ("eight fighting at once", static d => d.Phase == MatchPhase.Playing && d.Fighters.Count(static f => f.IsAlive) == 8),
        ("a third round", static d => d is { IsInRound: true, Round: 2 }),
        ("a change of arena", static d => d is { IsInRoomMatch: true, RoundKey.Match: > 1 }),
        ("a single-player match after a room", static d => d is { IsSinglePlayer: true, WasInRoom: true }),
        ("a player who joins a team during a round", static d => d is { HasTeams: true, EarlierInRound: not null }
            && d.Fighters.Exists(static f => f is { IsBot: false, Team: > 0, Before: { Team: 0 } })),
        ("a player who changes the team between rounds", static d => d.Fighters.Exists(static f => f is { Team: > 0, Before.Team: > 0 }
            && f.Team != f.Before.Team)),
        ("a chat message", static d => d.ChatLines.Count > 0),
    ];

    /// <summary>
    /// Needs an earlier view of the same round and looks only at fighters the device owns. Kills
    /// rising from 2 to 3 count, but a fighter first seen with 3 doesn't.
    /// </summary>
    static bool HasKilled(DeviceView d, Func<FighterView, bool> who) =>
        d.EarlierInRound is not null && d.Fighters.Exists(f => f.IsOwned && who(f) && f.Before is { } before && f.Kills > before.Kills);
}
