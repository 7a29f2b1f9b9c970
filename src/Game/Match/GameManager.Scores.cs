using Engine;
using Game.Core.Messages;
using Game.Modes;
using Game.Player;

namespace Game.Match;

/// <summary>
/// Scores and the winner. All devices count kills themselves, since deaths and the end of the round arrive everywhere in the same order. So
/// all have the same result. The host sends its scores to players who join later.
/// </summary>
public sealed partial class GameManager
{
    Message<int, int, int> sendTeamScores = null!;
    double startedAt;

    /// <summary>
    /// Value of <see cref="SecondsPlayed"/> at the latest death or departure in this round. Devices that join later don't know of earlier
    /// ones, so it is at least the time at which they joined.
    /// </summary>
    float lastLossAt;

    public float SecondsSinceLoss => Math.Max(0, SecondsPlayed - lastLossAt);
    public float MaxDelay => IsHost ? 0 : FairPlay.MaxInterruption;

    /// <summary>True if this device joined so recently that it may have missed kills.</summary>
    internal bool MayLackEvents => World.RealTime < startedAt + FairPlay.MaxInterruption;

    /// <summary>Scores of the current round.</summary>
    public Scoreboard Scoreboard { get; private set; } = new(0);

    internal void OnPlayerLost() => lastLossAt = SecondsPlayed;

    /// <summary>Counts a death on every device.</summary>
    /// <param name="killer">Id of a player who may have left, or -1 for an accident.</param>
    internal void CountDeath(PlayerManager victim, int killer, bool byHead)
    {
        if (IsTutorial && victim.IsLocalPlayer()) return;
        Scoreboard.CountDeath(victim.PlayerId.Id);
        if (knownPlayers.Contains(killer) && killer != victim.PlayerId.Id)
            Scoreboard.CountKill(killer, Mode.HasTeams ? victim.PlayerId.TeamId : 0, byHead);
        SendScore(victim);
        if (FindPlayer(killer) is { } killerHere) SendScore(killerHere);
        SendTeamScores();
    }

    static void SendScore(PlayerManager player) => player.Find<ScoreSync>()?.Send(); // null if the player is being removed

    void SendTeamScores() { if (Mode.HasTeams) sendTeamScores.Send(State.Round, Scoreboard.TeamScore(1), Scoreboard.TeamScore(2)); }

    void ReceiveTeamScores(int round, int first, int second)
    {
        if (MayLackEvents && AcceptsScoresOf(round)) Scoreboard.RaiseTeamScores(first, second);
    }

    /// <summary>
    /// True if received scores belong to the current round. The first ones set it, since they arrive before the match state.
    /// </summary>
    internal bool AcceptsScoresOf(int round)
    {
        if (Phase == MatchPhase.Waiting && round > Scoreboard.Round) Scoreboard = new(round);
        return round == Scoreboard.Round;
    }

    // ---- the winner ----

    /// <summary>Seconds until all devices know the state of a player who has joined.</summary>
    const float SettleTime = 1;

    /// <summary>True if the round was won at its objective. Ties don't count then.</summary>
    internal bool WonByObjective { get; private set; }

    /// <summary>Winner of the latest round: the id of a player, or of a team in modes with teams.</summary>
    public int Winner => State.Winner;

    /// <inheritdoc/>
    /// <remarks>A team that has left can't lead.</remarks>
    public int Leader => !Mode.HasTeams ? Ranking() is [var best, ..] ? best.PlayerId.Id : -1
        : TeamSize(1) > 0 != TeamSize(2) > 0 ? TeamSize(1) > 0 ? 1 : 2
        : Scoreboard.TeamScore(1) < Scoreboard.TeamScore(2) ? 2 : 1;

    /// <summary>True if both teams have the same score. The first team wins then; players don't know its number.</summary>
    public bool IsTeamTie => Mode.HasTeams && TeamSize(1) > 0 == TeamSize(2) > 0 && Scoreboard.TeamScore(1) == Scoreboard.TeamScore(2);

    /// <summary>
    /// Winner in a new phase. The host only decides who has won at the objective. Otherwise it is the leader, who may have changed since
    /// the host announced the end of the round.
    /// </summary>
    int WinnerIn(in MatchState next)
    {
        if (next.Phase < MatchPhase.Victory) return -1;
        if (next.Phase == MatchPhase.Intermission && State.Phase == MatchPhase.Victory) return State.Winner;
        WonByObjective = next.Phase == MatchPhase.Victory && IsLastAlive(next.Winner);
        if (next.Phase == MatchPhase.Victory && !WonByObjective) channel.Reject("impossible winner");
        return WonByObjective ? next.Winner : Leader;
    }

    bool IsLastAlive(int id)
    {
        return FindPlayer(id) is { } player && player.IsAlive() && !Players.Exists(p => p != player && IsOpponent(p));

        static bool IsOpponent(PlayerManager player) => player.Exists() && player.IsAlive() && player.Life.SecondsInMatch > SettleTime;
    }

    /// <summary>
    /// True if a player or their team has won the latest round. Without teams, players tied with the winner win too, unless nobody scored.
    /// </summary>
    public bool HasWon(PlayerManager player)
    {
        if (Mode.HasTeams) return player.PlayerId.TeamId == Winner;
        bool isWinner = player.PlayerId.Id == Winner;
        if (WonByObjective || FindPlayer(Winner) is null) return isWinner;
        var (own, best) = (player.Score, Scoreboard[Winner]);
        int score = Mode.ScoreOf(own);
        if (score == 0 && (own.Deaths == 0 || Players.Count == 1))
            return isWinner && Players.Count > 1 && Players.TrueForAll(p => p == player || p.Score.Deaths > 0);
        return isWinner || score == Mode.ScoreOf(best) && own.Deaths <= best.Deaths;
    }

    /// <summary>
    /// False for players who only watched the round or had no opponents. It then brings no reward, and doesn't count for statistics and
    /// missions.
    /// </summary>
    public bool HasCompeted(PlayerManager player) => !player.Life.IsSpectating && (Players.Count > 1 || player.Score.Kills > 0);

    /// <summary>All players, best first, in the same order on every device. Those who could only watch the round come last.</summary>
    public List<PlayerManager> Ranking()
    {
        List<PlayerManager> order = [.. Players.Where(static p => p.Exists())];
        order.Sort((a, b) => HasOnlyWatched(a).CompareTo(HasOnlyWatched(b)) is not 0 and var w ? w
            : Compare(a.Score, b.Score) is not 0 and var c ? c : a.PlayerId.Id.CompareTo(b.PlayerId.Id));
        if (IsBetweenRounds && !Mode.HasTeams && FindPlayer(Winner) is { } best && order.Remove(best)) order.Insert(0, best);
        return order;
    }

    /// <summary>Unlike <see cref="PlayerLife.IsSpectating"/>, this is the same on devices that have joined after a death.</summary>
    static bool HasOnlyWatched(PlayerManager player) => player.Life.IsSpectating && player.Score.Deaths == 0;

    /// <summary>Place of the player at an index of the ranking, or of one team's part of it. Tied players share a place.</summary>
    public int PlaceAt(int index, List<PlayerManager> ranking)
    {
        while (index > 0 && AreTied(ranking[index - 1], ranking[index])) index--;
        return index + 1;
    }

    /// <summary>After a round without teams, all winners are tied, and nobody else with them.</summary>
    bool AreTied(PlayerManager a, PlayerManager b) => IsBetweenRounds && !Mode.HasTeams && (HasWon(a) || HasWon(b))
        ? HasWon(a) && HasWon(b) : Compare(a.Score, b.Score) == 0;

    /// <summary>Order of the scoreboard: higher scores first, then fewer deaths.</summary>
    int Compare(in PlayerScore a, in PlayerScore b) =>
        Mode.ScoreOf(b).CompareTo(Mode.ScoreOf(a)) is not 0 and var order ? order : a.Deaths.CompareTo(b.Deaths);
}
