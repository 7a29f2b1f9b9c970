using LiteNetLib;
using LiteNetLib.Layers;

namespace Network;

/// <summary>Settings of LiteNetLib for clients and servers.</summary>
static class Transport
{
    /// <summary>Discards LiteNetLib's log: it writes a line per malformed datagram, so anybody could flood it.</summary>
    sealed class SilentLogger : INetLogger
    {
        public void WriteNet(NetLogLevel level, string text, params object[] arguments) { }
    }

    static Transport() => NetDebug.Logger = new SilentLogger();

    /// <summary>
    /// A lost reliable message blocks all later ones, so it is resent quickly. The resend delay follows from the ping, and a lost ping
    /// counts as a whole interval: hence the short interval. <see cref="PeerTimeout"/> detects lost peers long before LiteNetLib's own
    /// timeout.
    /// </summary>
    public static NetManager CreateManager(INetEventListener listener, PacketLayerBase? layer, bool withIPv6) => new(listener, layer)
    {
        AutoRecycle = true, IPv6Enabled = withIPv6, DisconnectTimeout = 30_000, PingInterval = 250, MaxFragmentsCount = MaxFragments,
    };

    /// <summary>Parts of the longest message. LiteNetLib keeps the parts of unfinished messages of all clients.</summary>
    const ushort MaxFragments = 2;

    /// <inheritdoc cref="CreateManager"/>
    public static void UseFastResend(NetPeer peer) => (peer.ResendFixedDelay, peer.ResendRttMultiplier) = (15, 1.1f);

    /// <summary>Disconnects all peers and waits until they have confirmed it or are unreachable.</summary>
    /// <param name="update">Updates the connections while waiting, if they have no threads of their own.</param>
    public static void DisconnectAll(NetManager net, byte[]? reason = null, Action? update = null)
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
