using System.Diagnostics;
using System.Net;
using Game.Match;
using Game.Modes;
using Game.Online;
using Network;
using Network.Service;

namespace Benchmarks;

/// <summary>
/// A room with two games in this process and one in its own process, which is killed at a certain step. Then checks that the others finish
/// another round, or start another match.
/// </summary>
sealed partial class KillAttempt(Victim victim, Step step, int seed, ServerProcess shared) : IDisposable
{
    const int RoundSeconds = 12, Places = 8;
    const double Frame = .02;

    /// <summary>Seconds from starting a game process until it is in its room, measured in the latest attempts.</summary>
    static double startupTime = 2;

    /// <summary>Below the range of automatic ports, so that the same port is still free for hosting again.</summary>
    static int ports = 20_000;

    readonly Random random = new(seed);
    readonly Stopwatch clock = Stopwatch.StartNew();
    readonly string mode = GameMode.All[seed % GameMode.All.Length].Id;
    readonly List<InProcessGame> games = [];
    readonly string room = Guid.NewGuid().ToString("N");
    readonly int port = Interlocked.Increment(ref ports);
    readonly string home = Directory.CreateTempSubdirectory("zantorix-home-").FullName;
    readonly ServerProcess server = victim == Victim.Server ? new(Interlocked.Increment(ref ports)) : shared;
    GameProcess? victimProcess;
    double frame, killedAt;

    /// <summary>Seconds until the other games noticed the kill; 0 if they never did.</summary>
    public double NoticedAfter { get; private set; }

    /// <summary>True if the step was missed, so nothing was killed. That happens on busy machines.</summary>
    public bool IsMissed { get; private set; }

    /// <summary>The reasons shown to the other players when their game has ended.</summary>
    public string Reasons { get; private set; } = "";

    IPEndPoint HostAddress => new(IPAddress.Loopback, port);
    bool IsOnline => victim >= Victim.HostOnline;
    bool IsHost => victim is Victim.HostOnLan or Victim.HostOnline;
    bool EndsRoom => victim is Victim.HostOnLan or Victim.Server;
    ServerAddress? ServerAddress =>
        victim == Victim.LocalServerStarter ? LocalServerFile.Find(Path.Combine(home, "Zantorix", "server")) : server.Address;

    /// <summary>Runs the attempt. Returns null on success, otherwise the error.</summary>
    public string? Run()
    {
        if (victim == Victim.LocalServerStarter) StartLocalServer();
        for (int i = 0; i < 2; i++) games.Add(StartGame());
        if (!(step is Step.Hosting or Step.Joining ? KillWhileJoining() : JoinAll() && KillInRoom()))
        {
            IsMissed = true;
            return Describe("the step was never reached");
        }
        killedAt = clock.Elapsed.TotalSeconds;
        string? error = EndsRoom ? AllSeeReason() ?? HostAgain() : ContinueMatch();
        return games.Sum(static g => g.World.Log.ErrorCount) is > 0 and var errors ? $"{errors} errors; {error}" : error;
    }

    InProcessGame StartGame() => new(seed * 10 + games.Count, mode, RoundSeconds, bots: Places - 1, IsOnline ? ServerAddress : null);

    /// <summary>
    /// Runs all games until a condition is true. Returns false after a timeout in both real time and game time, since games run slower on a
    /// busy machine.
    /// </summary>
    bool Until(double seconds, Func<bool> condition)
    {
        double end = clock.Elapsed.TotalSeconds + seconds, endOfGame = games[0].World.RealTime + seconds;
        for (; !condition(); frame = Math.Max(frame + Frame, clock.Elapsed.TotalSeconds - .2))
        {
            if (clock.Elapsed.TotalSeconds > end && games[0].World.RealTime > endOfGame) return false;
            while (clock.Elapsed.TotalSeconds < frame) Thread.Sleep(1);
            foreach (var game in games)
            {
                JoinIfNeeded(game);
                game.World.Step((float)Frame);
            }
        }
        return true;
    }

    void Wait(double seconds) => Until(seconds, static () => false);

    static RoomMembership? LobbyOf(InProcessGame game) => game.In(static () => RoomMembership.Instance);
    static RoomState? RoomOf(InProcessGame game) => LobbyOf(game)?.Room;
    bool All(Predicate<InProcessGame> condition) => games.TrueForAll(condition);
    bool InMatch(Predicate<GameManager> condition) =>
        All(g => g.In(() => GameManager.Instance is { LocalPlayer: not null } match && condition(match)));

    // ---- killing ----

    bool KillWhileJoining()
    {
        if (!IsHost) Host(games[0]);
        StartVictim();
        if (victim == Victim.HostOnLan) outside.UnionWith(games);
        // Half of the attempts kill it as soon as it is in the room, the others around the expected time.
        double started = clock.Elapsed.TotalSeconds;
        if (seed % 2 == 0 && victim != Victim.HostOnline)
        {
            Until(60, () => RoomOf(games[0])?.Members.Count > 1);
            startupTime = clock.Elapsed.TotalSeconds - started;
            Wait(.1 * random.NextDouble());
        }
        else Wait(startupTime * (.75 + .4 * random.NextDouble()));
        victimProcess!.Kill();
        return true;
    }

    bool KillInRoom()
    {
        if (step > Step.Lobby && !IsHost) StartMatch();
        var (reached, longest) = step switch
        {
            Step.Lobby => (static () => true, 1),
            Step.Countdown => (() => RoomOf(games[1])!.Phase == Phase.Countdown, 2.8),
            Step.Loading => (() => RoomOf(games[1])!.Phase == Phase.Match, .8),
            Step.RoundEnds => (() => InMatch(static m => m is { IsFrozen: false, SecondsLeft: <= 1 }), 1.5),
            Step.Pause => (() => InMatch(static m => m.IsBetweenRounds), 16.5),
            _ => ((Func<bool>)(() => InMatch(static m => !m.IsFrozen)), 5.0),
        };
        if (!Until(60, reached)) return false;
        Wait(longest * random.NextDouble());
        if (step == Step.Leaving)
        {
            victimProcess!.End();
            Wait(.15 * random.NextDouble());
        }
        if (victim != Victim.Server) victimProcess!.Kill();
        else
        {
            server.Kill();
            server.StartAgain();
        }
        return true;
    }

    public void Dispose()
    {
        victimProcess?.Dispose();
        foreach (var game in games) game.End();
        if (server != shared) server.Dispose();
        Directory.Delete(home, true);
    }
}
