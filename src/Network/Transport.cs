using System.Net;
using System.Net.Sockets;
using LiteNetLib;
using LiteNetLib.Layers;

namespace Network;

/// <summary>Settings of LiteNetLib for clients and servers.</summary>
public static class Transport
{
    /// <summary>Discards LiteNetLib's log: it writes a line per malformed datagram, so anybody could flood it.</summary>
    sealed class SilentLogger : INetLogger
    {
        public void WriteNet(NetLogLevel level, string text, params object[] arguments) { }
    }

    static Transport() => NetDebug.Logger = new SilentLogger();

    /// <summary>
    /// A lost reliable message blocks all later ones, so it is resent quickly. The resend delay follows from the ping, and a lost ping
    /// counts as a whole interval: hence the short interval. Only <see cref="PeerTimeout"/> detects lost peers: LiteNetLib's own timeout
    /// would count the time in which the computer sleeps, and disconnect a host from their own match.
    /// </summary>
    internal static NetManager CreateManager(INetEventListener listener, PacketLayerBase? layer, bool withIPv6) => new(listener, layer)
    {
        AutoRecycle = true, IPv6Enabled = withIPv6, DisconnectTimeout = int.MaxValue, PingInterval = 250, MaxFragmentsCount = MaxFragments,
    };

    /// <summary>Parts of the longest message. LiteNetLib keeps the parts of unfinished messages of all clients.</summary>
    const ushort MaxFragments = 2;

    /// <inheritdoc cref="CreateManager"/>
    internal static void UseFastResend(NetPeer peer) => (peer.ResendFixedDelay, peer.ResendRttMultiplier) = (15, 1.1f);

    /// <summary>
    /// Returns the address from which this computer sends to another one, or null if no network leads there. With several networks or
    /// addresses, the operating system chooses it. Sends nothing.
    /// </summary>
    public static IPAddress? LocalAddressTowards(IPAddress other)
    {
        const int anyPort = 9;
        try
        {
            using var socket = new Socket(other.AddressFamily, SocketType.Dgram, ProtocolType.Udp);
            socket.Connect(other, anyPort);
            return ((IPEndPoint)socket.LocalEndPoint!).Address;
        }
        catch (SocketException) { return null; }
    }

    /// <summary>Disconnects all peers and waits until they have confirmed it or are unreachable.</summary>
    /// <param name="update">Updates the connections while waiting, if they have no threads of their own.</param>
    internal static void DisconnectAll(NetManager net, byte[]? reason = null, Action? update = null)
    {
        const int longest = 1500;
        net.DisconnectAll(reason ?? [], 0, reason?.Length ?? 0);
        for (long until = Environment.TickCount64 + longest; IsWaiting() && Environment.TickCount64 < until; Thread.Sleep(5))
            update?.Invoke();
        net.Stop(true);

        bool IsWaiting()                                           // unreachable peers never confirm
        {
            foreach (var peer in net)
                if (peer is { ConnectionState: ConnectionState.ShutdownRequested, TimeSinceLastPacket: < longest }) return true;
            return false;
        }
    }
}
