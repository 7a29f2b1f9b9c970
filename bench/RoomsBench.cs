using System.Collections.Concurrent;
using System.Diagnostics;
using Network.Service;

namespace Benchmarks;

/// <summary>
/// Measures the CPU time of the server process with players in full rooms, each sending movement 20 times a second. A number after "rooms"
/// sets the number of players. A run only counts if at least 99 % of the movement arrives in time: an overloaded server does less work.
/// </summary>
static class RoomsBench
{
    const int DefaultPlayers = 1000, Places = 8, SamplesPerSecond = 20, Threads = 4, Runs = 3;

    /// <summary>Latency in milliseconds that the interpolation of other players hides.</summary>
    const int InterpolationDelay = 100;
    const double RequiredArrivals = .99;
    static readonly TimeSpan duration = TimeSpan.FromSeconds(10);

    static volatile bool ends;

    public static void Run()
    {
        int count = int.TryParse(Environment.GetCommandLineArgs()[^1], out int wanted) ? wanted / Places * Places : DefaultPlayers;
        using var server = new ServerProcess();
        var joining = new ConcurrentQueue<RoomPlayer>();
        ends = false;
        var threads = Enumerable.Range(0, Threads).Select(_ => new Thread(() => Play(joining))).ToList();
        threads.ForEach(static thread => thread.Start());
        var players = Join(server.Address, count, joining);
        for (int i = 0; i < Runs; i++) Measure(server.Process, players);
        ends = true;
        threads.ForEach(static thread => thread.Join());
        players.ForEach(static player => player.Stop());
    }

    /// <summary>Fills one room after another. If a room was full on arrival, another player asks for one.</summary>
    static List<RoomPlayer> Join(ServerAddress address, int count, ConcurrentQueue<RoomPlayer> joining)
    {
        using var service = new ServiceClient(address, TimeSpan.FromMinutes(1));
        var request = new RoomRequest(RoomRequestType.Quick, Guest: "P", Mode: "DeathMatch", From: 0, Places: Places);
        var players = new List<RoomPlayer>();
        while (players.Count < count)
        {
            var newcomers = Enumerable.Range(0, Math.Min(Places, count - players.Count))
                .Select(_ => new RoomPlayer(service.Ask<RoomAccess>("POST", "/rooms", request).Result)).ToList();
            newcomers.ForEach(joining.Enqueue);
            while (newcomers.Exists(static player => !player.IsPlaying && !player.IsRejected)) Thread.Sleep(1);
            players.AddRange(newcomers.Where(static player => player.IsPlaying));
        }
        return players;
    }

    /// <summary>Runs a share of the players until the benchmark ends. They send at different moments.</summary>
    static void Play(ConcurrentQueue<RoomPlayer> joining)
    {
        var players = new List<RoomPlayer>();
        const double Interval = 1000.0 / SamplesPerSecond;
        var clock = Stopwatch.StartNew();
        for (double last = 0; !ends; Thread.Sleep(1))
        {
            if (joining.TryDequeue(out var newcomer)) players.Add(newcomer);
            double now = clock.Elapsed.TotalMilliseconds;
            for (int i = 0; i < players.Count; i++)
            {
                double phase = Interval * (i * .618 % 1);
                int due = (int)((now - phase) / Interval) - (int)((last - phase) / Interval);
                while (due-- > 0) players[i].SendMovement();
                players[i].Update((float)(now - last));
            }
            last = now;
        }
    }

    static void Measure(Process server, List<RoomPlayer> players)
    {
        players.ForEach(static player => player.ResetCounters());
        server.Refresh();
        var (before, clock) = (server.TotalProcessorTime, Stopwatch.StartNew());
        Thread.Sleep(duration);
        server.Refresh();
        double cores = (server.TotalProcessorTime - before) / clock.Elapsed;
        double sent = players.Sum(static player => player.Sent) * (Places - 1.0);
        long[] received = [.. Enumerable.Range(0, RoomPlayer.LongestLatency + 1)
            .Select(ms => players.Sum(player => (long)player.Latencies[ms]))];
        double inTime = received.Take(InterpolationDelay).Sum() / sent;
        Console.WriteLine($"{players.Count} players in rooms of {Places}: {cores:F2} cores of the server, "
            + $"{server.WorkingSet64 / 1e6:F0} MB; "
            + $"{received.Sum() / sent:P1} of the movement arrived, {inTime:P1} in time, half of it after {Percentile(received, .5)} ms: "
            + (inTime < RequiredArrivals ? "does not count" : $"{players.Count / cores:F0} players per core"));
    }

    static int Percentile(long[] counts, double part)
    {
        long remaining = (long)(counts.Sum() * part);
        int at = 0;
        while (at < counts.Length - 1 && (remaining -= counts[at]) > 0) at++;
        return at;
    }
}
