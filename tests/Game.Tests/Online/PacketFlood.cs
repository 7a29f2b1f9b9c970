using System.Net;
using System.Net.Sockets;
using Network;

namespace Tests;

/// <summary>Sends random packets to a room server, from an unknown socket and as a member of a room.</summary>
static class PacketFlood
{
    public static void Send(int port, IRoomLink member, int datagrams, int seed)
    {
        var random = new Random(seed);
        using var stranger = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        var server = new IPEndPoint(IPAddress.Loopback, port);
        byte[] bytes = new byte[600];
        for (int i = 0; i < datagrams; i++)
        {
            var some = bytes.AsSpan(0, random.Next(1, 200));
            random.NextBytes(some);
            // The first byte is the packet type; half of them are valid.
            if (random.Next(2) == 0) some[0] = (byte)random.Next(20);
            if (i % 10 > 0) stranger.SendTo(some, server);
            else member.Send(some, reliable: random.Next(4) == 0);
            if (i % 200 == 0)
            {
                member.Flush();
                Thread.Sleep(1);
            }
        }
    }
}
