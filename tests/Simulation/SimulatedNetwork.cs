using Network;

namespace Simulation;

/// <summary>How good a connection is, for each direction.</summary>
/// <param name="Latency">Seconds; each message varies by up to a sixth.</param>
/// <param name="Loss">Share of packets that get lost.</param>
public readonly record struct ConnectionQuality(double Latency, double Loss);

/// <summary>
/// A room and the connections to it, on one thread and with their own clock. The same seed loses and delays the same messages.
/// When everybody has left, the next player opens a new room, as on a server.
/// </summary>
public sealed class SimulatedNetwork(int seed, ConnectionQuality quality, Func<Room> openRoom)
{
    readonly PriorityQueue<Action, (double Time, long Order)> events = new();
    readonly List<SimulatedLink> links = [];
    long order;

    /// <param name="phase">What the room does when the first player joins.</param>
    public SimulatedNetwork(int seed, double loss, double latency, Phase phase = Phase.Match) : this(seed, new(latency, loss), () =>
    {
        var room = new Room(16);
        room.Go(phase);
        return room;
    }) { }

    public double Now { get; private set; }
    public Room Room { get; private set; } = openRoom();

    /// <summary>The first player hosts the room on their computer: it ends when they leave.</summary>
    public bool IsLocal { get; init; }

    /// <summary>The room dropped a message that its sender had a right to send, as far as they could know.</summary>
    public event Action<SimulatedLink, string>? MessageDropped;

    public SimulatedLink Join(ConnectionQuality? own = null)
    {
        var link = new SimulatedLink(this, new Random(seed * 1009 + links.Count), own ?? quality);
        links.Add(link);
        return link;
    }

    public void Step(double seconds)
    {
        double end = Now + seconds;
        if ((int)end != (int)Now) foreach (var link in links) link.Member.Refill();
        while (events.TryPeek(out var happen, out var due) && due.Time <= end)
        {
            events.Dequeue();
            Now = Math.Max(Now, due.Time);
            happen();
        }
        Now = end;
    }

    internal void At(double time, Action happen) => events.Enqueue(happen, (time, order++));

    internal void ReportDropped(SimulatedLink link, string message) => MessageDropped?.Invoke(link, message);

    // ---- what a server does ----

    internal void Enter(SimulatedLink link)
    {
        if (link.IsBroken) return;
        if (Room.IsFull)
        {
            link.Disconnect(Ending.RoomFull);
            return;
        }
        if (IsLocal && Room.Count == 0) link.BecomeHost();
        link.Entered = Room;
        Room.Join(link.Member);
    }

    internal void Leave(SimulatedLink link)
    {
        if (link.Entered is not { } room) return;
        var guests = link.IsHost ? GuestsOf(link) : [];
        link.Entered = null;
        room.Leave(link.Member);
        foreach (var guest in guests) guest.Disconnect(Ending.HostLeft);
        if (room.Count == 0) Room = openRoom();
    }

    internal List<SimulatedLink> GuestsOf(SimulatedLink host) => [.. links.Where(other => other != host && other.Entered == host.Entered)];
}
