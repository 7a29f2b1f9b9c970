using System.Net;
using Network;

namespace Simulation;

/// <summary>Quality of a connection in each direction.</summary>
/// <param name="Latency">Latency in seconds. It varies by up to a sixth.</param>
/// <param name="Loss">Share of packets that get lost.</param>
public readonly record struct ConnectionQuality(double Latency, double Loss);

/// <summary>
/// Simulated server with one room and all connections to it, on one thread and with its own clock. The same seed loses and delays the same
/// messages. When all players have left, the next one opens a new room.
/// </summary>
public sealed class SimulatedNetwork
{
    sealed class Clock(SimulatedNetwork network) : TimeProvider
    {
        public override long TimestampFrequency => 1000;
        public override long GetTimestamp() => (long)(network.Now * 1000);
    }

    sealed class TestRoomHooks(SimulatedNetwork network, Func<Room> open) : IRoomHooks
    {
        public JoinDecision ValidateJoin(in JoinAttempt attempt) => new(attempt.Room)
        {
            CreateRoom = open, KeepsPlace = network is { IsLocal: true, Room: null or { Count: 0 } },
        };

        public Room? FindOthers(Room room) =>
            network.links.Find(link => link.Entered is { } other && other != room)?.Entered;
    }

    static readonly IPEndPoint anywhere = new(IPAddress.Loopback, 0);

    readonly int seed;
    readonly ConnectionQuality quality;
    readonly PriorityQueue<Action, (double Time, long Order)> events = new();
    readonly List<SimulatedLink> links = [];
    readonly RoomList server;
    long order;

    public SimulatedNetwork(int seed, ConnectionQuality quality, Func<Room> openRoom)
    {
        (this.seed, this.quality) = (seed, quality);
        server = new(new TestRoomHooks(this, () => Room = openRoom()), new Clock(this));
    }

    /// <param name="phase">Phase of a new room.</param>
    public SimulatedNetwork(int seed, double loss, double latency, Phase phase = Phase.Match) : this(seed, new(latency, loss), () =>
    {
        var room = new Room(16);
        room.SetPhase(phase);
        return room;
    }) { }

    public double Now { get; private set; }

    /// <summary>The latest room, or null.</summary>
    public Room? Room { get; private set; }

    /// <summary>True if the first player hosts the room, so that it closes when they leave.</summary>
    public bool IsLocal { get; init; }

    /// <summary>Raised when the room drops a message of an honest client. Late messages don't count.</summary>
    public event Action<SimulatedLink, string>? MessageDropped;

    /// <summary>Raised when the room replaces a host because its members have asked for another.</summary>
    public event Action? HostRefused;

    /// <param name="room">Name of the room. All players usually meet in the same one.</param>
    public SimulatedLink Join(ConnectionQuality? own = null, string room = "room")
    {
        var link = new SimulatedLink(this, new Random(seed * 1009 + links.Count), own ?? quality, room);
        links.Add(link);
        return link;
    }

    public void Step(double seconds)
    {
        double end = Now + seconds;
        while (events.TryPeek(out var happen, out var due) && due.Time <= end)
        {
            events.Dequeue();
            Now = Math.Max(Now, due.Time);
            happen();
        }
        Now = end;
        server.Tick();
        server.DisconnectLost();
    }

    internal void At(double time, Action happen) => events.Enqueue(happen, (time, order++));

    // ---- server ----

    internal void Connect(SimulatedLink link, string room)
    {
        var decision = server.ValidateJoin(anywhere, new(room));
        if (decision.RejectedFor is { } why) link.Disconnect(why); else server.Connect(link.Member, decision);
    }

    internal void Receive(SimulatedLink link, byte[] message, bool reliable, bool isCurrent)
    {
        var (id, dropped, host) = (link.Member.Id, link.Member.Rejected, link.Entered?.State.Host);
        server.Receive(link.Member, message, reliable);
        bool isRequest = SimulatedLink.IsAboutRoom(message) && RoomMessage.TryRead(message, out var request)
            && request.Type == RoomMessageType.Host;
        if (isRequest && link.Entered?.State.Host != host) HostRefused?.Invoke();
        if (isCurrent && link.Member.Rejected > dropped) MessageDropped?.Invoke(link, SimulatedLink.Describe(message));
        if (id > 0 || link.Member.Id == 0) return;                 // otherwise, this message has completed joining
        if (IsLocal && Room!.Count == 1) link.BecomeHost();
    }

    /// <summary>Removes a client. If it was the host, disconnects all guests.</summary>
    internal void Leave(SimulatedLink link)
    {
        server.Leave(link.Member);
        var guests = link.IsHost ? GuestsOf(link) : [];
        link.HasLeft = true;
        foreach (var guest in guests) guest.Disconnect(CloseReason.HostLeft);
    }

    internal List<SimulatedLink> GuestsOf(SimulatedLink host) =>
        host.Entered is null ? [] : [.. links.Where(other => other != host && other.Entered == host.Entered)];
}
