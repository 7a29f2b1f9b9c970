using Game.Modes;

namespace Game.Match;

/// <summary>
/// Checks of the host, whose game may be modified. It can only end a phase when this device's own clock or players allow it. Otherwise this
/// device asks the room for another host. If it gets none, it continues the match by itself.
/// </summary>
public sealed partial class GameManager
{
    /// <summary>Seconds by which a phase can last too long before this device ends it by itself. A new host would do so earlier.</summary>
    const float MaxOverdue = 6;

    readonly HostTrust hostTrust = new();
    bool sawRoundBegin;
    int latestDoubtfulRound = -2;

    /// <summary>Raised every second while the host ends phases too early, or not at all.</summary>
    internal event Action? HostFailed;

    /// <summary>Gives the new host time. Later, this device accepts its state, so that all agree again after a hostile host.</summary>
    internal void OnHostChanged()
    {
        announcedState = null;                                    // by this device as the former host
        hostTrust.OnHostChanged(World.RealTime);
    }

    /// <summary>
    /// True if this device is the host, or can't judge it: after joining during a round, it doesn't know yet who is dead. If the others
    /// keep a new host that it refuses, it is probably wrong itself.
    /// </summary>
    bool TrustsHost => IsHost || hostTrust.IsNew && hostTrust.IsKeptByOthers(World.RealTime) || !sawRoundBegin && MayLackEvents;

    bool Accepts(in MatchState next)
    {
        if (!TrustsHost && !CanEndPhase(next))
        {
            if (!MayBeWrongAboutDeaths || !hostTrust.IsKeptByOthers(World.RealTime))
            {
                hostTrust.Refuse(World.RealTime);
                channel.Reject($"too early ({Phase} to {next.Phase}, {Clock.Left:0.0} s left)");
                return false;
            }
            latestDoubtfulRound = State.Round;
        }
        hostTrust.Accept();
        return true;
    }

    bool CanEndPhase(in MatchState next) => Clock.MayEnd || Phase == MatchPhase.Waiting
        || next.Phase == MatchPhase.Victory && !Mode.Respawns && IsLastAlive(next.Winner)
        || next.Phase == MatchPhase.Intermission && Phase == MatchPhase.Playing && (IsOneTeamEmpty || Mode.Decide(this) is not null);

    /// <summary>True in rounds without respawns, but never twice in a row, or a hostile host could end each round at will.</summary>
    bool MayBeWrongAboutDeaths => Phase == MatchPhase.Playing && !Mode.Respawns && State.Round > latestDoubtfulRound + 1;

    void CheckHost()
    {
        if (Clock.Overdue > MaxOverdue && NextState() is { } next) BeginPhase(next, SecondsOf(next.Phase));
        if (hostTrust.ShouldRequestReplacement(World.RealTime, Clock.Overdue > 0)) HostFailed?.Invoke();
    }
}
