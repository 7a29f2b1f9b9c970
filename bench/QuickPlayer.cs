using Network;
using Network.Service;

namespace Benchmarks;

/// <summary>How the game of a simulated player behaves.</summary>
enum Conduct
{
    Honest,

    /// <summary>Joins, but never enters the match.</summary>
    NeverLoads,

    /// <summary>Enters the match, but sends nothing.</summary>
    Silent,

    /// <summary>Moves, but doesn't run the match as host.</summary>
    OnlyMoves,

    /// <summary>Honest until it has been host for a moment. Then the game hangs; only its network still answers.</summary>
    HangsAsHost,
}

/// <summary>
/// A player who presses "Play online", without the game. Like the game, it searches again until somebody runs the match, and opens its own
/// if nobody does for five seconds.
/// </summary>
sealed class QuickPlayer(ServiceClient service, Conduct conduct, double pressesAt)
{
    const double MinLoading = 500, MaxLoading = 2000, Patience = 5000, SampleInterval = 50, HangsAfter = 500;

    readonly double loading = MinLoading + Random.Shared.NextDouble() * (MaxLoading - MinLoading);
    Task<RoomAccess>? search;
    RoomPlayer? player;
    double joinedAt, playsSince, nextSample;
    int connections;

    /// <summary>Round trip in milliseconds, and the relay that simulates it for each port of a server.</summary>
    public double RoundTrip { get; init; }
    public Func<int, int> RelayTo { get; init; } = static _ => 0;

    public double PressesAt => pressesAt;
    public RoomPlayer? Player => player;

    /// <summary>Time when the player was in a running match; infinite before.</summary>
    public double RunsAt { get; private set; } = double.PositiveInfinity;

    /// <summary>Number of searches after the first.</summary>
    public int Repeated { get; private set; } = -1;

    /// <param name="elapsed">Milliseconds since the last call.</param>
    public void Update(double now, float elapsed)
    {
        if (now < pressesAt) return;
        if (player is null)
        {
            search ??= Search(isNew: false);
            if (!search.IsCompleted) return;
            if (search.IsCompletedSuccessfully)
            {
                int relay = RelayTo(int.Parse(search.Result.Address[1..]));
                (player, joinedAt, playsSince) = (new(search.Result, relay) { Enters = false }, 0, 0);
            }
            search = null;
            return;
        }
        Play(player, now, elapsed);
        bool isUnplayed = conduct == Conduct.Honest && !player.KnowsMatch && playsSince > 0 && now - playsSince > Patience;
        if (!player.IsRejected && !isUnplayed) return;
        player.Stop();
        player = null;
        search = Search(isNew: isUnplayed);
    }

    void Play(RoomPlayer player, double now, float elapsed)
    {
        bool hangs = conduct == Conduct.HangsAsHost && player.Room.IsHost && playsSince > 0 && now - playsSince > HangsAfter;
        player.RunsMatches = conduct is Conduct.Honest or Conduct.HangsAsHost && !hangs;
        player.Update(elapsed);
        if (player.Room is not { Me: > 0, Phase: Phase.Match }) return;
        if (joinedAt == 0) joinedAt = now;
        if (playsSince == 0 && now - joinedAt > loading && conduct != Conduct.NeverLoads)
        {
            playsSince = now;
            player.Enter();
        }
        if (player.HasHost && RunsAt > now) RunsAt = now;
        if (now < nextSample || hangs || conduct == Conduct.Silent) return;
        nextSample = Math.Max(now, nextSample + SampleInterval);
        player.SendMovement();
    }

    async Task<RoomAccess> Search(bool isNew)
    {
        const int connecting = 3;                                 // round trips for TCP and TLS
        await Task.Delay((int)(RoundTrip * (1 + (connections++ == 0 ? connecting : 0))));
        Repeated++;
        return await service.Request<RoomAccess>("POST", "/rooms", new RoomRequest(RoomRequestType.Quick, Guest: "P", Mode: "DeathMatch",
            Places: 4, IsNew: isNew, Properties: new() { [RoomKeys.Settings] = new Game.Modes.MatchSettings().ToJson() }));
    }

    public void Stop() => player?.Stop();
}
