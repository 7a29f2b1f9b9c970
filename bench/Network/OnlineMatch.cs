using System.Diagnostics;
using Engine;
using Network;

namespace Benchmarks;

/// <summary>Eight games that play a match over real sockets and one kind of connection, and an offline game for comparison.</summary>
sealed class OnlineMatch
{
    const int Count = 8, RoundSeconds = 40;
    const float Frame = 1 / 60f, Patience = 30;

    readonly string mode;
    readonly NetworkConditions? line;
    readonly List<Device> devices = [];
    readonly World offline;
    readonly Timing online = new("online"), alone = new("offline");
    readonly Stopwatch clock = Stopwatch.StartNew();
    readonly Sight sight = new();
    readonly Spread travel = new();
    int frame;
    double agreedAfter, played;
    Traffic sent;

    /// <summary>
    /// New connections use the latest simulated faults of the process, so create all matches one after another before playing.
    /// </summary>
    public OnlineMatch(string mode, NetworkConditions? line)
    {
        (this.mode, this.line, RoomClient.SimulatedConditions) = (mode, line, line);
        offline = Matches.Begin(seed: 1, mode, RoundSeconds);
        devices.Add(new(1, null, mode, RoundSeconds, travel));
        for (; devices[0].Lobby.Room.Me == 0; Thread.Sleep(5)) devices[0].World.Step(Frame);      // the host must be in the room first
        for (int i = 2; i <= Count; i++) devices.Add(new(i, devices[0].Lobby.Address, mode, RoundSeconds, travel));
        frame = (int)(clock.Elapsed.TotalSeconds / Frame);
    }

    public void Play()
    {
        Go(10, () => devices[0].Lobby.Room.Members.Count == Count);
        using (devices[0].World.Enter()) devices[0].Lobby.StartMatch();
        Go(30, () => devices.TrueForAll(static d => d.Plays));
        var (before, began) = (devices[^1].Traffic, clock.Elapsed.TotalSeconds);
        Go(RoundSeconds * 2 + 20);
        (sent, played) = (devices[^1].Traffic.Since(before), clock.Elapsed.TotalSeconds - began);
        foreach (var device in devices) device.Rest();
        double rests = clock.Elapsed.TotalSeconds;
        Go(Patience, Agree);
        agreedAfter = clock.Elapsed.TotalSeconds - rests;
    }

    /// <summary>True if all devices have the same state. Checked twice a second.</summary>
    bool Agree() => frame % 30 == 0 && !Differences().Any();

    IEnumerable<string> Differences()
    {
        var known = devices.ConvertAll(static d => d.Knows());
        return known.SelectMany(static k => k).Distinct().Where(fact => !known.TrueForAll(k => k.Contains(fact)));
    }

    /// <summary>
    /// Plays in real time until a condition is true or the time is over. Without a condition, measures the last device's frames.
    /// </summary>
    void Go(double seconds, Func<bool>? until = null)
    {
        for (double end = clock.Elapsed.TotalSeconds + seconds; clock.Elapsed.TotalSeconds < end && until?.Invoke() != true; frame++)
        {
            while (clock.Elapsed.TotalSeconds < frame * Frame) Thread.Sleep(1);
            foreach (var device in devices)
            {
                if (device == devices[^1] && until is null) online.Time(() => device.World.Step(Frame)); else device.World.Step(Frame);
                using var visit = device.World.Enter();
                if (device.NewMatch() is { } match) sight.Follow(match);
                if (until is null && frame % 60 == 0) LatencyProbe.Say(device.Lobby.Connection.Link);
            }
            if (until is null) alone.Time(() => offline.Step(Frame)); else offline.Step(Frame);
            if (until is null && frame % 3 == 0) sight.Look(devices);
        }
    }

    public void Print()
    {
        var facts = devices[0].Knows();
        bool agree = agreedAfter < Patience;
        Console.WriteLine($"{mode}, {(line is { } l ? $"{l.Loss} % lost, {l.Duplicates} % doubled, {l.RoundTrip} ms" : "a good line")}");
        Tell($"{facts.Count(static f => f.Contains("won by"))} rounds, {facts.Count(static f => f.Contains("with"))} deaths; "
            + $"{(agree ? $"all agree {agreedAfter:0.0} s later" : "NOT ALL AGREE")}; "
            + $"{devices.Max(static d => d.Lobby.Connection.RefusedCount)} messages refused");
        Tell($"others stand {sight.FromPath.Mean:0.00} off their way (99 %: {sight.FromPath.Below(99):0.00}), "
            + $"{sight.FromCurrentPosition.Mean:0.0} from where they are by now (99 %: {sight.FromCurrentPosition.Below(99):0.0})");
        Tell($"{sight.HitsThatCount:P0} of the hits that one sees count; "
            + $"they arrive after {travel.Below(50):0} ms (99 %: {travel.Below(99):0})");
        Tell($"up {sent.BytesSent / played / 1000:0.0} KB/s in {sent.DatagramsSent / played:0}, "
            + $"down {sent.BytesReceived / played / 1000:0.0} KB/s in {sent.DatagramsReceived / played:0} datagrams a second");
        Tell($"a frame takes {online.Mean:0.00} ms and makes {online.Bytes:0} bytes of garbage; "
            + $"offline {alone.Mean:0.00} ms, {alone.Bytes:0} bytes");
        if (!agree) foreach (string difference in Differences()) Tell(difference);
        foreach (var device in devices) device.Leave();
    }

    static void Tell(string line) => Console.WriteLine($"   {line}");
}
