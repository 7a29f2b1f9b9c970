/*
 * Keeps room clients playing on one server and measures how much of their movement arrives, how
 * late, and at what CPU cost. The constructor starts the threads, hands new players to them
 * through a queue and waits until they play. From then on a player is updated by the thread that
 * took it, while Measure resets and reads its counters. Dispose ends the threads before it stops
 * the players.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Network.Service;

namespace Benchmarks;

/// <summary>Share of the movement that arrived, that arrived before other players are shown, and its latency in milliseconds.</summary>
readonly record struct MovementResult(double Arrived, double InTime, int Median, int Percentile99, double ServerCores)
{
    public override string ToString() => $"{Arrived:P1} of the movement arrived, {InTime:P1} in time, half of it after {Median} ms, "
        + $"99 % after {Percentile99} ms; {ServerCores:F2} cores of the server";
}

/// <summary>Players in rooms of a server, each sending movement 20 times a second.</summary>
sealed class RoomPlayers : IDisposable
{
    /// <summary>Places in a room.</summary>
    public const int Places = 8;

    /// <summary>Latency in milliseconds that the interpolation of other players hides.</summary>
    const int InterpolationDelay = 100;
    const int SamplesPerSecond = 20, Threads = 4;

    readonly Process server;
    readonly int perRoom;
    readonly ConcurrentQueue<RoomPlayer> joining = new();
    readonly List<Thread> threads;
    readonly List<RoomPlayer> players = [];
    volatile bool ends;

    /// <summary>Fills one room after another.</summary>
    public RoomPlayers(ServerProcess server, int count, int perRoom = Places)
    {
        (this.server, this.perRoom) = (server.Process, perRoom);
        // The threads must run before players are queued: the loop below waits for IsPlaying or
        // IsRejected, which change while Play updates a player.
        threads = [.. Enumerable.Range(0, Threads).Select(_ => new Thread(Play))];
        threads.ForEach(static thread => thread.Start());
        using var service = new ServiceClient(server.Address, TimeSpan.FromMinutes(1));
        while (players.Count < count)
        {
            // A count of 20 with 8 per room gives groups of 8, 8 and 4; later groups make up for
            // rejected players.
            var newcomers = Enumerable.Range(0, Math.Min(perRoom, count - players.Count)).Select(_ => new RoomPlayer(QuickPlay(service)))
                .ToList();
            newcomers.ForEach(joining.Enqueue);
            while (newcomers.Exists(static player => !player.IsPlaying && !player.IsRejected)) Thread.Sleep(1);
            players.AddRange(newcomers.Where(static player => player.IsPlaying));   // the others found a full room
        }
    }

    public int Count => players.Count;

    /// <summary>Requests a place in the fullest room that has one.</summary>
    public static RoomAccess QuickPlay(ServiceClient service)
    {
        var request = new RoomRequest(RoomRequestType.Quick, Guest: "P", Mode: "DeathMatch", From: 0, Places: Places);
        return service.Request<RoomAccess>("POST", "/rooms", request).Result;
    }

    /// <summary>Runs a share of the players. They send at different moments.</summary>
    void Play()
    {
        var own = new List<RoomPlayer>();
        const double Interval = 1000.0 / SamplesPerSecond;
        var clock = Stopwatch.StartNew();
        for (double last = 0; !ends; Thread.Sleep(1))
        {
            if (joining.TryDequeue(out var newcomer)) own.Add(newcomer);
            double now = clock.Elapsed.TotalMilliseconds;
            for (int i = 0; i < own.Count; i++)
            {
                // Multiples of .618 spread the players over the 50 ms interval: the first four get
                // 0, 30.9, 11.8 and 42.7 ms.
                double phase = Interval * (i * .618 % 1);
                // Counts the interval boundaries since the last round, so that a late round
                // catches up: with phase 30.9, going from 80 to 132 ms gives 2 - 0 = 2 samples.
                int due = (int)((now - phase) / Interval) - (int)((last - phase) / Interval);
                while (due-- > 0) own[i].SendMovement();
                own[i].Update((float)(now - last));
            }
            last = now;
        }
    }

    public MovementResult Measure(TimeSpan duration)
    {
        players.ForEach(static player => player.ResetCounters());
        server.Refresh();
        var (before, clock) = (server.TotalProcessorTime, Stopwatch.StartNew());
        Thread.Sleep(duration);
        server.Refresh();
        double cores = (server.TotalProcessorTime - before) / clock.Elapsed;
        // Each sample should reach the other places of a full room: with 8 per room, 200 samples
        // make 1400 expected arrivals.
        double sent = players.Sum(static player => player.Sent) * (perRoom - 1.0);
        long[] received = [.. Enumerable.Range(0, RoomPlayer.LongestLatency + 1)
            .Select(ms => players.Sum(player => (long)player.Latencies[ms]))];
        return new(received.Sum() / sent, received.Take(InterpolationDelay).Sum() / sent,
            Percentile(received, .5), Percentile(received, .99), cores);
    }

    static int Percentile(long[] counts, double part)
    {
        // With counts 2, 5, 3 and part .5, remaining goes from 5 to 3 to -2, so the result is 1.
        // Without samples it is 0.
        long remaining = (long)(counts.Sum() * part);
        int at = 0;
        while (at < counts.Length - 1 && (remaining -= counts[at]) > 0) at++;
        return at;
    }

    public void Dispose()
    {
        // Joining comes before stopping, so that no thread still updates a player that is being
        // stopped.
        ends = true;
        threads.ForEach(static thread => thread.Join());
        players.ForEach(static player => player.Stop());
    }
}
