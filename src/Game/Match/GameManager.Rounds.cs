using Engine;
using Game.Core;
using Game.Player;

namespace Game.Match;

/// <summary>
/// The rounds: freeze time, clock, end, result, the pause with the scoreboard, and the next one. The device that decides
/// turns an end into one message for all.
/// </summary>
public sealed partial class GameManager
{
    Routine pause;
    double nextRoundAt;

    public RoundClock Clock { get; } = new();

    public int SecondsRemainingInRound { get; private set; }

    /// <summary>A round is over and its result is shown.</summary>
    public bool IsBetweenRounds { get; private set; }

    /// <summary>Weapons are still asleep.</summary>
    public bool IsFrozen { get; private set; } = true;
    public int SecondsOfFreezeLeft { get; private set; }
    public int SecondsToNextRound => IsBetweenRounds ? Math.Max(0, (int)Math.Ceiling(nextRoundAt - World.Time)) : 0;
    public int RoundsPlayed { get; private set; }

    public event Action? FreezeTimeStart, FreezeTimePassed;

    /// <summary>A round closes on this device; then its result: whether this device's player, or his team, has won.</summary>
    public event Action? RoundLimitReached;
    public event Action<bool>? WinMission;

    protected override void OnStarted()
    {
        Object.Attach(Clock);
        Clock.Ticked += left => remainingTime.Send(left);
    }

    /// <summary>One can move and look about; the clock already runs, weapons work a moment later.</summary>
    IEnumerator<Wait> Freeze()
    {
        IsFrozen = true;
        yield return Wait.Seconds(.5f);
        FreezeTimeStart?.Invoke();
        Clock.Begin(SecondsRemainingInRound > 0 ? SecondsRemainingInRound : Settings.RoundSeconds, OnTimeUp);
        for (SecondsOfFreezeLeft = Settings.FreezeTime; SecondsOfFreezeLeft > 0; SecondsOfFreezeLeft--) yield return Wait.Seconds(1);
        IsFrozen = false;
        FreezeTimePassed?.Invoke();
    }

    void OnTimeUp()
    {
        if (LocalPlayer.Exists()) RpcRedirectToGameRestart();
    }

    /// <summary>Asks for the end of the round; who does not decide is not heard.</summary>
    public void RpcRedirectToGameRestart() { if (IsServer) restartRequest.Send(); }

    /// <summary>The round is over, for everybody.</summary>
    public void RpcRestartGame() => roundOver.Send();

    void RestartGame()
    {
        if (IsBetweenRounds) return;
        IsBetweenRounds = true;
        RoundsPlayed++;
        Clock.Stop();
        World.Sound.Play("Round Complete");
        RoundLimitReached?.Invoke();
        if (Ranking() is [var best, ..]) best.Animator.SetTrigger("Cheer");
        bool won = Modes.GameMode == GameMode.TeamdeathMatch ? TeamManager.Instance?.HasOwnTeamWon() ?? false : IsLocalPlayerWinner();
        WinMission?.Invoke(won);
        SecondsRemainingInRound = Settings.RoundSeconds;
        nextRoundAt = World.Time + DataManager.TimeToWaitAfterRoundLimitReached;
        pause.Stop();
        pause = After(DataManager.TimeToWaitAfterRoundLimitReached, RestartRoundAgain);
    }

    /// <summary>By the order of the scoreboard; who did nothing wins only when the others did less.</summary>
    bool IsLocalPlayerWinner()
    {
        var me = LocalPlayer;
        if (!me.Exists()) return false;
        if (me.HasWonRound()) return true;
        var order = Ranking();
        if (order.Count == 0) return false;
        var mine = me.PlayerMissionProgress;
        var first = order[0].PlayerMissionProgress;
        bool idle = mine.NoOfKills == 0 && mine.NoOfDeaths == 0;
        if (order[0] != me && !idle) return mine.NoOfKills == first.NoOfKills && mine.NoOfDeaths <= first.NoOfDeaths;
        if (order.Count == 1) return mine.NoOfKills > 0;
        var second = order[1].PlayerMissionProgress;
        return !idle || second.NoOfKills == 0 && second.NoOfDeaths > 0;
    }

    /// <summary>All players, best first.</summary>
    public List<PlayerManager> Ranking()
    {
        List<PlayerManager> order = [.. players.Values.Where(p => p.Exists())];
        order.Sort(PlayerRanking.Compare);
        return order;
    }

    /// <summary>The pause is over, or everybody has seen enough of it.</summary>
    public void RestartRoundAgain()
    {
        if (!IsBetweenRounds) return;
        pause.Stop();
        IsBetweenRounds = false;
        nextRound.Send();
        if (localPlayerSet) gameRestart.Value?.Invoke();
    }

    void OnGameRestart()
    {
        World.Drawing.Effects.Clear();
        World.Sound.PlayMusic("Game Play Live Music", anew: true);
        isNotificationGiven = false;
        GateOpenChanged?.Invoke(false);
        TeamManager.Instance?.ResetTeamCards();
        if (IsServer) ResetAllPlayersPosition();
        Run(Freeze());
    }

    protected override void OnDestroyed() => World.Sound.StopMusic();
}
