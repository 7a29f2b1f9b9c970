using Engine;
using Game.Modes;
using Game.Player;

namespace Game.Match;

/// <summary>
/// Checks of the host, whose game may be modified. It can only end a phase when this device's own clock or players allow it. Otherwise this
/// device asks the room for another host. If it gets none, it continues the match by itself.
/// </summary>
public sealed partial class GameManager
{
    /// <summary>
    /// Seconds for which this device refuses the end of a round without respawns, or the state of a new host. Then it accepts them, since
    /// it may be wrong about who is alive, and the others have kept the host. It never accepts two doubtful rounds in a row.
    /// </summary>
    const float MaxRefusal = 5;

    /// <summary>Seconds that a new host has before others ask to replace it, and between two of these requests.</summary>
    const float NewHostSeconds = 4, RequestInterval = 1;

    /// <summary>Seconds for which the host can announce an earlier state than this device's before it counts as failed.</summary>
    const float MaxHostLag = 4;

    /// <summary>Seconds by which a phase can last too long before this device ends it by itself. A new host would do so earlier.</summary>
    const float MaxOverdue = 6;

    bool isNewHost = true, sawRoundBegin, wasInDoubt;
    double refusedSince = double.PositiveInfinity, nextRequest;

    /// <summary>Raised every second while the host ends phases too early, or not at all.</summary>
    internal event Action? HostFailed;

    /// <summary>Gives the new host time. Later, this device accepts its state, so that all agree again after a hostile host.</summary>
    internal void OnHostChanged() =>
        (isNewHost, refusedSince, nextRequest) = (true, double.PositiveInfinity, World.RealTime + NewHostSeconds);

    /// <summary>
    /// True if this device is the host, or can't judge it: after joining during a round, it doesn't know yet who is dead. If the others
    /// keep a new host that it refuses, it is probably wrong itself.
    /// </summary>
    bool TrustsHost => IsHost || isNewHost && World.RealTime > refusedSince + MaxRefusal || !sawRoundBegin && MayLackEvents;

    bool Accepts(in MatchState next)
    {
        bool isCertain = TrustsHost || CanEndPhase(next), isPlaying = Phase == MatchPhase.Playing;
        bool isAccepted = isCertain || isPlaying && !Mode.Respawns && !wasInDoubt && World.RealTime > refusedSince + MaxRefusal;
        if (isAccepted && isPlaying) wasInDoubt = !isCertain;
        refusedSince = isAccepted ? double.PositiveInfinity : Math.Min(refusedSince, World.RealTime);
        if (!isAccepted) channel.Reject($"too early ({Phase} to {next.Phase}, {Clock.Left:0.0} s left)");
        return isAccepted;
    }

    bool CanEndPhase(in MatchState next) => Clock.MayEnd || Phase == MatchPhase.Waiting
        || next.Phase == MatchPhase.Victory && !Mode.Respawns && IsLastAlive(next.Winner)
        || next.Phase == MatchPhase.Intermission && Phase == MatchPhase.Playing && (HasTeamLeft || Mode.Decide(this) is not null);

    void CheckHost()
    {
        if (Clock.Overdue > MaxOverdue && NextState() is { } next) BeginPhase(next, SecondsOf(next.Phase));
        if (World.RealTime < refusedSince && Clock.Overdue <= 0 || World.RealTime < nextRequest) return;
        nextRequest = World.RealTime + RequestInterval;
        HostFailed?.Invoke();
    }

    // ---- teams ----

    /// <summary>
    /// Difference between the teams with which a round can begin. The host evens them out before, but players can join or leave until its
    /// message arrives.
    /// </summary>
    const int MaxTeamDifference = 2;

    double hadTwoTeamsAt;

    int TeamDifference => Math.Abs(TeamSize(1) - TeamSize(2));
    bool IsOneTeamEmpty => Math.Min(TeamSize(1), TeamSize(2)) == 0 && Math.Max(TeamSize(1), TeamSize(2)) > 1;

    /// <summary>Chooses the teams if the host gives a player none, or puts all into one. They couldn't hurt anybody.</summary>
    void CheckTeams()
    {
        if (!Mode.HasTeams) return;
        if (Phase != MatchPhase.Playing || !IsOneTeamEmpty) hadTwoTeamsAt = World.RealTime;
        else if (World.RealTime > hadTwoTeamsAt + EmptyTeamSeconds + FairPlay.MaxInterruption) DivideTeams();
        foreach (var player in Players)
            if (player.PlayerId.TeamId == 0 && player.Life.SecondsInMatch > FairPlay.MaxInterruption)
                player.PlayerId.SetTeam(1 + (player.Appearance.Seat & 1), isFinal: false);
    }

    /// <summary>Divides the players into two teams, in the same way on all devices.</summary>
    void DivideTeams()
    {
        int team = 1;
        foreach (var player in Players.OrderBy(static player => player.PlayerId.Id).ToList())
        {
            team = 3 - team;
            if (IsHost) player.PlayerId.TeamId = team; else player.PlayerId.SetTeam(team, isFinal: true);
        }
    }
}
