using System.Diagnostics;
using System.Net;
using Game.Match;
using Game.Modes;
using Game.Online;
using Game.Services;
using Network;
using Network.Service;

namespace Benchmarks;

/// <summary>The moment of the kill.</summary>
enum Step { Hosting, Joining, Lobby, Countdown, Loading, Playing, RoundEnds, Pause, Leaving }

/// <summary>
/// The process to kill. <c>Server</c> is restarted immediately. <c>ServersStarter</c> is the game that has started the local server, which
/// keeps running.
/// </summary>
enum Victim { HostOnLan, GuestOnLan, HostOnline, GuestOnline, Server, ServersStarter }

/// <summary>
/// A room with two games in this process and one in its own process, which is killed at a certain step. Then checks that the others finish
/// another round, or start another match.
/// </summary>
sealed partial class KillAttempt(Victim victim, Step step, int seed, ServerProcess shared) : IDisposable
{
    const int RoundSeconds = 12, Places = 8;
    const double Frame = .02;

    /// <summary>Seconds from starting a game process until it is in its room, measured in the latest attempts.</summary>
    static double startUp = 2;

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
    GameProcess? program;
    double frame, killed;

    /// <summary>Seconds until the other games noticed the kill; 0 if they never did.</summary>
    public double NoticedAfter { get; private set; }

    /// <summary>True if the step was missed, so nothing was killed. That happens on busy machines.</summary>
    public bool IsMissed { get; private set; }

    /// <summary>The reasons shown to the other players when their game has ended.</summary>
    public string Read { get; private set; } = "";

    IPEndPoint Place => new(IPAddress.Loopback, port);
    bool IsOnline => victim >= Victim.HostOnline;
    bool IsFirst => victim is Victim.HostOnLan or Victim.HostOnline;
    bool EndsForAll => victim is Victim.HostOnLan or Victim.Server;
    ServerAddress? Address =>
        victim == Victim.ServersStarter ? LocalServerFile.Find(Path.Combine(home, "Zantorix", "server")) : server.Address;

    /// <summary>Runs the attempt. Returns null on success, otherwise the error.</summary>
    public string? Run()
    {
        if (victim == Victim.ServersStarter) StartServersStarter();
        for (int i = 0; i < 2; i++) games.Add(New());
        if (!(step is Step.Hosting or Step.Joining ? KillOnTheWay() : Gather() && KillInRoom()))
        {
            IsMissed = true;
            return Say("it never came to that step");
        }
        killed = clock.Elapsed.TotalSeconds;
        string? wrong = EndsForAll ? AllRead() ?? PlayAgain() : GoOn();
        return games.Sum(static g => g.World.Log.ErrorCount) is > 0 and var errors ? $"{errors} errors; {wrong}" : wrong;
    }

    InProcessGame New() => new(seed * 10 + games.Count, mode, RoundSeconds, bots: Places - 1, IsOnline ? Address : null);

    /// <summary>
    /// Runs all games until a condition is true. Returns false after a timeout in both real time and game time, since games run slower on a
    /// busy machine.
    /// </summary>
    bool Until(double seconds, Func<bool> reached)
    {
        double end = clock.Elapsed.TotalSeconds + seconds, endOfGame = games[0].World.RealTime + seconds;
        for (; !reached(); frame = Math.Max(frame + Frame, clock.Elapsed.TotalSeconds - .2))
        {
            if (clock.Elapsed.TotalSeconds > end && games[0].World.RealTime > endOfGame) return false;
            while (clock.Elapsed.TotalSeconds < frame) Thread.Sleep(1);
            foreach (var game in games)
            {
                JoinIfWanted(game);
                game.World.Step((float)Frame);
            }
        }
        return true;
    }

    void Wait(double seconds) => Until(seconds, static () => false);

    static LobbyManager? LobbyOf(InProcessGame game) => game.In(static () => LobbyManager.Instance);
    static RoomState? RoomOf(InProcessGame game) => LobbyOf(game)?.Room;
    bool All(Predicate<InProcessGame> does) => games.TrueForAll(does);
    bool InMatch(Predicate<GameManager> finds) =>
        All(g => g.In(() => GameManager.Instance is { LocalPlayer: not null } match && finds(match)));

    // ---- joining ----

    readonly HashSet<InProcessGame> wanting = [], asking = [];

    /// <summary>Lets a game that should be in the room join it, and retries until it has.</summary>
    void JoinIfWanted(InProcessGame game)
    {
        if (!wanting.Contains(game) || asking.Contains(game)) return;
        if (LobbyOf(game) is { } lobby)
        {
            if (lobby.Room.Me != 0) wanting.Remove(game);
            return;
        }
        if (IsOnline && !game.In(static () => OnlineServices.Rooms.IsAvailable)) return; // the button isn't enabled yet
        if (IsOnline) game.World.Post(async () =>
        {
            asking.Add(game);
            if (OnlineServices.Account.State == AccountState.SignedOut) await OnlineServices.Account.SignIn();
            string problem = await OnlinePlay.JoinOrOpen(room);
            if (problem != "") Console.WriteLine($"{victim}, {step}, {seed}: {problem}");
            asking.Remove(game);
        });
        else game.In(() => LobbyManager.Join(Place));
    }

    void Host(InProcessGame game)
    {
        if (IsOnline) wanting.Add(game); else game.In(() => LobbyManager.Host(Place));
        Until(10, () => RoomOf(game)?.Me > 0);
        LobbyOf(game)?.Connection.Link.SetRoomProperty(RoomKeys.RoundTime, $"{RoundSeconds}");
    }

    /// <summary>Starts the game that starts the local server. Games find that server through a file in the user's folder.</summary>
    void StartServersStarter()
    {
        const string folder = "XDG_DATA_HOME";
        string beside = Path.Combine(AppContext.BaseDirectory, "server"); // where the game expects it
        lock (typeof(KillAttempt))
        {
            if (!Directory.Exists(beside)) Directory.CreateSymbolicLink(beside, AppContext.BaseDirectory);
            Environment.SetEnvironmentVariable(folder, home);
            StartProgram();
            Environment.SetEnvironmentVariable(folder, null);
        }
        while (Address is null && clock.Elapsed.TotalSeconds < 60) Thread.Sleep(50);
    }

    void StartProgram()
    {
        if (program is not null || victim == Victim.Server) return;
        string[] where = !IsOnline ? ["--lan", IsFirst ? "host" : "join", "--server", $"{Place}"]
            : victim == Victim.ServersStarter ? ["--online", room] : ["--online", room, "--server", $"{Address}"];
        program = new([.. where, "--people", step > Step.Lobby ? "3" : "8", "--bots", "8", "--round", $"{RoundSeconds / 60.0}",
            "--mode", $"{mode}", "--quit", "10000"]);
    }

    /// <summary>Brings all three games into the room, in the order that makes the right one the host.</summary>
    bool Gather()
    {
        if (victim != Victim.HostOnLan) Host(games[0]);
        double started = clock.Elapsed.TotalSeconds;
        StartProgram();
        if (victim == Victim.HostOnLan) wanting.Add(games[0]);
        if (victim == Victim.Server) wanting.Add(games[1]);
        if (!Until(60, () => RoomOf(games[0])?.Members.Count == 2)) return false;
        if (victim == Victim.Server) return true;
        startUp = clock.Elapsed.TotalSeconds - started;
        if (victim == Victim.HostOnline)
        {
            games[0].Do(static () => LobbyManager.Instance!.Leave());
            wanting.Add(games[0]);
            Wait(.5);
        }
        wanting.Add(games[1]);
        return Until(20, () => All(static g => RoomOf(g)?.Members.Count == 3));
    }

    // ---- the step ----

    bool KillOnTheWay()
    {
        if (!IsFirst) Host(games[0]);
        StartProgram();
        if (victim == Victim.HostOnLan) wanting.UnionWith(games);
        // Half of the attempts kill it as soon as it is in the room, the others around the expected time.
        double started = clock.Elapsed.TotalSeconds;
        if (seed % 2 == 0 && victim != Victim.HostOnline)
        {
            Until(60, () => RoomOf(games[0])?.Members.Count > 1);
            startUp = clock.Elapsed.TotalSeconds - started;
            Wait(.1 * random.NextDouble());
        }
        else Wait(startUp * (.75 + .4 * random.NextDouble()));
        program!.Kill();
        return true;
    }

    bool KillInRoom()
    {
        if (step > Step.Lobby && !IsFirst) Begin();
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
            program!.End();
            Wait(.15 * random.NextDouble());
        }
        if (victim != Victim.Server) program!.Kill();
        else
        {
            server.Kill();
            server.StartAgain();
        }
        return true;
    }

    public void Dispose()
    {
        program?.Dispose();
        foreach (var game in games) game.End();
        if (server != shared) server.Dispose();
        Directory.Delete(home, true);
    }
}
