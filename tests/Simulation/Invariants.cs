namespace Simulation;

/// <summary>A condition that must always hold in a match.</summary>
/// <param name="Fault">Description for the report. It contains no names or numbers, so that all occurrences count as one kind.</param>
/// <param name="Grace">Seconds for which the condition may be violated, for example while messages arrive.</param>
sealed record Invariant<T>(string Fault, double Grace, Func<T, bool> IsBroken);

/// <summary>All invariants of a match. They hold in every mode, even if other players leave or lose their connection.</summary>
static partial class Invariants
{
    const double Loading = 15, Respawn = 20;

    /// <summary>Players can't be hurt or fire for 3 seconds after a spawn, and slightly longer after joining.</summary>
    const double SpawnShield = 8;

    /// <summary>16 seconds, and 5 until a killed host times out.</summary>
    const double Intermission = 24;

    /// <summary>Invariants of each device.</summary>
    public static readonly Invariant<DeviceView>[] OfDevices =
    [
        // ---- joining a match ----
        new("The loading screen stays", Loading, static d => d.IsLoading),
        new("A room member doesn't get into the match", Loading + 5, static d => d is { IsRoomPlaying: true, Self: null }),
        new("A player stays alone after a change of the arena", 6, static d => d is { IsInRoomMatch: true, Members: 1, RoundKey.Match: > 1 }
            && d.AllDevices.Devices.Any(other => other.IsInRoomMatch && other.Room != d.Room)),
        new("An active player is missing", 6, static d => d.IsInRoomMatch
            && d.DevicesInMatch.Any(other => other.Fighters.Exists(f => f.IsOwned && !d.Fighters.Exists(known => known.Id == f.Id)))),
        new("More than eight fighters", 8, static d => d.IsInRound && d.Fighters.Count(static f => !f.IsSpectator) > 8),

        // ---- rounds ----
        new("The next round doesn't begin", Intermission, static d => d.Phase == MatchPhase.Intermission),
        new("A round doesn't end", 10, static d => d is { IsInRound: true, SecondsLeft: <= 0 }),
        new("A round ends early", 0, static d => d.AllDevices is { RoundsEndInTime: true, WasDisturbed: false }
            && d is { Respawns: true, Phase: MatchPhase.Intermission }
            && d.Before is { IsInRound: true, SecondsLeft: > 6, HasEmptyTeam: false } before
            && before.Match == d.Match && before.Round == d.Round),
        new("A round without respawns ends while several players are alive", 0, static d =>
            d.AllDevices is { RoundsEndInTime: true, WasDisturbed: false }
            && d is { Respawns: false, Phase: MatchPhase.Intermission, Before: { IsInRound: true, SecondsLeft: > 6 } before }
            && (before.Match, before.Round) == (d.Match, d.Round) && Math.Max(d.CountAlive(), before.CountAlive()) > 3),
        new("The clock differs from the host's", 6, static d =>
            d is { IsInRound: true, Host: { IsInRound: true } host } && Math.Abs(d.SecondsLeft - host.SecondsLeft) > 2),
        new("A different round from the host's", 5, static d =>
            d.Host is { } host && (d.Round, d.IsInRound) != (host.Round, host.IsInRound)),
        new("Time stands still in a room", 1, static d => d is { IsInRoomMatch: true, TimeScale: not 1 }),

        // ---- scores and teams ----
        new("Team points fall", 0, static d => d is { HasTeams: true, EarlierInRound: { } before }
            && (d.TeamPoints.One < before.TeamPoints.One || d.TeamPoints.Two < before.TeamPoints.Two)),
        new("One team is empty", 12, static d => d is { Phase: MatchPhase.Playing, HasEmptyTeam: true }),
        new("The teams are uneven after somebody has joined", 8, static d =>
            d is { IsInRound: true, HasUnevenTeams: true, MayHaveUnevenTeams: false }),
        new("A victory or a defeat is shown to the wrong player", 0, IsShownWrongResult),
        new("The result of a round differs from the host's", 0, static d =>
            d is { IsShownVictory: not null, Host: { IsShownVictory: not null } host } && d.Round == host.Round
            && d.ShownScoreboard != host.ShownScoreboard),
        new("No reward for a round with kills", 2, static d =>
            d is { Phase: MatchPhase.Intermission, SawRoundEnd: true, Self.Kills: > 0, EarnedExperience: <= 0 }),

        // ---- bots ----
        new("More bots than configured", 8, static d => d.IsInRoomMatch && d.Fighters.Count(static f => f.IsBot) > d.Bots),
        new("Fewer bots than configured", 10, static d => d.IsInRoomMatch
            && d.Fighters.Count(static f => f.IsBot) < Math.Min(d.Bots, 8 - d.Members)),

        // ---- the player ----
        new("A player stays dead in a round that they saw begin", 0, static d =>
            d is { IsInRound: true, SawRoundBegin: true, WasAliveInRound: false } && d.Time - d.RoundSince > 6),
        new("A player doesn't respawn", Respawn, static d => d is { Respawns: true, IsInRound: true, Self.IsStillDead: true }),
        new("A dead player gets no respawn screen", 8, static d =>
            d is { Respawns: true, IsInRound: true, Self.IsAlive: false, HasRespawnScreen: false, HasWindow: false }),
        new("A player is stuck", 0, static d => d.Time - d.Progress.Since > 25),
        new("The trigger is held and nothing fires", 5, static d => d is { HoldsTrigger: true, Phase: MatchPhase.Playing, Self: { } self }
            && self is { IsAlive: true, HasWorkingWeapon: true, Rounds: > 0, IsDetonator: false, IsClimbing: false, HasFired: false }),
        new("Hits do no damage", 0, static d => d.IneffectiveHits >= 32),
        new("Negative balance", 0, static d => d.LeastBalance < 0),

        // ---- the screen ----
        new("A window doesn't close with Escape", 0, static d => d.IgnoredEscapes > 5),
        new("The match isn't visible during play", 4, static d =>
            d is { IsInRound: true, Self.IsAlive: true, HasWindow: false, HasHud: false }),
        new("The camera follows another player", 4, static d => d is { IsInRound: true, Self.IsAlive: true, CameraFollowsAnother: true }),
        new("The camera is not with the player", 2, static d =>
            d is { IsInRound: true, Self.IsAlive: true } && d.Camera.Distance > d.Camera.Allowed),
        new("Automatic fire is off in a single-player match", 1, static d =>
            d is { IsSinglePlayer: true, HasOwnAutoFire: true, HasAutoFire: false }),
        new("A chat message doesn't arrive", 6, static d => d.IsInRoomMatch && d.DevicesInMatch.Any(other => other.ChatLines
            .Any(said => said.At > Math.Max(d.JoinedAt, other.JoinedAt) + 2 && !d.ChatLines.Any(heard => heard.Line == said.Line)))),
        new("A chat message arrives twice", 0, static d => d.ChatLines.DistinctBy(static said => said.Line).Count() < d.ChatLines.Count),
        new("More objects after each match", 0, static d => d.ObjectsInMenu is { Count: >= 5 } counts && counts[^1] > 1.5 * counts[1]),
    ];

    /// <summary>
    /// Players with as many kills as the winner may all win, also if one of them got another one in the last moment. A winner without kills
    /// may be shown a defeat.
    /// </summary>
    static bool IsShownWrongResult(DeviceView d)
    {
        const double joining = 2;                                  // players who have just joined may not know their team yet
        if (d.Before is { IsShownVictory: not null }) return false;      // shown earlier; players may change teams since
        if (d is not { Phase: MatchPhase.Intermission, IsShownVictory: { } isVictory, Self: { } self }) return false;
        if (d.Time - d.MatchSince < joining) return false;
        if (d.HasTeams) return isVictory != (self.Team == d.Winner);
        if (self.Id == d.Winner) return !isVictory && self.Kills > 0;
        return isVictory && d.Fighters.Find(f => f.Id == d.Winner) is { } winner && (winner.Before ?? winner).Kills > self.Kills;
    }
}
