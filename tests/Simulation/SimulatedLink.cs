using Network;

namespace Simulation;

/// <summary>A device's connection to the simulated room. It can be slow, lose packets, be interrupted, and break.</summary>
public sealed class SimulatedLink : IRoomLink
{
    /// <summary>Seconds of silence after which both ends give up.</summary>
    const double Timeout = 5;

    readonly SimulatedNetwork network;
    readonly Random random;
    readonly Direction up, down;
    readonly Queue<byte[]> received = new();
    double interruptedAt, interruptedUntil;
    Ending? ending;
    bool isClosed;

    internal SimulatedLink(SimulatedNetwork network, Random random, ConnectionQuality quality)
    {
        (this.network, this.random, Quality) = (network, random, quality);
        (up, down) = (new(this), new(this));
        Member = new Peer(this);
        up.Send(true, () => network.Enter(this));
    }

    /// <summary>This device as the room sees it.</summary>
    sealed class Peer(SimulatedLink link) : Member
    {
        public override void Send(ReadOnlySpan<byte> message, bool reliable)
        {
            byte[] bytes = message.ToArray();
            link.down.Send(reliable, () => link.received.Enqueue(bytes));
        }
    }

    internal Member Member { get; }

    /// <summary>The room that this device is in; null before, and when it has left.</summary>
    internal Room? Entered { get; set; }

    public ConnectionQuality Quality { get; private set; }
    public RoomState Room { get; } = new();
    public bool IsHost { get; private set; }
    public bool IsInterrupted => network.Now < interruptedUntil;

    /// <summary>The connection has broken, whether or not the device knows it yet.</summary>
    internal bool IsBroken => ending is not null;
    public float SilentFor => IsInterrupted ? (float)(network.Now - interruptedAt) : 0;

    // ---- what the device does ----

    public void Send(ReadOnlySpan<byte> message, bool reliable)
    {
        if (isClosed) return;
        byte[] bytes = message.ToArray();
        var known = (Room.Match, Room.Phase, Room.Master);
        bool isLate = !IsAboutRoom(bytes) && Room.Find(Room.Me) is not { IsPlaying: true };      // of the match before
        up.Send(reliable, () =>
        {
            if (Entered is not { } room) return;
            var now = room.State;
            bool isCurrent = !isLate && known == (now.Match, now.Phase, now.Master);
            if (!room.Take(Member, bytes, reliable) && isCurrent) network.ReportDropped(this, Describe(bytes));
        });
    }

    static bool IsAboutRoom(byte[] message) => (Header.MarksOf(message) & Mark.OfRoom) != 0;

    static string Describe(byte[] message) => IsAboutRoom(message) && RoomMessage.TryRead(message, out var about) ? $"{about}"
        : $"message {Header.NumberOf(message)} for object {Header.ThingOf(message)}, {message.Length} bytes";

    public void Poll(IRoomGuest guest)
    {
        while (!isClosed && received.TryDequeue(out var message)) Room.Take(message, guest);
        if (isClosed || ending is not { } why) return;
        isClosed = true;
        guest.Closed(why);
    }

    public void Flush() { }

    public void Dispose()
    {
        if (isClosed) return;
        up.Send(true, () => network.Leave(this));
        isClosed = true;
    }

    // ---- what happens to it ----

    internal void BecomeHost() => (IsHost, Quality) = (true, default);

    /// <summary>The device learns it after what is still on its way.</summary>
    internal void Disconnect(Ending why)
    {
        Entered?.Leave(Member);
        Entered = null;
        down.Send(true, () => ending ??= why);
    }

    /// <summary>From now on it loses this share of packets.</summary>
    public void Degrade(double loss) { if (!IsHost) Quality = Quality with { Loss = loss }; }

    /// <summary>Unreliable messages are lost; reliable ones arrive afterwards. A long interruption ends the connection.</summary>
    public void Interrupt(double seconds)
    {
        if (IsHost) foreach (var guest in network.GuestsOf(this)) guest.Interrupt(seconds);
        if (IsHost || isClosed) return;
        if (!IsInterrupted) interruptedAt = network.Now;
        interruptedUntil = Math.Max(interruptedUntil, network.Now + seconds);
        double began = interruptedAt;
        network.At(began + Timeout, () =>
        {
            if (!IsInterrupted || interruptedAt != began) return;
            ending ??= Ending.LineLost;
            network.Leave(this);
        });
    }

    /// <summary>The process ends without a word: the room notices it when the connection times out.</summary>
    public void Kill()
    {
        if (IsHost) Interrupt(double.PositiveInfinity);
        (isClosed, ending) = (true, Ending.LineLost);
        network.At(network.Now + Timeout, () => network.Leave(this));
    }

    /// <summary>One direction. What is lost of the reliable messages is sent again, and all later ones wait for it.</summary>
    sealed class Direction(SimulatedLink link)
    {
        readonly Queue<Action> inOrder = new();
        double latest;

        public void Send(bool reliable, Action deliver)
        {
            var (latency, loss) = link.Quality;
            double time = link.network.Now;
            while (link.random.NextDouble() < loss)
            {
                if (!reliable) return;
                time += .03 + 1.1 * (2 * latency + .03);
            }
            time += latency * (5 / 6.0 + link.random.NextDouble() / 3);
            if (!reliable)
            {
                link.network.At(time, () => { if (!link.IsInterrupted) deliver(); });
                return;
            }
            inOrder.Enqueue(deliver);
            link.network.At(latest = Math.Max(latest, time), DeliverNext);
        }

        void DeliverNext()
        {
            if (!link.IsInterrupted) inOrder.Dequeue()();
            else if (link.interruptedUntil < double.PositiveInfinity) link.network.At(link.interruptedUntil, DeliverNext);
        }
    }
}
