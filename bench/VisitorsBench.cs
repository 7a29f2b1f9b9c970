using System.Security.Cryptography;
using Network.Service;

namespace Benchmarks;

/// <summary>
/// Runs a server with 400 players who come and go, while others save their progress, and prints its memory every minute. Its heap is
/// limited, so that garbage isn't mistaken for a leak. A number after "visitors" sets the minutes.
/// </summary>
static class VisitorsBench
{
    const int Players = 400, Saving = 20, HeapLimitMegabytes = 80;
    const double MinStay = 20_000, MaxStay = 100_000, Minute = 60_000, SaveInterval = 4000;

    public static void Run()
    {
        double minutes = double.TryParse(Environment.GetCommandLineArgs()[^1], out double wanted) ? wanted : 60;
        using var server = new ServerProcess(heapLimitMegabytes: HeapLimitMegabytes);
        using var service = new ServiceClient(server.Address, TimeSpan.FromMinutes(1));
        var players = Enumerable.Range(0, Players).Select(i => new Visitor(service, i * MaxStay / Players)).ToList();
        using var ends = new CancellationTokenSource();
        var saves = Enumerable.Range(0, Saving).Select(_ => Save(server.Address, ends.Token)).ToArray();
        double next = Minute;
        var processorTime = TimeSpan.Zero;
        QuickPlayBench.Play(players.ConvertAll<Action<double, float>>(static player => player.Update), minutes * Minute, now =>
        {
            if (now < next) return;
            next += Minute;
            server.Process.Refresh();
            var used = server.Process.TotalProcessorTime;
            Console.WriteLine($"minute {now / Minute,3:F0}: {server.Process.WorkingSet64 / 1e6:F0} MB, "
                + $"{(used - processorTime).TotalMilliseconds / Minute:F2} cores, {players.Count(static p => p.IsPlaying)} playing, "
                + $"{players.Sum(static p => p.Visits)} visits, {players.Sum(static p => p.Lost)} without a match after 10 s");
            processorTime = used;
        });
        ends.Cancel();
        Task.WaitAll(saves);
        players.ForEach(static player => player.Stop());
    }

    static async Task Save(ServerAddress address, CancellationToken ends)
    {
        using var service = new ServiceClient(address, TimeSpan.FromMinutes(1));
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        await service.SignIn(key, true);
        for (long n = 1; !ends.IsCancellationRequested; n++)
        {
            await service.Request<ProgressAnswer>("POST", "/progress", new Dictionary<string, ProgressEntry> { ["kill+d1"] = new(n) });
            await Task.Delay((int)SaveInterval, CancellationToken.None);
        }
    }

    /// <summary>Plays for a while, leaves and comes back.</summary>
    sealed class Visitor(ServiceClient service, double arrivesAt)
    {
        QuickPlayer player = new(service, Conduct.Honest, arrivesAt);
        double leavesAt = arrivesAt + StayTime();

        static double StayTime() => MinStay + Random.Shared.NextDouble() * (MaxStay - MinStay);

        public bool IsPlaying => player.Player is { IsPlaying: true };
        public int Visits { get; private set; }
        public int Lost { get; private set; }

        public void Update(double now, float elapsed)
        {
            player.Update(now, elapsed);
            if (now < leavesAt) return;
            if (player.RunsAt - player.PressesAt > 10_000) Lost++;
            Visits++;
            player.Stop();
            player = new(service, Conduct.Honest, now);
            leavesAt = now + StayTime();
        }

        public void Stop() => player.Stop();
    }
}
