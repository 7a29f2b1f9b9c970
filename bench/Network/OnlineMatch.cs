/*
 * Measures how well eight networked games keep in step, and what that costs. The constructor
 * connects the devices, Play drives them through lobby, match and rest, and Print reports and then
 * leaves the room, so they must be called in this order. Run is the one loop that steps all
 * worlds, and it measures only when it gets no condition. The clock and the frame counter carry on
 * from one Run to the next.
 */
using System.Diagnostics;
using Engine;
using Network;

namespace Benchmarks;

/// <summary>Eight games that play a match over real sockets and one kind of connection, and an offline game for comparison.</summary>
sealed class OnlineMatch
{
    const int Count = 8, RoundSeconds = 40;
    const float Frame = 1 / 60f, Timeout = 30;

    readonly string mode;
    readonly NetworkConditions? conditions;
    readonly List<Device> devices = [];
    readonly World offline;
    readonly Timing online = new("online"), alone = new("offline");
    readonly Stopwatch clock = Stopwatch.StartNew();
    readonly PositionAccuracy accuracy = new();
    /// <summary>
    /// All eight devices add to this one object, so the percentiles cover the whole match.
    /// </summary>
    readonly Spread hitLatency = new();
    int frame;
    /// <summary>
    /// Seconds from the start of the rest until all agreed, and the length of the measured part.
    /// </summary>
    double agreedAfter, played;
    Traffic sent;

    /// <summary>
    /// New connections use the latest simulated faults of the process, so create all matches one after another before playing.
    /// </summary>
    public OnlineMatch(string mode, NetworkConditions? conditions)
    {
        (this.mode, this.conditions, RoomClient.SimulatedConditions) = (mode, conditions, conditions);
        offline = Matches.Begin(seed: 1, mode, RoundSeconds);
        devices.Add(new(1, null, mode, RoundSeconds, hitLatency));
        // Stepping the host's world moves its connection along. There is no time limit here.
        for (; devices[0].Lobby.Room.Me == 0; Thread.Sleep(5)) devices[0].World.Step(Frame);      // the host must be in the room first
        for (int i = 2; i <= Count; i++) devices.Add(new(i, devices[0].Lobby.Address, mode, RoundSeconds, hitLatency));
        // Skips the frames that fell due during setup. After 2 s it starts at frame 120, so Run
        // doesn't step through 120 frames at once to catch up.
        frame = (int)(clock.Elapsed.TotalSeconds / Frame);
    }

    public void Play()
    {
        // Goes on after 10 s even if somebody is missing.
        Run(10, () => devices[0].Lobby.Room.Members.Count == Count);
        using (devices[0].World.Enter()) devices[0].Lobby.StartMatch();
        Run(30, () => devices.TrueForAll(static d => d.IsPlaying));
        // The counters also contain the traffic of the lobby, so only the difference from here on
        // is reported.
        var (before, began) = (devices[^1].Traffic, clock.Elapsed.TotalSeconds);
        // Two rounds of 40 s and 20 s to spare make 100 s. The missing condition turns the
        // measurements on.
        Run(RoundSeconds * 2 + 20);
        (sent, played) = (devices[^1].Traffic.Since(before), clock.Elapsed.TotalSeconds - began);
        foreach (var device in devices) device.Rest();
        double rests = clock.Elapsed.TotalSeconds;
        // If the devices never agree, Run ends at least 30 s after the rest began, so agreedAfter
        // is not below Timeout and Print reports a disagreement.
        Run(Timeout, AllAgree);
        agreedAfter = clock.Elapsed.TotalSeconds - rests;
    }

    /// <summary>True if all devices have the same state. Checked twice a second.</summary>
    bool AllAgree() => frame % 30 == 0 && !Differences().Any();

    /// <summary>
    /// Returns the facts that at least one device lacks: from {a, b} and {a} comes b. The devices
    /// are asked once per call, and only the comparison is lazy.
    /// </summary>
    IEnumerable<string> Differences()
    {
        var known = devices.ConvertAll(static d => d.DescribeMatch());
        return known.SelectMany(static k => k).Distinct().Where(fact => !known.TrueForAll(k => k.Contains(fact)));
    }

    /// <summary>
    /// Plays in real time until a condition is true or the time is over. Without a condition, measures the last device's frames.
    /// </summary>
    void Run(double seconds, Func<bool>? until = null)
    {
        // A late frame doesn't sleep, so lost time is made up by frames that follow directly. The
        // condition is checked before each frame, while no world is entered.
        for (double end = clock.Elapsed.TotalSeconds + seconds; clock.Elapsed.TotalSeconds < end && until?.Invoke() != true; frame++)
        {
            while (clock.Elapsed.TotalSeconds < frame * Frame) Thread.Sleep(1);
            foreach (var device in devices)
            {
                if (device == devices[^1] && until is null) online.Time(() => device.World.Step(Frame)); else device.World.Step(Frame);
                // Ends with this pass of the loop, so each world is left before the next one
                // steps.
                using var visit = device.World.Enter();
                if (device.NewMatch() is { } match) accuracy.Follow(match);
                // One probe a second from each device.
                if (until is null && frame % 60 == 0) LatencyProbe.SendProbe(device.Lobby.Connection.Link);
            }
            if (until is null) alone.Time(() => offline.Step(Frame)); else offline.Step(Frame);
            // Every third frame gives 20 samples a second. It comes after the loop so that all
            // devices have finished the same frame.
            if (until is null && frame % 3 == 0) accuracy.TakeSample(devices);
        }
    }

    public void Print()
    {
        var facts = devices[0].DescribeMatch();
        bool agree = agreedAfter < Timeout;
        Console.WriteLine($"{mode}, {(conditions is { } c
            ? $"{c.Loss} % packet loss, {c.Duplicates} % duplicates, {c.RoundTrip} ms" : "good connection")}");
        Print($"{facts.Count(static f => f.Contains("won by"))} rounds, {facts.Count(static f => f.Contains("with"))} deaths; "
            + $"{(agree ? $"all agree {agreedAfter:0.0} s later" : "DEVICES DISAGREE")}; "
            + $"{devices.Max(static d => d.Lobby.Connection.RejectedCount)} messages rejected");
        Print($"other players are {accuracy.FromPath.Mean:0.00} off their real path (99 %: {accuracy.FromPath.Below(99):0.00}), "
            + $"{accuracy.FromCurrentPosition.Mean:0.0} from their current position (99 %: {accuracy.FromCurrentPosition.Below(99):0.0})");
        Print($"{accuracy.ConfirmedHits:P0} of the shown hits count; "
            + $"they arrive after {hitLatency.Below(50):0} ms (99 %: {hitLatency.Below(99):0})");
        Print($"up {sent.BytesSent / played / 1000:0.0} KB/s in {sent.DatagramsSent / played:0}, "
            + $"down {sent.BytesReceived / played / 1000:0.0} KB/s in {sent.DatagramsReceived / played:0} datagrams a second");
        Print($"a frame takes {online.Mean:0.00} ms and allocates {online.Bytes:0} bytes; "
            + $"offline {alone.Mean:0.00} ms, {alone.Bytes:0} bytes");
        // Asks the devices again, so it has to come before they leave.
        if (!agree) foreach (string difference in Differences()) Print(difference);
        foreach (var device in devices) device.Leave();
    }

    static void Print(string line) => Console.WriteLine($"   {line}");
}
