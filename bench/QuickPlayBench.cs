/*
 * Starts a server process for each case, lets simulated players search for a match through it, and
 * prints how soon they were in a running one. Measure creates the other players and the measured
 * ones with planned press times, and Play drives both groups on a few threads against one clock.
 * The results are read from the players after Play has returned, when its threads have ended.
 */
using System.Diagnostics;
using Network.Service;

namespace Benchmarks;

/// <summary>
/// Measures how soon players get into a running match when many press "Play online" at the same time, also among members whose games do
/// nothing. Numbers after "quick" set the number of players, the seconds in which they press, and their round trip in milliseconds.
/// </summary>
static class QuickPlayBench
{
    /// <summary>Other players who are there already, or who press at the same time.</summary>
    sealed record Case(string Name, int Others = 0, Conduct Conduct = Conduct.Honest, bool AreThere = true, bool HasFrozenServer = false);

    static readonly Case[] cases =
    [
        new("nobody else"),
        new("15 that never load", 15, Conduct.NeverLoads),
        new("15 that enter and do nothing", 15, Conduct.Silent),
        new("15 that move, but run no match", 15, Conduct.OnlyMoves),
        new("15 hosts whose games hang", 15, Conduct.HangsAsHost, AreThere: false),
        new("8 on a second server that freezes", 8, HasFrozenServer: true),
    ];

    /// <summary>
    /// Milliseconds: 5000 in which others can enter a match before the first measured press, and
    /// 15,000 that follow the press window.
    /// </summary>
    const double Settling = 5000, Measured = 15_000;
    const int Threads = 3;

    public static void Run()
    {
        double[] numbers = [.. Environment.GetCommandLineArgs().SkipWhile(static a => a != "quick").Skip(1).Select(double.Parse)];
        // Only exactly three numbers replace the defaults: "quick 400 5 100" means 400 players
        // within 5 s at 100 ms, while "quick 400" still runs 200, 2, 200.
        var (count, seconds, roundTrip) = numbers is [var n, var s, var r] ? ((int)n, s, r) : (200, 2, 200);
        Console.WriteLine($"{count} players press within {seconds} s, {roundTrip} ms round trip. In a running match:");
        foreach (var one in cases) Measure(one, count, seconds * 1000, roundTrip);
    }

    static void Measure(Case one, int count, double within, double roundTrip)
    {
        string database = Environment.GetEnvironmentVariable("ZANTORIX_TEST_DATABASE") ?? "";
        if (one.HasFrozenServer && database == "")
        {
            Console.WriteLine($"{one.Name,-34} not measured: needs PostgreSQL, see tests/Server.Tests/with-postgres");
            return;
        }
        if (!one.HasFrozenServer) database = "";
        using var server = new ServerProcess(database: database);
        // Both servers share the database in this case. Otherwise there is no second one, and both
        // clients below talk to the first.
        using var second = one.HasFrozenServer ? new ServerProcess(database: database) : null;
        using var relays = new Relays(roundTrip);
        using var service = new ServiceClient(server.Address, TimeSpan.FromMinutes(1));
        using var elsewhere = new ServiceClient((second ?? server).Address, TimeSpan.FromMinutes(1));
        foreach (var warmUp in (ServiceClient[])[service, elsewhere]) RoomPlayers.QuickPlay(warmUp);
        QuickPlayer New(ServiceClient at, Conduct conduct, double from, double to) =>
            new(at, conduct, from + Random.Shared.NextDouble() * (to - from)) { RoundTrip = roundTrip, RelayTo = relays.PortFor };
        List<QuickPlayer> others = [.. Enumerable.Range(0, one.Others)
            .Select(_ => one.AreThere ? New(elsewhere, one.Conduct, 0, 0) : New(elsewhere, one.Conduct, Settling, Settling + within))];
        List<QuickPlayer> players = [.. Enumerable.Range(0, count).Select(_ => New(service, Conduct.Honest, Settling, Settling + within))];

        bool isFrozen = false;
        Action<double, float>[] updates = [.. others.Concat(players).Select<QuickPlayer, Action<double, float>>(static p => p.Update)];
        // Lasts 22,000 ms with the default window of 2 s. Only thread 0 calls back, so isFrozen
        // needs no lock; it limits the freeze to once, when the measured players begin to press.
        Play(updates, Settling + within + Measured, now =>
        {
            if (second is null || isFrozen || now < Settling) return;
            isFrozen = true;
            second.Freeze();
        });
        // RunsAt stays infinite for a player who never got into a match, so that player is in
        // neither share and makes the last time infinite.
        double ShareAfter(double ms) => players.Count(player => player.RunsAt - player.PressesAt <= ms) / (double)count;
        // Each player adds its part of a room: four measured players in a room of four add 4 × 1/4
        // = 1.
        double rooms = players.Sum(static player => player.Player is { Room.Members.Count: > 0 and var members } ? 1.0 / members : 0);
        Console.WriteLine($"{one.Name,-34} {ShareAfter(5000),6:P1} after 5 s, {ShareAfter(10_000),6:P1} after 10 s, the last after "
            + $"{players.Max(static player => player.RunsAt - player.PressesAt) / 1000:F1} s; {count / Math.Max(1, rooms):F1} players in a "
            + $"match, {players.Sum(static player => player.Repeated)} searches repeated");
        foreach (var player in players.Concat(others)) player.Stop();
    }

    /// <summary>Runs the players on some threads.</summary>
    internal static void Play(IReadOnlyList<Action<double, float>> players, double duration, Action<double> observe)
    {
        var clock = Stopwatch.StartNew();
        // Thread 0 takes players 0, 3, 6 and so on, thread 1 takes 1, 4, 7. One thread per player
        // matters, because their fields are not synchronized.
        Task[] running = [.. Enumerable.Range(0, Threads).Select(thread => Task.Factory.StartNew(() =>
        {
            for (double last = 0, now; (now = clock.Elapsed.TotalMilliseconds) < duration; last = now, Thread.Sleep(1))
            {
                for (int i = thread; i < players.Count; i += Threads) players[i](now, (float)(now - last));
                if (thread == 0) observe(now);
            }
        }, TaskCreationOptions.LongRunning))];
        Task.WaitAll(running);
    }

    /// <summary>A relay for each server.</summary>
    sealed class Relays(double roundTrip) : IDisposable
    {
        readonly Dictionary<int, DelayRelay> all = [];

        public int PortFor(int server)
        {
            // Players on several threads ask for ports; the lock keeps two of them from creating a
            // relay for the same server.
            lock (all) return (all.TryGetValue(server, out var known) ? known : all[server] = new(server, roundTrip)).Port;
        }

        public void Dispose() { foreach (var relay in all.Values) relay.Dispose(); }
    }
}
