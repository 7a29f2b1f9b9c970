using Game.Modes;

namespace Game.Match;

/// <summary>
/// Checks of the host, whose game may be modified: it can only end a phase when this device's own clock or players allow it. Otherwise this
/// device asks the room for another host.
/// </summary>
public sealed partial class GameManager
{
    /// <summary>Seconds after which this device accepts a state that it has refused, since it may be wrong itself.</summary>
    const float MaxRefusal = 5;
    const float RequestInterval = 1;

    bool isNewHost = true, sawRoundBegin;
    double refusedSince = double.PositiveInfinity, nextRequest;

    /// <summary>Raised every second while the host ends phases too early, or not at all.</summary>
    internal event Action? HostFailed;

    /// <summary>Accepts the first state of the new host, so that devices agree again after those of a hostile one.</summary>
    internal void OnHostChanged() => (isNewHost, refusedSince) = (true, double.PositiveInfinity);

    /// <summary>
    /// True if this device is the host, or can't judge it: after joining during a round, it doesn't know yet who is dead.
    /// </summary>
    bool TrustsHost => IsHost || isNewHost || !sawRoundBegin && MayLackEvents;

    bool Accepts(in MatchState next)
    {
        bool isAccepted = TrustsHost || CanEndPhase(next) || World.RealTime > refusedSince + MaxRefusal;
        refusedSince = isAccepted ? double.PositiveInfinity : Math.Min(refusedSince, World.RealTime);
        if (!isAccepted) channel.Reject($"too early ({Phase} to {next.Phase}, {Clock.Left:0.0} s left)");
        return isAccepted;
    }

    bool CanEndPhase(in MatchState next) => Clock.MayEnd
        || next.Phase == MatchPhase.Victory && !Mode.Respawns && IsLastAlive(next.Winner)
        || next.Phase == MatchPhase.Intermission && Phase == MatchPhase.Playing && (HasTeamLeft || Mode.Decide(this) is not null);

    void CheckHost()
    {
        bool hasFailed = World.RealTime >= refusedSince || Clock.IsOverdue && Phase != MatchPhase.Waiting && !isNewHost;
        if (!hasFailed || World.RealTime < nextRequest) return;
        nextRequest = World.RealTime + RequestInterval;
        HostFailed?.Invoke();
    }
}
