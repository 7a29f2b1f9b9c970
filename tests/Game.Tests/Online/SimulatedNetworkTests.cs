using Network;

namespace Tests;

/// <summary>The simulated network used by other tests and by the simulation of whole matches.</summary>
public sealed class SimulatedNetworkTests
{
    sealed class Guest : IRoomListener
    {
        public List<int> Received { get; } = [];
        public CloseReason? Ended { get; private set; }

        void IRoomListener.Received(ReadOnlySpan<byte> message) => Received.Add(Header.NumberOf(message));
        void IRoomListener.RoomChanged(in RoomMessage news) { }
        void IRoomListener.Closed(CloseReason why) => Ended = why;
    }

    readonly Dictionary<SimulatedLink, Guest> guests = [];

    void Play(SimulatedNetwork network, double seconds)
    {
        for (double end = network.Now + seconds - 1e-6; network.Now < end;)
        {
            network.Step(.01);
            foreach (var (link, guest) in guests) link.Poll(guest);
        }
    }

    /// <summary>Two members that take part in a match.</summary>
    (SimulatedNetwork Network, SimulatedLink From, SimulatedLink To) Begin(double loss, bool isLocal = false)
    {
        var network = new SimulatedNetwork(1, loss, latency: .05) { IsLocal = isLocal };
        SimulatedLink from = Enter(), to = Enter();
        return (network, from, to);

        SimulatedLink Enter()
        {
            var link = network.Join();
            guests[link] = new();
            Play(network, 3);
            link.EnterMatch();
            Play(network, 3);
            return link;
        }
    }

    static void Send(SimulatedLink from, int number, bool reliable)
    {
        Span<byte> message = stackalloc byte[Header.Length];
        Header.Write(message, MessageFlags.None, ObjectId.Of(from.Room.Me, 1), number);
        from.Send(message, reliable);
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void Only_unreliable_messages_are_lost(bool reliable)
    {
        var (network, from, to) = Begin(loss: .2);
        for (int i = 0; i < 100; i++)
        {
            Send(from, i, reliable);
            Play(network, .02);
        }
        Play(network, 5);
        if (reliable) Assert.Equal(Enumerable.Range(0, 100), guests[to].Received);
        else Assert.InRange(guests[to].Received.Count, 40, 85);            // a fifth is lost in each direction
    }

    [Fact]
    public void Short_interruptions_delay_and_long_ones_disconnect()
    {
        var (network, from, to) = Begin(loss: 0, isLocal: true);
        to.Interrupt(3);
        Send(from, 1, reliable: false);
        Send(from, 2, reliable: true);
        Play(network, 2);
        Assert.Equal((0, 2f), (guests[to].Received.Count, MathF.Round(to.SilentFor, 1)));
        Play(network, 2);
        Assert.Equal((2, 0f), (Assert.Single(guests[to].Received), to.SilentFor));
        to.Interrupt(8);
        Play(network, 5.4);
        Assert.Equal((CloseReason.ConnectionLost, 1), (guests[to].Ended, from.Room.Members.Count));
    }

    [Fact]
    public void A_killed_process_times_out_after_five_seconds()
    {
        var (network, from, to) = Begin(loss: 0);
        from.Kill();
        Play(network, 4.9);
        Assert.Equal(2, to.Room.Members.Count);
        Play(network, .3);
        Assert.Equal(to.Room.Me, Assert.Single(to.Room.Members).Id);
    }

    [Fact]
    public void A_local_game_ends_with_its_host()
    {
        var (network, host, guest) = Begin(loss: 0, isLocal: true);
        host.Interrupt(2);
        Play(network, 1);
        Assert.Equal((false, true), (host.IsInterrupted, guest.IsInterrupted));
        Play(network, 2);
        host.Dispose();
        Play(network, 1);
        Assert.Equal(CloseReason.HostLeft, guests[guest].Ended);
    }
}
