using Game.Online;
using Game.Services;
using Network;

namespace Benchmarks;

/// <summary>Starts the games and brings them into one room.</summary>
sealed partial class KillAttempt
{
    /// <summary>Games that should join the room, and those that are waiting for the server's response.</summary>
    readonly HashSet<InProcessGame> outside = [], joining = [];

    /// <summary>Lets a game that should be in the room join it, and retries until it has.</summary>
    void JoinIfNeeded(InProcessGame game)
    {
        if (!outside.Contains(game) || joining.Contains(game)) return;
        if (LobbyOf(game) is { } lobby)
        {
            if (lobby.Room.Me != 0) outside.Remove(game);
            return;
        }
        if (IsOnline && !game.In(static () => OnlineServices.Account.SignInState != OnlineState.Unreachable)) return; // no button yet
        if (IsOnline) game.World.Post(async () =>
        {
            joining.Add(game);
            if (OnlineServices.Account.SignInState == OnlineState.SignedOut) await OnlineServices.Account.SignIn();
            string problem = await OnlinePlay.JoinOrOpen(room);
            if (problem != "") Console.WriteLine($"{victim}, {step}, {seed}: {problem}");
            joining.Remove(game);
        });
        else game.In(() => RoomMembership.Join(HostAddress));
    }

    void Host(InProcessGame game)
    {
        if (IsOnline) outside.Add(game); else game.In(() => RoomMembership.Host(HostAddress));
        Until(10, () => RoomOf(game)?.Me > 0);
        LobbyOf(game)?.Connection.Link.SetRoomProperty(RoomKeys.RoundTime, $"{RoundSeconds}");
    }

    /// <summary>Starts the game that starts the local server. Games find that server through a file in the user's folder.</summary>
    void StartLocalServer()
    {
        const string variable = "XDG_DATA_HOME";
        string serverFolder = Path.Combine(AppContext.BaseDirectory, "server");       // where the game expects it
        lock (typeof(KillAttempt))
        {
            if (!Directory.Exists(serverFolder)) Directory.CreateSymbolicLink(serverFolder, AppContext.BaseDirectory);
            Environment.SetEnvironmentVariable(variable, home);
            StartVictim();
            Environment.SetEnvironmentVariable(variable, null);
        }
        while (ServerAddress is null && clock.Elapsed.TotalSeconds < 60) Thread.Sleep(50);
    }

    void StartVictim()
    {
        if (victimProcess is not null || victim == Victim.Server) return;
        string[] connection = !IsOnline ? ["--lan", IsHost ? "host" : "join", "--server", $"{HostAddress}"]
            : victim == Victim.LocalServerStarter ? ["--online", room] : ["--online", room, "--server", $"{ServerAddress}"];
        victimProcess = new([.. connection, "--people", step > Step.Lobby ? "3" : "8", "--bots", "8", "--round", $"{RoundSeconds / 60.0}",
            "--mode", $"{mode}", "--quit", "10000"]);
    }

    /// <summary>Brings all three games into the room, in the order that makes the right one the host.</summary>
    bool JoinAll()
    {
        if (victim != Victim.HostOnLan) Host(games[0]);
        double started = clock.Elapsed.TotalSeconds;
        StartVictim();
        if (victim == Victim.HostOnLan) outside.Add(games[0]);
        if (victim == Victim.Server) outside.Add(games[1]);
        if (!Until(60, () => RoomOf(games[0])?.Members.Count == 2)) return false;
        if (victim == Victim.Server) return true;
        startupTime = clock.Elapsed.TotalSeconds - started;
        if (victim == Victim.HostOnline)
        {
            games[0].Do(static () => RoomMembership.Instance!.Leave());
            outside.Add(games[0]);
            Wait(.5);
        }
        outside.Add(games[1]);
        return Until(20, () => All(static g => RoomOf(g)?.Members.Count == 3));
    }
}
