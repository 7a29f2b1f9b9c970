using Network;

namespace Simulation;

/// <summary>Simulated connection between a device and the server, with latency, packet loss and interruptions.</summary>
public sealed class SimulatedLink : IRoomLink
{
    /// <summary>Timeout in seconds of client and server.</summary>
    const float Timeout = 5;

    readonly SimulatedNetwork network;
    readonly Random random;
    readonly Direction up, down;
    readonly Queue<byte[]> received = new();
    double interruptedAt, interruptedUntil;
    CloseReason? ending;
    bool isClosed;

    internal SimulatedLink(SimulatedNetwork network, Random random, ConnectionQuality quality, string room)
    {
        (this.network, this.random, Quality) = (network, random, quality);
        (up, down) = (new(this), new(this));
        Member = new Peer(this);
        up.Send(true, () => network.Connect(this, room));
    }

    /// <summary>The server's end of the connection.</summary>
    sealed class Peer(SimulatedLink link) : MemberConnection
    {
        /// <summary>Maximum number of unacknowledged reliable messages. Others wait in a queue.</summary>
        const int Window = 64;

        public override int Queued => Math.Max(0, link.down.Waiting - Window);
        public override float Silence => link.SilentFor * 1000;
        public override void Disconnect(CloseReason why) => link.Disconnect(why);

        public override void Send(ReadOnlySpan<byte> message, bool reliable)
        {
            byte[] bytes = message.ToArray();
            link.down.Send(reliable, () => link.received.Enqueue(bytes));
        }
    }

    internal MemberConnection Member { get; }

    /// <summary>The current room, or null.</summary>
    internal Room? Entered => HasLeft ? null : Member.Room;
    internal bool HasLeft { get; set; }

    public ConnectionQuality Quality { get; private set; }
    public RoomState Room { get; } = new();
    public bool IsHost { get; private set; }
    public bool IsInterrupted => network.Now < interruptedUntil;
    public float SilentFor => IsInterrupted ? (float)(network.Now - interruptedAt) : 0;

    /// <summary>Start of the interruption that ended the connection; infinite if it hasn't ended.</summary>
    public double LostAt => double.IsPositiveInfinity(interruptedUntil) ? interruptedAt : double.PositiveInfinity;

    // ---- client ----

    public void Send(ReadOnlySpan<byte> message, bool reliable)
    {
        if (isClosed) return;
        byte[] bytes = message.ToArray();
        var known = (Entered, Room.Me, Room.Match, Room.Phase, Room.Host);
        bool isLate = !IsAboutRoom(bytes) && Room.Find(Room.Me) is not { IsPlaying: true };      // belongs to the previous match
        up.Send(reliable, () =>
        {
            bool isCurrent = !isLate && Entered?.State is { } now && known == (Entered, Member.Id, now.Match, now.Phase, now.Host);
            network.Receive(this, bytes, reliable, isCurrent);
        });
    }

    internal static bool IsAboutRoom(byte[] message) => (Header.FlagsOf(message) & MessageFlags.OfRoom) != 0;

    internal static string Describe(byte[] message) => IsAboutRoom(message) && RoomMessage.TryRead(message, out var about) ? $"{about}"
        : $"message {Header.NumberOf(message)} for object {Header.ObjectOf(message)}, {message.Length} bytes";

    public void Poll(IRoomListener listener)
    {
        while (!isClosed && received.TryDequeue(out var message))
            if (message.Length == RoomClient.Handshake.Length) Send(message, true); else Room.Receive(message, listener);
        if (SilentFor > Timeout)
        {
            ending ??= CloseReason.ConnectionLost;
            Cut(double.PositiveInfinity);                          // in both directions
        }
        if (isClosed || ending is not { } why) return;
        isClosed = true;
        listener.Closed(why);
    }

    public void Flush() { }

    public void Dispose()
    {
        if (isClosed) return;
        up.Send(true, () => network.Leave(this));
        isClosed = true;
    }

    // ---- faults ----

    internal void BecomeHost() => (IsHost, Quality) = (true, default);

    /// <summary>The server ends the connection. The client still receives earlier messages first.</summary>
    internal void Disconnect(CloseReason why)
    {
        down.Send(true, () => ending ??= why);
        network.At(network.Now, () => network.Leave(this));        // not during a call of the server
    }

    /// <summary>Changes the packet loss.</summary>
    public void Degrade(double loss) { if (!IsHost) Quality = Quality with { Loss = loss }; }

    /// <summary>
    /// Interrupts the connection. Unreliable messages are lost, reliable ones arrive afterwards. A long interruption ends the connection.
    /// If this device hosts the room, it interrupts the connections of all guests instead.
    /// </summary>
    public void Interrupt(double seconds)
    {
        if (IsHost) foreach (var guest in network.GuestsOf(this)) guest.Cut(seconds); else Cut(seconds);
    }

    void Cut(double seconds)
    {
        if (!IsInterrupted) interruptedAt = network.Now;
        interruptedUntil = Math.Max(interruptedUntil, network.Now + seconds);
    }

    /// <summary>Ends the connection without a message. Others notice it after the timeout.</summary>
    public void Kill()
    {
        Interrupt(double.PositiveInfinity);
        Cut(double.PositiveInfinity);
        isClosed = true;
    }

    /// <summary>One direction of the connection. Lost reliable messages are resent, and all later ones wait for them.</summary>
    sealed class Direction(SimulatedLink link)
    {
        readonly Queue<Action> inOrder = new();
        double latest;

        public int Waiting => inOrder.Count;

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
