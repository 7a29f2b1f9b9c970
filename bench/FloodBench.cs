using System.Diagnostics;
using System.Net;
using Network;

namespace Benchmarks;

/// <summary>Measures the latency between two members of a room while the server is flooded with a million invalid datagrams.</summary>
static class FloodBench
{
    const int Datagrams = 1_000_000;

    sealed class Guest : IRoomListener
    {
        public int Heard;
        public CloseReason? Ended;
        public void Received(ReadOnlySpan<byte> message) { }
        public void RoomChanged(in RoomMessage news)
        {
            if (news.Type == RoomMessageType.Set && news.Key == "n") Heard = int.Parse(news.Text);
        }
        public void Closed(CloseReason why) => Ended = why;
    }

    public static void Run()
    {
        using var server = new RoomServer(IPAddress.Loopback);
        (RoomClient Link, Guest Guest) Join() => (new RoomClient([new(IPAddress.Loopback, server.Port)], new("a")), new Guest());
        var (first, second, hostile) = (Join(), Join(), Join());
        while (hostile.Link.Room.Me == 0)
            foreach (var (link, guest) in (ReadOnlySpan<(RoomClient, Guest)>)[first, second, hostile])
            {
                link.Poll(guest);
                Thread.Sleep(1);
            }
        var flood = Task.Run(() => Tests.PacketFlood.Send(server.Port, hostile.Link, Datagrams, seed: 1));
        var (way, clock) = (new Timing("a word from one member to another meanwhile"), Stopwatch.StartNew());
        for (int n = 1; !flood.IsCompleted; n++)
        {
            way.Time(() =>
            {
                first.Link.SetMemberProperty("n", $"{n}");
                first.Link.Flush();
                while (second.Guest.Heard < n && first.Guest.Ended is null)
                {
                    first.Link.Poll(first.Guest);
                    second.Link.Poll(second.Guest);
                    Thread.Sleep(1);
                }
            });
            Thread.Sleep(20);
        }
        way.Print();
        Console.WriteLine($"{Datagrams} datagrams in {clock.Elapsed.TotalSeconds:0} s; "
            + $"members still there: {first.Link.Room.Members.Count}, the server's memory {GC.GetTotalMemory(true) / 1e6:0} MB");
        foreach (var (link, _) in (ReadOnlySpan<(RoomClient, Guest)>)[first, second, hostile]) link.Dispose();
    }
}
